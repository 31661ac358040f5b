import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import type { RhythmTarget } from '../../../mesh/day/RhythmSender';

/** By then the lamp has the rhythm that it is to run through. */
const FAST_AFTER_MS = 2500;
const STEP_MS = 625;
const STEPS = 100;

/** Lamps run through a whole day within a minute. */
export class LoopTest {
  /** From 0 to 1 while it runs. */
  readonly progress = observable<number | undefined>(undefined);
  private isFast = false;

  constructor(private readonly page: Pick<Screen<object>, 'after'>, private readonly target: RhythmTarget) {}

  start(): void {
    this.proceed(0);
    this.page.after('fastDay', FAST_AFTER_MS, () => this.tell(true));
  }

  private proceed(step: number): void {
    this.progress.set(step < STEPS ? step / STEPS : undefined);
    if (step < STEPS) this.page.after('loopTest', STEP_MS, () => this.proceed(step + 1));
  }

  private tell(isFast: boolean): void {
    const { target } = this;
    this.isFast = isFast;
    if (target.isGroup) MeshUtil.dynamicFastGroupSet(target.controlId, Number(isFast));
    else MeshUtil.dynamicFastSet(target.controlId, target.index, Number(isFast));
  }

  /** Returns the lamp to normal speed. */
  end(): void {
    if (this.isFast) this.tell(false);
  }
}
