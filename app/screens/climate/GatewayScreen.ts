import { awaited, toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen } from '../../core/Screen';
import { Steps } from '../../home/data/Steps';
import { MeshUtil } from '../../home/MeshUtil';
import { closeWithHome } from '../closeWithHome';

/** A page about what stands behind the home gateway: its "Done" and "Delete" count once the gateway and the server have taken them. */
export abstract class GatewayScreen<State extends { isBusy: boolean }, Params extends object> extends Screen<State, Params> {
  protected override mounted(): void {
    closeWithHome(this);
  }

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
}
