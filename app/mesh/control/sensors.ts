import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { DeviceFunctionByPidCidUtil } from '../devices/DeviceFunctionByPidCidUtil';
import { ambrelGroups, indicatorLed, sensorLink } from '../frames/sensors';
import { QxBleApi, type SunTimesOfYear } from '../QxBleApi';
import { areGiven, controlAddress, reversedAddress, whole } from './addressing';
import { sendSetting } from './sendSetting';

/** Settings of motion sensors: steps, sensitivity, targets and active hours. */

/** After the first step a sensor dims its lamps to half for ten seconds, then switches them off. */
const SECOND_STEP = [10, 32750, 0] as const;
const STEP_MODE = 1;

/** The mesh hasn't reported a sleeping sensor yet, so it has no virtual address. */
const batteryDeviceAddress = (btAddr: string) => {
  const known = controlAddress(btAddr);
  return known.length ? known : reversedAddress(btAddr);
};

export const getSensitivity = (btAddr: string, unit: number): void =>
  QxBleApi.sensorSettingGet(batteryDeviceAddress(btAddr), unit, AppGlobals.SENSOR_PROPERTY_MOTION);

export const getControlTarget = (btAddr: string, unit: number): void => QxBleApi.clientControlTargetGet(batteryDeviceAddress(btAddr), unit);

export function getSensorSetting(btAddr: string, unit: number): void {
  getSensitivity(btAddr, unit);
  getControlTarget(btAddr, unit);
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

/** `controlId`: reversed address and unit bit of one unit, or the number of groups followed by their ids. */
export function sensorControlSet(btAddr: string, unit: number, pid: number, controlId: number[], controlType: number, cid: number): void {
  log('MeshUtilsensorControlSet:', btAddr, unit, pid, controlId, controlType, cid);
  const address = DeviceFunctionByPidCidUtil.isPower(pid, cid) ? reversedAddress(btAddr) : controlAddress(btAddr);
  QxBleApi.clientControlTargetSet(address, unit, controlType, controlId, AppGlobals.ACK_TYPE_REMOTE);
}

type Hours = [startHour: number, startMinute: number, endHour: number, endMinute: number];

/** Tells a unit when the sensor may switch it. */
export function sensorMotionActiveLimitAdd(
  btAddr: string, unit: number, type: number, luxLimit: number, sensorMac: string,
  startHour: number, startMinute: number, endHour: number, endMinute: number,
): void {
  log('MeshUtilsensorMotionActiveLimitAdd:', btAddr, unit, type, luxLimit, sensorMac, startHour, startMinute, endHour, endMinute);
  const hours = [startHour, startMinute, endHour, endMinute].map(Math.trunc) as Hours;
  QxBleApi.sensorMotionActiveLimitAdd(
    reversedAddress(btAddr), unit, Math.trunc(type), Math.trunc(luxLimit), reversedAddress(sensorMac), ...hours, AppGlobals.ACK_TYPE_NONE,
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

/** Tells the unit when day and night begin. */
export function sensorMotionActiveLimitTime(btAddr: string, unit: number, ...sunTimes: SunTimesOfYear): void {
  log('MeshUtilsensorMotionActiveLimitTime:', btAddr, unit);
  const times = sunTimes.map(Math.trunc) as SunTimesOfYear;
  QxBleApi.dynamicDayNightSet(controlAddress(btAddr), unit, ...times, AppGlobals.ACK_TYPE_NONE);
}

/** Despite its name, tells the group when day and night begin. */
export function sensorMotionActiveLimitGroupTime(groupId: number | string, ...sunTimes: SunTimesOfYear): void {
  log('MeshUtilsensorMotionActiveLimitGroupTime:', groupId);
  if (areGiven(groupId)) QxBleApi.dynamicDayNightSetGroup(whole(groupId), ...sunTimes, AppGlobals.ACK_TYPE_NONE);
}

export function sensorMotionActiveLimitGet(btAddr: string, unit: number): void {
  QxBleApi.sensorMotionActiveLimitGet(controlAddress(btAddr), unit);
}

/** `limitId`: 16 times the sensor's unit, plus the time type. */
export function sensorMotionActiveLimitDel(btAddr: string, unit: number, sensorMac: string, limitId: number): void {
  log('MeshUtilsensorMotionActiveLimitDel:', btAddr, unit, sensorMac, limitId);
  if (!areGiven(unit)) return;
  QxBleApi.sensorMotionActiveLimitDel(reversedAddress(btAddr), unit, reversedAddress(sensorMac), limitId, AppGlobals.ACK_TYPE_NONE);
}

export function sensorMotionActiveLimitGroupDel(groupId: number | string, sensorMac: string, limitId: number): void {
  log('MeshUtilsensorMotionActiveLimitGroupDel:', groupId, sensorMac, limitId);
  if (!areGiven(groupId, sensorMac)) return;
  QxBleApi.sensorMotionActiveLimitDelGroup(whole(groupId), reversedAddress(sensorMac), limitId, AppGlobals.ACK_TYPE_NONE);
}

export function getSensorTimeAndLevelSetting(btAddr: string, unit: number): void {
  QxBleApi.sensorMotionStepSettingGet(controlAddress(btAddr), unit);
}

export function getSensorGroupTimeAndLevelSetting(groupId: number | string): void {
  if (areGiven(groupId)) QxBleApi.sensorMotionStepSettingGetGroup(whole(groupId));
}

/** `property`: the measurement to read, `SENSOR_PROPERTY_MOTION` or `SENSOR_PROPERTY_LUMINANCE`. */
export function getCurrentLux(btAddr: string, unit: number, property: number): void {
  QxBleApi.sensorDataGet(controlAddress(btAddr), unit, property);
}

// the sensor's own settings

export function getLinkScene(btAddr: string): void {
  sendSetting(btAddr, sensorLink.get());
}

/** `mode`: 1 links the sensor to the scene, 0 unlinks it, 3 selects the normal mode. */
export function sensorLinkScene(btAddr: string, sceneId: number, mode: number): void {
  log('MeshUtilsensorLinkScene:', btAddr, sceneId, mode);
  sendSetting(btAddr, sensorLink.set({ mode, sceneId }));
}

export function getIndicatorLed(btAddr: string): void {
  sendSetting(btAddr, indicatorLed.get());
}

export function setIndicatorLed(btAddr: string, isOn: boolean): void {
  log('MeshUtilsetIndicatorLed:', btAddr, isOn);
  sendSetting(btAddr, indicatorLed.set({ onOff: isOn ? 1 : 0 }));
}

export function setAmbrelGroup(btAddr: string, groups: readonly (number | string)[]): void {
  log('MeshUtilsetAmbrelGroup:', btAddr, groups);
  if (groups?.length) sendSetting(reversedAddress(btAddr), ambrelGroups.make({ groups: groups.map(Number) }));
}
