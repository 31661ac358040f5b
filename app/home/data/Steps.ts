import { sameMeshCheck } from '../../core/conditions';
import { toastShort } from '../../core/feedback';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { CloudReply } from '../../core/types/cloud';

/** Ends a step early. The message is the server's, if it has refused. */
class Refusal extends Error {}

/**
 * Runs a change of several steps, which continues after its page has closed. Each response is awaited, and errors are shown to
 * the user. Stops once the user has left the home.
 */
export class Steps {
  readonly isSameMesh = sameMeshCheck();
  hasFailed = false;

  /** Resolves with false if the step has failed, after the user was told why. */
  async attempt(step: () => Promise<void>): Promise<boolean> {
    if (!this.isSameMesh()) return false;
    try {
      await step();
      return true;
    } catch (error) {
      log('Steps', error);
      this.hasFailed = true;
      if (this.isSameMesh()) toastShort((error instanceof Refusal && error.message) || MessageCatalog.t('toast29'));
      return false;
    }
  }

  /** Call this at the end. Shows a success message unless a step has failed. */
  tellSuccess(): void {
    if (!this.hasFailed && this.isSameMesh()) toastShort(MessageCatalog.t('toast13'));
  }

  /** What the server has to answer before the step goes on. */
  async needed<Answer>(question: Promise<CloudReply<Answer>>): Promise<Answer> {
    const reply = await question;
    if (reply.error || !this.isSameMesh()) throw new Refusal(reply.error);
    return reply as Answer;
  }

  /** What a device has to accept before the step goes on. */
  async accepted(answer: Promise<boolean> | boolean, refusal?: string): Promise<void> {
    if (!(await answer) || !this.isSameMesh()) throw new Refusal(refusal);
  }
}
