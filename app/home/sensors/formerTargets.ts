import { SensorModeConst } from '../../commands/SensorModeConst';
import { AppGlobals } from '../../core/AppGlobals';
import type { SensorTarget } from '../../core/types/vendor';
import { sensorLinkScene } from '../../mesh/control/sensors';
import { setSteps } from './lampSteps';
import { dropLimit, everyLamp, type SensorUnit } from './limits';
import { restoreTriggers } from './triggers';

export const isScene = ({ apperanceType }: Pick<SensorTarget, 'apperanceType'>): boolean => apperanceType === AppGlobals.SCENE_TYPE;

export const isSameTarget = (one: SensorTarget, other: SensorTarget): boolean =>
  String(one.controlId) === String(other.controlId) && one.index === other.index && isScene(one) === isScene(other);

/**
 * Resets the former targets of a sensor, except those that stay. Call this before the new targets are set, as one of
 * them may be a lamp of a removed group.
 */
export function resetFormer(sensor: SensorUnit, former: readonly SensorTarget[], staying: readonly SensorTarget[]): void {
  for (const target of former) {
    if (staying.some(other => isSameTarget(other, target))) continue;
    dropLimit(sensor, isScene(target) ? everyLamp : target);
    if (isScene(target)) sensorLinkScene(sensor.btAddr, Number(target.controlId), 0);
    else setSteps(target, SensorModeConst.SENSOR_MODE_EXIT, { offTime: 0, interval: 0 });
  }
}

/** Call this before a mode in which neither lamps nor sensor store hours and steps. */
export function endFormerMode(sensor: SensorUnit, former: readonly SensorTarget[]): void {
  resetFormer(sensor, former, []);
  dropLimit(sensor);
  void restoreTriggers(former);
}
