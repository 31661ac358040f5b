import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { DeviceFunctionByPidCidUtil } from '../devices/DeviceFunctionByPidCidUtil';
import { QxBleApi, type SunTimesOfYear } from '../QxBleApi';
import { areGiven, controlAddress, reversedAddress, vendorAddress, whole } from './addressing';

/** How motion sensors act: steps, sensitivity, targets, and the hours in which they do. */

/** After the first step a sensor keeps its lamps at half for ten seconds, then switches them off. */
const SECOND_STEP = [10, 32750, 0] as const;
const STEP_MODE = 1;

export function getSensorSetting(btAddr: string, unit: number): void {
  // A sensor that sleeps has not reported itself, and has no virtual address yet.
  const known = controlAddress(btAddr);
  const address = known.length ? known : reversedAddress(btAddr);
  QxBleApi.sensorSettingGet(address, unit, AppGlobals.SENSOR_PROPERTY_MOTION);
  QxBleApi.clientControlTargetGet(address, unit);
}

type StepValues = [step1Time: number, func: number, step1Level: number, step1Para1: number, step1Para2: number];

export function sensorSetTimeAndLevel(
  btAddr: string, unit: number, step1Time: number, func: number, step1Level: number, step1Para1: number, step1Para2: number, offDuration: number,
): void {
  log('MeshUtilsensorSetTimeAndLevel:', btAddr, unit, step1Time, func, step1Level, step1Para1, step1Para2, offDuration);
  const step = [step1Time, func, step1Level, step1Para1, step1Para2].map(Math.trunc) as StepValues;
  QxBleApi.sensorMotionStepSettingSet(
    controlAddress(btAddr), Math.trunc(unit), STEP_MODE, ...step, ...SECOND_STEP, Math.trunc(offDuration), AppGlobals.ACK_TYPE_REMOTE,
  );
}

export function sensorSetGroupTimeAndLevel(
  groupId: number | string, step1Time: number, func: number, step1Level: number, step1Para1: number, step1Para2: number, offDuration: number,
): void {
  log('MeshUtilsensorSetGroupTimeAndLevel:', groupId, step1Time, func, step1Level, step1Para1, step1Para2, offDuration);
  if (!areGiven(groupId)) return;
  const step = [step1Time, func, step1Level, step1Para1, step1Para2].map(Math.trunc) as StepValues;
  QxBleApi.sensorMotionStepSettingSetGroup(
    whole(groupId), STEP_MODE, ...step, ...SECOND_STEP, Math.trunc(offDuration), AppGlobals.ACK_TYPE_REMOTE,
  );
}

export function sensorSetSensitivity(btAddr: string, unit: number, pid: number, sensitivity: number, cid: number): void {
  log('MeshUtilsensorSetSensitivity:', btAddr, unit, pid, sensitivity, cid);
  const address = DeviceFunctionByPidCidUtil.isPowerSensor(pid, cid) ? reversedAddress(btAddr) : controlAddress(btAddr);
  const { SENSOR_PROPERTY_MOTION, ACK_TYPE_REMOTE } = AppGlobals;
  QxBleApi.sensorSettingSensitivitySet(address, unit, SENSOR_PROPERTY_MOTION, Math.trunc(sensitivity), ACK_TYPE_REMOTE);
}

/** `controlId`: the reversed address and unit bit of one unit, or the number of groups and their ids. */
export function sensorControlSet(btAddr: string, unit: number, pid: number, controlId: number[], controlType: number, cid: number): void {
  log('MeshUtilsensorControlSet:', btAddr, unit, pid, controlId, controlType, cid);
  const address = DeviceFunctionByPidCidUtil.isPower(pid, cid) ? reversedAddress(btAddr) : controlAddress(btAddr);
  QxBleApi.clientControlTargetSet(address, unit, controlType, controlId, AppGlobals.ACK_TYPE_REMOTE);
}

type Hours = [startHour: number, startMinute: number, endHour: number, endMinute: number];

/** Tells a target when the sensor may switch it. */
export function sensorMotionActiveLimitAdd(
  btAddr: string, unit: number, type: number, luxLimit: number, sensorMac: string,
  startHour: number, startMinute: number, endHour: number, endMinute: number,
): void {
  log('MeshUtilsensorMotionActiveLimitAdd:', btAddr, unit, type, luxLimit, sensorMac, startHour, startMinute, endHour, endMinute);
  const hours = [startHour, startMinute, endHour, endMinute].map(Math.trunc) as Hours;
  const address = btAddr === sensorMac ? reversedAddress(btAddr) : vendorAddress(btAddr);
  QxBleApi.sensorMotionActiveLimitAdd(
    address, unit, Math.trunc(type), Math.trunc(luxLimit), reversedAddress(sensorMac), ...hours, AppGlobals.ACK_TYPE_NONE,
  );
}

export function sensorMotionActiveLimitGroupAdd(
  groupId: number | string, type: number, luxLimit: number, sensorMac: string,
  startHour: number, startMinute: number, endHour: number, endMinute: number,
): void {
  log('MeshUtilsensorMotionActiveLimitGroupAdd:', groupId, type, luxLimit, sensorMac, startHour, startMinute, endHour, endMinute);
  if (!areGiven(groupId)) return;
  const hours = [startHour, startMinute, endHour, endMinute].map(Math.trunc) as Hours;
  QxBleApi.sensorMotionActiveLimitAddGroup(
    whole(groupId), Math.trunc(type), Math.trunc(luxLimit), reversedAddress(sensorMac), ...hours, AppGlobals.ACK_TYPE_NONE,
  );
}

/** When day and night begin for the unit. */
export function sensorMotionActiveLimitTime(btAddr: string, unit: number, ...sunTimes: SunTimesOfYear): void {
  log('MeshUtilsensorMotionActiveLimitTime:', btAddr, unit);
  const times = sunTimes.map(Math.trunc) as SunTimesOfYear;
  QxBleApi.dynamicDayNightSet(controlAddress(btAddr), unit, ...times, AppGlobals.ACK_TYPE_NONE);
}
