import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import type { RhythmPoint } from '../../core/types/cloud';
import { BleUtil } from '../BleUtil';
import { areGiven, controlAddress, isAddressText, reversedAddress, whole } from '../control/addressing';
import { setDevice } from '../control/shownState';
import { astroPoint } from '../frames/rhythm';
import { MeshProfileConst } from '../profile';
import { QxBleApi, type SunTimesOfYear } from '../QxBleApi';
import { isOnCloud } from '../transport/transport';
import { hasPosition, homeTime, isInHomeZone, minuteOfDay, type RhythmNode, rhythmNow, zoneHours } from './rhythmNow';
import { sunTimesOfYear } from './sunTimes';

/** The daylight rhythm that a lamp runs by itself, and the clock it needs for that. */

/** The points in the format of the devices, in the order of the day. */
export function astroPoints(points: readonly RhythmNode[]): string[] {
  return [...points].sort(BleUtil.dataKeySort).map(({ level, temp, time }, index) => JSON.stringify({
    index,
    offsetMinute: minuteOfDay(time) ?? 0,
    funcId: AppGlobals.QX_PROFILE_FUNCTION_ID_CTL,
    funcPara: astroPoint.make({
      level: BleUtil.percent2Level(Math.trunc(level)),
      temperature: BleUtil.percent2Level(Math.trunc(temp)),
      unused: 0,
    }),
  }));
}

/** `isOpen`: 1 starts the rhythm; 0 stops it, but the device keeps its points. */
export function rhythmSet(btAddr: string, unit: number, isOpen: number, ...sunTimes: SunTimesOfYear): void {
  log('MeshUtilrhythmSet:', btAddr, unit, isOpen);
  const times = sunTimes.map(Math.trunc) as SunTimesOfYear;
  QxBleApi.dynamicSet(
    controlAddress(btAddr), unit, isOpen === 0, isOpen, MeshProfileConst.QX_CLOCK_TYPE_MANUAL, ...times, AppGlobals.ACK_TYPE_REMOTE,
  );
}

export function rhythmGroupSet(groupId: number | string, isOpen: number, ...sunTimes: SunTimesOfYear): void {
  log('MeshUtilrhythmGroupSet:', groupId, isOpen);
  if (!areGiven(groupId)) return;
  QxBleApi.dynamicSetGroup(
    whole(groupId), isOpen === 0, isOpen, MeshProfileConst.QX_CLOCK_TYPE_MANUAL, ...sunTimes, AppGlobals.ACK_TYPE_NONE,
  );
}

export function setRhythm(points: readonly RhythmPoint[], btAddr: string, unit: number, isOpen: number): void {
  log('MeshUtilsetRhythm:', points, btAddr, unit, isOpen);
  if (!hasPosition() || !isAddressText(btAddr)) return;
  rhythmSet(btAddr, unit, isOpen, ...sunTimesOfYear());
  if (isOpen === 1) astroRegSet(btAddr, unit, astroPoints(points));
}

export function setGroupRhythm(points: readonly RhythmPoint[], groupId: number | string, isOpen: number): void {
  log('MeshUtilsetGroupRhythm:', points, groupId, isOpen);
  if (!hasPosition()) return;
  rhythmGroupSet(groupId, isOpen, ...sunTimesOfYear());
  if (isOpen === 1) astroRegGroupSet(groupId, astroPoints(points));
}

/** Updates the bridge's cache with what the lamp's rhythm shows now. */
export function syncRhythm(longitude: number, latitude: number, btAddr: string, unit: number, points: readonly RhythmNode[]): void {
  log('MeshUtilsyncRhythm:', longitude, latitude, btAddr, unit, points);
  const now = rhythmNow(longitude, latitude, points);
  if (now) setDevice(false, true, true, btAddr, unit, now.lightness, now.temperature, 0, 0, 1, 0);
}

/** Sets the clock of all devices, also through the cloud: after a power cut nobody may be at home. */
export function syncTime(): void {
  if (!isOnCloud() || isInHomeZone()) setClock(AppGlobals.BROADCAST_ADDR);
}

export function setClock(address: number[]): void {
  const now = homeTime();
  log('MeshUtilsyncTime:', address, now);
  QxBleApi.timeSet(
    address, AppGlobals.UNIT_MASK_ALL,
    now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds(), now.getDay(),
    zoneHours(), AppGlobals.ACK_TYPE_NONE,
  );
}

// the rhythm as the device takes it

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
  QxBleApi.dynamicGet(reversedAddress(btAddr), unit);
}

export function dynamicFastSet(btAddr: string, unit: number, data: number): void {
  log('MeshUtildynamicFastSet:', btAddr, unit, data);
  QxBleApi.dynamicFastSet(controlAddress(btAddr), whole(unit), data, AppGlobals.ACK_TYPE_REMOTE);
}

export function dynamicFastGroupSet(groupId: number | string, data: number): void {
  log('MeshUtildynamicFastGroupSet:', groupId, data);
  if (areGiven(groupId)) QxBleApi.dynamicFastSetGroup(whole(groupId), data, AppGlobals.ACK_TYPE_NONE);
}
