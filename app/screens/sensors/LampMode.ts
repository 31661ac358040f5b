import type { MessageKey } from '../../core/MessageCatalog';
import type { SensorTarget } from '../../core/types/vendor';
import { isSameTarget } from '../../home/sensors/formerTargets';
import { setLampWork, type LampWork } from '../../home/sensors/lampWork';
import type { EffectivePeriod } from '../../home/sensors/limits';
import { noLimit, readLampWork } from '../../home/sensors/readLampWork';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { SensorTime } from './pages';
import { TargetMode } from './TargetMode';

/** A mode in which lamps react to people. */
export abstract class LampMode extends TargetMode<LampWork> {
  abstract readonly targetTexts: { name: MessageKey; note: MessageKey };
  protected readonly start: LampWork = { targets: [], offTime: 0, interval: 0, limit: noLimit };

  protected ask(targets?: readonly SensorTarget[]): Promise<Partial<LampWork>> {
    return readLampWork(this.params, targets);
  }

  /** Lamps that don't answer report no times. Once other lamps have replaced them all, those times are no longer needed. */
  protected override withTargets(targets: readonly SensorTarget[]): Partial<LampWork> {
    const { params: { data: former }, state: { value } } = this;
    if (!former || former.some(one => targets.some(target => isSameTarget(one, target)))) return { targets };
    return { targets, offTime: value?.offTime ?? 0, interval: value?.interval ?? 0 };
  }

  choosePeriod(period: EffectivePeriod): void {
    this.change({ limit: { ...noLimit, ...this.state.value?.limit, ...period } });
  }

  chooseOffTime(): void {
    this.chooseTime(SensorTime.OFF, this.state.value?.offTime, offTime => this.change({ offTime }));
  }

  protected program(work: LampWork, former: readonly SensorTarget[], sunTimes: SunTimesOfYear): Promise<boolean> {
    return setLampWork(this.params, this.mode, work, { former, constantIllumination: this.params.constantIllumination, sunTimes });
  }

  protected override accepted({ offTime: step1Time }: Partial<LampWork>): void {
    this.params.callback(this.mode, this.targets.map(target => ({ ...target, step1Time })));
  }
}
