import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sameMeshCheck } from '../../core/conditions';
import { unitKey } from '../../core/homeDocuments';
import type { DeviceSensor } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { sensorMotionActiveLimitGroupTime, sensorMotionActiveLimitTime, sensorSetGroupTimeAndLevel, sensorSetTimeAndLevel } from '../../mesh/control/sensors';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { sensorOf, targetOf, type ActionRecord } from './actionRecords';
import { runWithPauses, unitsOf, type Lamp } from './lampSteps';
import { addLimit } from './limits';

/** Sets what a lamp or a group does when an older sensor calls it. The lamps store that themselves. */
export function setTriggerAction({ destType, destGroup = 0, destBdAddr = '', destUnit = 0, function: func, step1Time, step1Level, step1Para1, step1Para2, offDuration }: ActionRecord): void {
  const step = [step1Time, func, step1Level, step1Para1, step1Para2, offDuration] as const;
  if (destType === 'group') {
    sensorSetGroupTimeAndLevel(destGroup, ...step);
    sensorMotionActiveLimitGroupTime(destGroup, ...sunTimesOfYear());
  } else {
    const unit = wholeUnit({ controlId: destBdAddr, index: destUnit });
    sensorSetTimeAndLevel(destBdAddr, unit, ...step);
    sensorMotionActiveLimitTime(destBdAddr, unit, ...sunTimesOfYear());
  }
}

/** True if the action's sensor only calls its lamps. Newer sensors send them the command itself each time. */
export const onlyTriggersLamps = ({ sensorMode, function: func }: DeviceSensor): boolean => sensorMode === SensorModeConst.SENSOR_MODE_EXIT_SERVER && !!func;

/** The modes in which lamps store settings for their sensor. In the others, the sensor's records hold no times. */
const lampModes: readonly string[] = [SensorModeConst.SENSOR_MODE_EXIT_SERVER, SensorModeConst.SENSOR_MODE_NO_ONE_SERVER];

/**
 * The first action of each sensor for which lamps store settings. Calls come last, as the settings for a newer sensor overwrite
 * what lamps do when they are called.
 */
export const firstActions = (actions: readonly DeviceSensor[]): DeviceSensor[] => actions
  .filter((action, index) => lampModes.includes(action.sensorMode) && actions.findIndex(other => unitKey(other) === unitKey(action)) === index)
  .sort((a, b) => Number(onlyTriggersLamps(a)) - Number(onlyTriggersLamps(b)));

/** True if the sensor's lamps store when to switch off. An older sensor that doesn't call its lamps only starts a scene. */
export const setsTimes = (action: DeviceSensor): boolean => !onlyTriggersLamps(action) && !sensorOf(action).isOlder;

/** Sends the recorded settings to a lamp or group that doesn't have them yet. */
export function sendRecordedTrigger(action: DeviceSensor): void {
  setTriggerAction(action);
  addLimit(sensorOf(action), action, targetOf(action));
}

/** What these lamps do when older sensors call them, without other lamps that are called as well. */
function triggersOf(action: DeviceSensor, lamps: ReadonlySet<UnitState>): DeviceSensor[] {
  const called = unitsOf(targetOf(action));
  const own = called.filter(unit => lamps.has(unit));
  if (own.length && own.length === called.length) return [action];
  return own.map(({ controlId: destBdAddr, index: destUnit }) => ({ ...action, destType: 'unit', destBdAddr, destUnit }));
}

/**
 * Restores what lamps do when an older sensor calls them. Call this for lamps that a newer sensor has just set, with
 * `offDuration`: its settings have overwritten that, and the lamps would stay dark.
 */
export async function restoreTriggers(lamps: readonly Lamp[], offDuration?: number, isSameMesh = sameMeshCheck()): Promise<void> {
  const { sensors = [] } = await DeviceSensorService.getSensorList();
  if (!isSameMesh()) return;
  const recipients = new Set(lamps.flatMap(unitsOf));
  const calls = sensors.filter(onlyTriggersLamps).flatMap(action => triggersOf(action, recipients));
  await runWithPauses(calls.map(call => () => setTriggerAction({ ...call, offDuration: offDuration ?? call.offDuration })), isSameMesh);
}
