import type { MessageKey } from '../../core/MessageCatalog';
import { HttpUtil } from '../../home/HttpUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { Run, type RunUnit, type RunWork } from '../run/Run';
import { rowsIn } from './rooms';
import { TargetChoice } from './TargetChoice';
import type { Target, UnitTarget } from './targets';

/** A page to choose the devices that get something, such as a setting. */
export abstract class DeviceChoice<Params extends object, Own = never> extends TargetChoice<Params, Own> {
  override readonly title: MessageKey = 'sync';

  protected abstract confirmed(): void;

  /** All that is ticked, in the order of the list. */
  get chosen(): (Target | Own)[] {
    return (this.state.rooms ?? []).flatMap(rowsIn).filter(this.isTicked).map(({ target }) => target!);
  }

  get chosenUnits(): (Target & UnitTarget)[] {
    return this.chosen.filter((target): target is Target & UnitTarget => (target as Target).isGroup === false);
  }

  async confirm(): Promise<void> {
    if (this.state.isBusy || !MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isBusy: true });
    const hasNetwork = await HttpUtil.hasNetwork();
    if (!hasNetwork) this.setState({ isBusy: false });
    else if (this.isMounted) this.confirmed();
  }

  /** For what each device must accept: shows the progress, and offers "Retry" for those that failed. */
  protected startRun<Unit extends RunUnit>(units: readonly Unit[], work: RunWork<Unit>): void {
    if (!units.length) return work.done();
    const run = new Run(this, units, work);
    this.setState({ run });
    void run.start();
  }

  /** At the end of a run, the back key leads to the list with its ticks. */
  override onBack(): boolean {
    const { run } = this.state;
    if (!run?.progress.get().isOver || run.isClosed) return false;
    this.setState({ run: undefined, isBusy: false });
    return true;
  }
}
