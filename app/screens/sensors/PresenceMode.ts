import type { MessageKey } from '../../core/MessageCatalog';
import type { SensorTarget } from '../../core/types/vendor';
import { isSameTarget } from '../../home/sensors/formerTargets';
import type { EffectivePeriod } from '../../home/sensors/limits';
import { loadSensorSettings, noLimit } from '../../home/sensors/loadSensorSettings';
import { saveSensorSettings, type SensorSettings } from '../../home/sensors/sensorSettings';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { SensorTime } from './pages';
import { TargetMode } from './TargetMode';

/** A mode in which lamps react to people. */
export abstract class PresenceMode extends TargetMode<SensorSettings> {
  abstract readonly targetTexts: { name: MessageKey; note: MessageKey };
  protected readonly start: SensorSettings = { targets: [], offTime: 0, interval: 0, limit: noLimit };

  protected ask(targets?: readonly SensorTarget[]): Promise<Partial<SensorSettings>> {
    return loadSensorSettings(this.params, targets);
  }

  /** Lamps that don't answer report no times. Once other lamps have replaced them all, those times are no longer needed. */
  protected override withTargets(targets: readonly SensorTarget[]): Partial<SensorSettings> {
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

  protected program(work: SensorSettings, former: readonly SensorTarget[], sunTimes: SunTimesOfYear): Promise<boolean> {
    return saveSensorSettings(this.params, this.mode, work, { former, constantIllumination: this.params.constantIllumination, sunTimes });
  }

  protected override accepted({ offTime: step1Time }: Partial<SensorSettings>): void {
    this.params.callback(this.mode, this.targets.map(target => ({ ...target, step1Time })));
  }
}
