import { climateGateway } from '../../commands/climateGateway';
import { hasGateway } from '../../core/conditions';
import { toastShort, withProgress } from '../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { Screen } from '../../core/Screen';
import type { CloudReply } from '../../core/types/cloud';
import { loadHomeAirSystems } from '../../home/data/ServerUtil/airSystems';
import { Steps } from '../../home/data/Steps';
import { MeshUtil } from '../../home/MeshUtil';

export function placeFault({ ip, port }: { ip: string; port: string }): MessageKey | undefined {
  if (!ip.trim()) return 'gateway_tips1';
  return port.trim() ? undefined : 'please_input_port';
}

/** A page for something behind the home gateway. "Done" and "Delete" only succeed once the gateway and the server have accepted them. */
export abstract class GatewayScreen<State extends { isBusy: boolean }, Params extends object> extends Screen<State, Params> {
  /** Goes on after the page has closed. Resolves with true if everything succeeded and the page is still open. */
  protected async change(step: (steps: Steps) => Promise<void>): Promise<boolean> {
    if (this.state.isBusy || !MeshUtil.authorityAdminOrUser()) return false;
    const steps = new Steps();
    this.setState({ isBusy: true } as Partial<State>);
    const isDone = await withProgress(steps.attempt(() => step(steps)));
    this.setState({ isBusy: false } as Partial<State>);
    if (!isDone || !this.isMounted) return false;
    toastShort(MessageCatalog.t('toast28'));
    return true;
  }

  /** Fails if the home gateway doesn't answer: without the server's record, nobody could delete what the home gateway stores. */
  protected async reachable(steps: Steps): Promise<void> {
    if (hasGateway()) await steps.accepted(!!await climateGateway.bindings.read());
  }

  /** Awaits the deletion of the server's record. If that no longer exists, as after a lost answer, the error is ignored. */
  protected async forgotten(steps: Steps, uid: string, deletion: Promise<CloudReply>): Promise<void> {
    const reply = await deletion;
    const isGone = !!reply.error && (await loadHomeAirSystems()).gateways?.every(gateway => gateway.uid !== uid);
    await steps.needed(Promise.resolve(isGone ? {} : reply));
  }
}
