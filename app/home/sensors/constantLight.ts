import { SensorModeConst } from '../../commands/SensorModeConst';
import { setSensorConstantIllumination } from '../../commands/SensorUtil/constantIllumination';
import { sensorLinkDeviceNew } from '../../commands/SensorUtil/links';
import { SECOND_STEP } from '../../commands/SensorUtil/steps';
import type { SensorTarget } from '../../core/types/vendor';
import { buttonVerdict, quietly } from '../../mesh/control/buttonWriting';
import { sensorLinkScene, sensorMotionActiveLimitGroupTime } from '../../mesh/control/sensors';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { sameMeshCheck } from '../../core/conditions';
import { actionRecord, saveActionRecords, type Sensor } from './actionRecords';
import { endFormerMode } from './formerTargets';
import { tellGroups } from './sensorSettings';
import { ALWAYS, everyLamp, TimeType, type EffectivePeriod } from './limits';

const { SENSOR_MODE_EXIT, SENSOR_MODE_CONSTANT_ILLUMINATION } = SensorModeConst;

/** Settings of a sensor that keeps the brightness constant with its lamps, whatever the daylight. */
export interface ConstantLight {
  targets: readonly SensorTarget[];
  targetLux: number;
  /** Seconds. */
  interval: number;
  period: EffectivePeriod;
}

const BRIGHTEST = 0xffff;

/** Far off the target the lamps follow fast, and slowly near it. */
export function setBrightness({ btAddr }: Pick<Sensor, 'btAddr'>, { targetLux, interval, period }: Omit<ConstantLight, 'targets'>): Promise<boolean> {
  const { timeType } = period;
  const { startHour, startMinute, endHour, endMinute } = timeType === TimeType.HOURS ? period : ALWAYS;
  const far = Math.min(Math.floor((3 * targetLux) / 10), BRIGHTEST - targetLux);
  const near = Math.min(Math.floor((3 * targetLux) / 20), far);
  return setSensorConstantIllumination(
    btAddr, targetLux, Math.trunc(interval), far, 2, 1000, 2000, 10, near, 1, 2000, 5000, timeType, startHour, startMinute, endHour, endMinute,
  );
}

interface Place {
  /** The targets of the previous mode; empty if it was this one. */
  former: readonly SensorTarget[];
  isNewMode: boolean;
  sunTimes: SunTimesOfYear;
}

/** Resolves with true if the sensor has accepted it. The home's records are saved afterwards, even if the page has closed. */
export async function setConstantLight(sensor: Sensor, light: ConstantLight, { former, isNewMode, sunTimes }: Place): Promise<boolean> {
  const { btAddr, pid, cid } = sensor;
  const { targets, targetLux: luxLimit, interval, period } = light;
  const isSameMesh = sameMeshCheck();
  const link = async (mode: number, driven: readonly SensorTarget[]) => (
    isSameMesh() && await quietly(btAddr, () => buttonVerdict(btAddr, () => void sensorLinkDeviceNew(btAddr, [...driven], mode, pid, cid, 0, SECOND_STEP.time, SECOND_STEP.level)))
  );
  tellGroups(sensor, targets);
  if (!(await link(SENSOR_MODE_CONSTANT_ILLUMINATION, targets))) return false;
  // Clears the targets of the other modes, which are stored separately.
  if (!(await link(SENSOR_MODE_EXIT, []))) return false;
  if (isNewMode) endFormerMode(sensor, former);
  sensorLinkScene(btAddr, 0, 0);
  sensorMotionActiveLimitGroupTime(everyLamp.controlId, ...sunTimes);
  if (!(await setBrightness(sensor, light)) || !isSameMesh()) return false;
  const records = targets.map(target => actionRecord(target, { ...period, luxLimit }, { offDuration: Math.trunc(interval) }));
  void saveActionRecords(sensor, SENSOR_MODE_CONSTANT_ILLUMINATION, records);
  return true;
}
