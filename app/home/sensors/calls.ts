import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { stillHere } from '../../core/conditions';
import { unitKey } from '../../core/homeDocuments';
import type { DeviceSensor } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { sensorMotionActiveLimitGroupTime, sensorMotionActiveLimitTime, sensorSetGroupTimeAndLevel, sensorSetTimeAndLevel } from '../../mesh/control/sensors';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { sensorOf, targetOf, type ActionRecord } from './actionRecords';
import { inPace, unitsOf, type Lamp } from './lampSteps';
import { addLimit } from './limits';

/** What a lamp or a group does when an older sensor calls it. The lamps keep that themselves. */
export function callTarget({ destType, destGroup = 0, destBdAddr = '', destUnit = 0, function: func, step1Time, step1Level, step1Para1, step1Para2, offDuration }: ActionRecord): void {
  const step = [step1Time, func, step1Level, step1Para1, step1Para2, offDuration] as const;
  if (destType === 'group') {
    sensorSetGroupTimeAndLevel(destGroup, ...step);
    sensorMotionActiveLimitGroupTime(destGroup, ...sunTimesOfYear());
  } else {
    sensorSetTimeAndLevel(destBdAddr, destUnit, ...step);
    sensorMotionActiveLimitTime(destBdAddr, destUnit, ...sunTimesOfYear());
  }
}

/** Whether its sensor only calls. Newer ones tell each time what to do. */
export const isCall = ({ sensorMode, function: func }: DeviceSensor): boolean => sensorMode === SensorModeConst.SENSOR_MODE_EXIT_SERVER && !!func;

/** In the others lamps keep nothing of their sensor, and its records hold no times. */
const lampModes: readonly string[] = [SensorModeConst.SENSOR_MODE_EXIT_SERVER, SensorModeConst.SENSOR_MODE_NO_ONE_SERVER];

/** The first action of each sensor of which lamps keep something. Calls come last: what a newer sensor has the lamps keep takes away what they do when they are called. */
export const firstActions = (actions: readonly DeviceSensor[]): DeviceSensor[] => actions
  .filter((action, place) => lampModes.includes(action.sensorMode) && actions.findIndex(other => unitKey(other) === unitKey(action)) === place)
  .sort((a, b) => Number(isCall(a)) - Number(isCall(b)));

/** Whether its lamps keep for it when they go off. An older sensor that does not call only begins a scene. */
export const setsTimes = (action: DeviceSensor): boolean => !isCall(action) && !sensorOf(action).isOlder;

/** For a lamp or a group that has not heard it yet, from the home's records. */
export function teachCall(action: DeviceSensor): void {
  callTarget(action);
  addLimit(sensorOf(action), action, targetOf(action));
}

/** What these lamps do for older sensors, and no others that are called with them. */
function callsOf(action: DeviceSensor, lamps: ReadonlySet<UnitState>): DeviceSensor[] {
  const called = unitsOf(targetOf(action));
  const own = called.filter(unit => lamps.has(unit));
  if (own.length && own.length === called.length) return [action];
  return own.map(({ controlId: destBdAddr, index: destUnit }) => ({ ...action, destType: 'unit', destBdAddr, destUnit }));
}

/**
 * For lamps that a newer sensor has just set, with `offDuration`: what they keep for it takes away what they do when
 * an older one calls them, and they would stay dark.
 */
export async function renewCalls(lamps: readonly Lamp[], offDuration?: number, isHere = stillHere()): Promise<void> {
  const { sensors = [] } = await DeviceSensorService.getSensorList();
  if (!isHere()) return;
  const told = new Set(lamps.flatMap(unitsOf));
  const calls = sensors.filter(isCall).flatMap(action => callsOf(action, told));
  await inPace(calls.map(call => () => callTarget({ ...call, offDuration: offDuration ?? call.offDuration })), isHere);
}
