import { climateGateway } from '../../commands/climateGateway';
import { hasGateway } from '../../core/conditions';
import { awaited, toastShort } from '../../core/feedback';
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

/** A page about what stands behind the home gateway: its "Done" and "Delete" count once the gateway and the server have taken them. */
export abstract class GatewayScreen<State extends { isBusy: boolean }, Params extends object> extends Screen<State, Params> {
  /** Goes on after the page has closed. Answers whether all is done and the page still there. */
  protected async change(step: (steps: Steps) => Promise<void>): Promise<boolean> {
    if (this.state.isBusy || !MeshUtil.authorityAdminOrUser()) return false;
    const steps = new Steps();
    this.setState({ isBusy: true } as Partial<State>);
    const isDone = await awaited(steps.attempt(() => step(steps)));
    this.setState({ isBusy: false } as Partial<State>);
    if (!isDone || !this.isMounted) return false;
    toastShort(MessageCatalog.t('toast28'));
    return true;
  }

  /** The gateway's record is the only way to what the home gateway keeps of it, and stays until that answers. */
  protected async reachable(steps: Steps): Promise<void> {
    if (hasGateway()) await steps.accepted(!!await climateGateway.bindings.read());
  }

  /** The gateway's record on the server. One that is gone already, as after an answer that got lost, is refused but keeps nothing else waiting. */
  protected async forgotten(steps: Steps, uid: string, deletion: Promise<CloudReply>): Promise<void> {
    const reply = await deletion;
    const isGone = !!reply.error && (await loadHomeAirSystems()).gateways?.every(gateway => gateway.uid !== uid);
    await steps.needed(Promise.resolve(isGone ? {} : reply));
  }
}
