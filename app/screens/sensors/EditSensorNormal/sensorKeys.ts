import { SensorModeConst } from '../../../commands/SensorModeConst';
import { sensorNormalLinkDevice } from '../../../commands/SensorUtil/links';
import { setSensorConstantIlluminationTargetLux } from '../../../commands/SensorUtil/constantIllumination';
import { sensorMotionActiveLimitAddNormal } from '../../../commands/SensorUtil/steps';
import { ALL_DAY, type Period } from '../../../components/PeriodRow';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import type { ButtonSetting, SensorTarget } from '../../../core/types/vendor';
import { askKey } from '../../../home/replies/askKey';
import { actionRecord, saveActionRecords, type ActionRecord } from '../../../home/sensors/actionRecords';
import { endFormerMode } from '../../../home/sensors/formerTargets';
import { TimeType } from '../../../home/sensors/limits';
import { askLimits } from '../../../home/sensors/loadSensorSettings';
import { write } from '../../../mesh/control/ask';
import { buttonVerdict, quietly } from '../../../mesh/control/buttonWriting';
import { sensorControlSet } from '../../../mesh/control/sensors';
import { NO_TARGET } from '../../../mesh/frames/buttonTable';
import { sensorLink } from '../../../mesh/frames/sensors';
import type { ActiveLimit } from '../../../mesh/QxBleApi/types';
import { needsTargets, runsScene } from '../../buttons/functions';
import { noJob, type ButtonJob } from '../../buttons/SwitchButtonSetting/button';
import { withRule } from '../../buttons/SwitchButtonSetting/saving';
import { jobOf, ruleOf, type Home } from '../../buttons/SwitchButtonSetting/stored';
import type { SensorModeParams } from '../pages';

/** In the normal mode a sensor has two actions, which are programmed like the keys of a panel. */

export const NO_MOVEMENT = 0;
export const MOVEMENT = 1;

export interface SensorKey {
  /** As stored in the sensor; missing if it was never set. */
  told?: ButtonSetting;
  /** As changed by the user. */
  changed?: ButtonJob;
  /** The key only acts up to this brightness; 0 for any. */
  lux: number;
  period: Period;
}

export const unsetKey: SensorKey = { lux: 0, period: ALL_DAY };

type Sensor = Pick<SensorModeParams, 'btAddr' | 'unitIndex' | 'pid' | 'cid'>;

/** What the key does. Undefined while the lists that contain its targets are missing. */
export function jobOfKey(sensor: Sensor, key: number, { told, changed }: SensorKey, home: Home): ButtonJob | undefined {
  if (changed || !told?.func) return changed ?? noJob;
  const job = jobOf(sensor, key, told, home);
  // The gateway decides what this function does, so its rules are needed.
  return job?.func === AppGlobals.BTN_FUNC_KEY_ACTION && !home.gateway ? undefined : job;
}

// read

/** In place of a sensor's address, the limit of a key contains 1 for `MOVEMENT` and 2 for `NO_MOVEMENT`. */
const markOf = (key: number): number[] => [0, 0, 0, 0, 0, 2 - key];

const MOST_LUX = 0xfff;

function limitOf(limits: readonly ActiveLimit[], key: number): Pick<SensorKey, 'lux' | 'period'> {
  const limit = limits.find(({ mac }) => String(mac.slice(0, 6)) === String(markOf(key)));
  if (!limit) return unsetKey;
  const { luxLimit, startHour, startMinute, endHour, endMinute } = limit;
  const isAllDay = !(startHour || startMinute || endHour || endMinute);
  return { lux: luxLimit & MOST_LUX, period: isAllDay ? ALL_DAY : { startHour, startMinute, endHour, endMinute } };
}

/** Undefined if the sensor has not reported everything. */
export async function readKeys(sensor: Sensor): Promise<SensorKey[] | undefined> {
  const [limits, ...told] = await Promise.all([
    askLimits(sensor.btAddr, sensor.unitIndex), ...[NO_MOVEMENT, MOVEMENT].map(key => askKey(sensor.btAddr, sensor.pid, key)),
  ]);
  return limits && told.every(Boolean) ? told.map((setting, key) => ({ told: setting, ...limitOf(limits, key) })) : undefined;
}

// written

const sceneTarget = (controlId: number): SensorTarget => ({ controlId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE });

function targetsOf({ func, sceneId, targets }: ButtonJob): SensorTarget[] {
  if (runsScene(func)) return [sceneTarget(sceneId)];
  return needsTargets(func) ? targets.filter(target => 'controlId' in target) : [];
}

const hoursOf = ({ startHour, startMinute, endHour, endMinute }: Period) => [startHour, startMinute, endHour % 24, endMinute] as const;

function recordsOf(key: number, job: ButtonJob, { lux: luxLimit, period }: SensorKey): ActionRecord[] {
  const [startHour, startMinute, endHour, endMinute] = hoursOf(period);
  const limit = { timeType: TimeType.HOURS, luxLimit, startHour, startMinute, endHour, endMinute };
  return targetsOf(job).map(target => ({ ...actionRecord(target, limit, { function: job.func, step1Time: key }, true), timeType: TimeType.ALL_DAY }));
}

/** None of this is answered. */
function tellRest(sensor: SensorModeParams, keys: readonly SensorKey[]): void {
  const { btAddr, unitIndex, pid, cid, isNewMode, data = [], constantIllumination } = sensor;
  if (isNewMode) endFormerMode(sensor, data);
  keys.forEach(({ lux, period }, key) => sensorMotionActiveLimitAddNormal(btAddr, unitIndex, TimeType.ALL_DAY, lux, markOf(key), ...hoursOf(period)));
  sensorControlSet(btAddr, unitIndex, pid, NO_TARGET, AppGlobals.CLIENT_CONTROL_TARGET_SINGLE, cid);
  if (constantIllumination.length) setSensorConstantIlluminationTargetLux(btAddr, 0, [...constantIllumination]);
}

const NORMAL = 3;

/**
 * Resolves with the home's updated data; undefined if the sensor or the gateway has not accepted everything.
 * The home's records are saved afterwards, even if the page has closed.
 */
export async function writeKeys(sensor: SensorModeParams, keys: readonly SensorKey[], jobs: readonly ButtonJob[], home: Home): Promise<Home | undefined> {
  const { btAddr, isNewMode } = sensor;
  const isSameMesh = sameMeshCheck();
  let known: Home | undefined = home;
  for (const [key, job] of jobs.entries()) {
    if (!isNewMode && !keys[key].changed) continue;
    // The previous mode has stored its own targets under these numbers, so keys without a function must be written too.
    const unused = { ...noJob, func: AppGlobals.BTN_FUNC_NO_USE };
    // The unused key still notifies the gateway, which may have an old scene for it.
    const done = job.func || !ruleOf(known, btAddr, key) ? job : unused;
    known = await withRule({ panel: sensor, button: key, job: done, home: known }, () => (
      quietly(btAddr, () => buttonVerdict(btAddr, () => void sensorNormalLinkDevice(btAddr, key, job.func || unused.func, targetsOf(job))))
    ));
    if (!known || !isSameMesh()) return undefined;
  }
  tellRest(sensor, keys);
  if (!(await write(btAddr, sensorLink, { mode: NORMAL, sceneId: 0 })) || !isSameMesh()) return undefined;
  void saveActionRecords(sensor, SensorModeConst.SENSOR_MODE_NORMAL, jobs.flatMap((job, key) => recordsOf(key, job, keys[key])));
  return known;
}
