import { sensorSetGroupTimeAndLevelNew, sensorSetTimeAndLevelNew } from '../../commands/SensorUtil/steps';
import { isControlled } from '../../core/deviceKinds';
import { pause } from '../../core/pause';
import type { SceneItem } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import type { SensorTarget } from '../../core/types/vendor';
import { unitsNow } from '../../mesh/devices/units';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { cachedCloudUnits } from '../data/cloudUnits';

/** What a lamp keeps of the sensor that drives it. */
export interface LampSteps {
  /** Seconds until it goes off; 0 for never. */
  offTime: number;
  /** Seconds after that in which the lamp ignores the sensor. */
  interval: number;
}

export type Lamp = Pick<SensorTarget, 'controlId' | 'index' | 'isGroup'>;

/** The units that the mesh reaches. Gateways and panels are left out, as they store nothing for sensors. */
export function unitsOf({ controlId, index, isGroup }: Lamp): readonly UnitState[] {
  const now = unitsNow();
  return isGroup
    ? now.group(Number(controlId)).filter(({ apperanceType }) => isControlled(apperanceType))
    : [now.unit(String(controlId), index)].flatMap(unit => unit ?? []);
}

/** True if the lamp has left the home, or the room or group has no lamps left, so that nothing can report the settings. */
export function isDeserted(lamp: Lamp): boolean {
  const { controlId, index, isGroup } = lamp;
  const records = unitsOf(lamp).length ? undefined : cachedCloudUnits()?.records;
  return !!records?.every(({ bdAddr, unit, appearanceType, group }) => (
    isGroup ? !isControlled(appearanceType) || !group?.some(id => Number(id) === Number(controlId)) : bdAddr !== controlId || unit !== index
  ));
}

export function setSteps(lamp: Lamp, mode: number, { offTime, interval }: LampSteps): void {
  const { controlId, isGroup } = lamp;
  if (isGroup) sensorSetGroupTimeAndLevelNew(controlId, mode, offTime, 0, interval);
  else sensorSetTimeAndLevelNew(String(controlId), wholeUnit(lamp), mode, offTime, 0, interval);
}

export const memberOf = ({ destType, groupId, bdAddr = '', unit = 0 }: SceneItem): Lamp =>
  (destType === 'group' ? { controlId: Number(groupId), index: 0, isGroup: true } : { controlId: bdAddr, index: Number(unit), isGroup: false });

const PAUSE_MS = 30;

/** Runs the steps with a pause before each, as a scene may have many members, which would overload the mesh. */
export async function runWithPauses(steps: readonly (() => void)[], isSameMesh: () => boolean): Promise<void> {
  for (const step of steps) {
    await pause(PAUSE_MS);
    if (!isSameMesh()) return;
    step();
  }
}
