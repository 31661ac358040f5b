import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { QxBleApi, type SunTimesOfYear } from '../QxBleApi';
import { areGiven, controlAddress, reversedAddress, vendorAddress, whole } from './addressing';

/** One request to the bridge each. Answers come back as bridge events, which the screens handle. */

// groups of a unit

export function addDeviceGroup(groupId: number | string, btAddr: string, unit: number): void {
  log('MeshUtiladdDeviceGroup:', groupId, btAddr, unit);
  if (areGiven(groupId, unit)) QxBleApi.addGroups(controlAddress(btAddr), whole(unit), whole(groupId));
}

export function deleteDeviceGroup(groupId: number | string, btAddr: string, unit: number): void {
  log('MeshUtildeleteDeviceGroup:', groupId, btAddr, unit);
  if (areGiven(groupId, unit)) QxBleApi.delGroups(controlAddress(btAddr), whole(unit), whole(groupId));
}

// sensors

export function getSensorTimeAndLevelSetting(btAddr: string, unit: number): void {
  QxBleApi.sensorMotionStepSettingGet(controlAddress(btAddr), unit);
}

export function getSensorGroupTimeAndLevelSetting(groupId: number | string): void {
  if (areGiven(groupId)) QxBleApi.sensorMotionStepSettingGetGroup(whole(groupId));
}

export function sensorMotionActiveLimitGet(btAddr: string, unit: number): void {
  QxBleApi.sensorMotionActiveLimitGet(controlAddress(btAddr), unit);
}

/** `limitId` is 16 times the sensor's unit, plus the kind of its time window. */
export function sensorMotionActiveLimitDel(btAddr: string, unit: number, sensorMac: string, limitId: number): void {
  log('MeshUtilsensorMotionActiveLimitDel:', btAddr, unit, sensorMac, limitId);
  if (!areGiven(unit)) return;
  QxBleApi.sensorMotionActiveLimitDel(vendorAddress(btAddr), unit, reversedAddress(sensorMac), limitId, AppGlobals.ACK_TYPE_NONE);
}

export function sensorMotionActiveLimitGroupDel(groupId: number | string, sensorMac: string, limitId: number): void {
  log('MeshUtilsensorMotionActiveLimitGroupDel:', groupId, sensorMac, limitId);
  if (!areGiven(groupId, sensorMac)) return;
  QxBleApi.sensorMotionActiveLimitDelGroup(whole(groupId), reversedAddress(sensorMac), limitId, AppGlobals.ACK_TYPE_NONE);
}

/** Despite its name this sets when day and night begin for the group. */
export function sensorMotionActiveLimitGroupTime(groupId: number | string, ...sunTimes: SunTimesOfYear): void {
  log('MeshUtilsensorMotionActiveLimitGroupTime:', groupId);
  if (areGiven(groupId)) QxBleApi.dynamicDayNightSetGroup(whole(groupId), ...sunTimes, AppGlobals.ACK_TYPE_NONE);
}

/** `property`: what the sensor measures, `SENSOR_PROPERTY_MOTION` or `SENSOR_PROPERTY_LUMINANCE`. */
export function getCurrentLux(btAddr: string, unit: number, property: number): void {
  QxBleApi.sensorDataGet(controlAddress(btAddr), unit, property);
}

// rhythms

/** Asks for every point of the rhythm. */
const ALL_POINTS = 255;

export function astroRegSet(btAddr: string, unit: number, points: string[]): void {
  log('MeshUtilastroRegSet:', btAddr, unit, points);
  QxBleApi.astroRegSet(controlAddress(btAddr), unit, points, AppGlobals.ACK_TYPE_REMOTE);
}

export function astroRegGroupSet(groupId: number | string, points: string[]): void {
  log('MeshUtilastroRegGroupSet:', groupId, points);
  if (areGiven(groupId)) QxBleApi.astroRegSetGroup(whole(groupId), points, AppGlobals.ACK_TYPE_NONE);
}

export function astroRegGet(btAddr: string, unit: number): void {
  QxBleApi.astroRegGet(controlAddress(btAddr), unit, ALL_POINTS);
}

export function dynamicGet(btAddr: string, unit: number): void {
  QxBleApi.dynamicGet(vendorAddress(btAddr), unit);
}

export function dynamicFastSet(btAddr: string, unit: number, data: number): void {
  log('MeshUtildynamicFastSet:', btAddr, unit, data);
  QxBleApi.dynamicFastSet(controlAddress(btAddr), whole(unit), data, AppGlobals.ACK_TYPE_REMOTE);
}

export function dynamicFastGroupSet(groupId: number | string, data: number): void {
  log('MeshUtildynamicFastGroupSet:', groupId, data);
  if (areGiven(groupId)) QxBleApi.dynamicFastSetGroup(whole(groupId), data, AppGlobals.ACK_TYPE_NONE);
}

// lamps

export function lightnessRangeGet(btAddr: string, unit: number): void {
  QxBleApi.lightLevelRangeGet(controlAddress(btAddr), whole(unit));
}

export function lightnessTimeSet(btAddr: string, unit: number, timeMs: number): void {
  log('MeshUtillightnessTimeSet:', btAddr, unit, timeMs);
  QxBleApi.lightDefaultTransitionTimeSet(controlAddress(btAddr), unit, whole(timeMs), AppGlobals.ACK_TYPE_NONE);
}

export function lightnessTimeGroupSet(groupId: number | string, timeMs: number): void {
  log('MeshUtillightnessTimeGroupSet:', groupId, timeMs);
  if (areGiven(groupId, timeMs)) QxBleApi.lightDefaultTransitionTimeSetGroup(whole(groupId), whole(timeMs), AppGlobals.ACK_TYPE_NONE);
}

export function lightnessTimeGet(btAddr: string, unit: number): void {
  QxBleApi.lightDefaultTransitionTimeGet(controlAddress(btAddr), unit);
}

// a gateway's own network

export function getIpInfo(btAddr: string): void {
  QxBleApi.getIpInfo(reversedAddress(btAddr));
}

export function getIpSetting(btAddr: string): void {
  QxBleApi.getIpSetting(reversedAddress(btAddr));
}

export function setIpAuto(btAddr: string, networkMode: number): void {
  log('MeshUtilsetIpAuto:', btAddr, networkMode);
  QxBleApi.setIpDHCP(reversedAddress(btAddr), networkMode);
}

/** `numbers`: the four parts of the address, then of the router, then of the subnet mask. */
export function setIpManual(btAddr: string, numbers: number[], networkMode: number): void {
  log('MeshUtilsetIpManual:', btAddr, numbers, networkMode);
  if (areGiven(networkMode)) QxBleApi.setIpStatic(reversedAddress(btAddr), numbers, whole(networkMode));
}
