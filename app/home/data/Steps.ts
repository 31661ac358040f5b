import { stillHere } from '../../core/conditions';
import { toastShort } from '../../core/feedback';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { CloudReply } from '../../core/types/cloud';

/** Why a step has ended early, in the server's own words where it has refused. */
class Refusal extends Error {}

/** For a change of many steps that outlives its page: each answer is waited for, and whatever fails is told. Nothing goes on once the person has left the home. */
export class Steps {
  readonly isHere = stillHere();
  private hasFailed = false;

  /** Answers whether the step has come to its end. The person has read why not. */
  async attempt(step: () => Promise<void>): Promise<boolean> {
    if (!this.isHere()) return false;
    try {
      await step();
      return true;
    } catch (error) {
      log('Steps', error);
      this.hasFailed = true;
      if (this.isHere()) toastShort((error instanceof Refusal && error.message) || MessageCatalog.t('toast29'));
      return false;
    }
  }

  /** At the end of the whole. What has failed was told already, and stands. */
  tellSuccess(): void {
    if (!this.hasFailed && this.isHere()) toastShort(MessageCatalog.t('toast13'));
  }

  /** What the server has to answer before the step goes on. */
  async needed<Answer>(question: Promise<CloudReply<Answer>>): Promise<Answer> {
    const reply = await question;
    if (reply.error || !this.isHere()) throw new Refusal(reply.error);
    return reply as Answer;
  }

  /** What a device has to accept before the step goes on. */
  async accepted(answer: Promise<boolean> | boolean, refusal?: string): Promise<void> {
    if (!(await answer) || !this.isHere()) throw new Refusal(refusal);
  }
}
