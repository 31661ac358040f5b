import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { BleUtil } from '../BleUtil';
import { DeviceFunctionByPidCidUtil } from '../devices/DeviceFunctionByPidCidUtil';
import { colourLoop, driverProduct, outputCurrent, ROMANTIC_OPERATION, romanticLoop } from '../frames/lamps';
import { VENDOR_OP_LUMENO } from '../frames/operations';
import { QxBleApi } from '../QxBleApi';
import { areGiven, controlAddress, isAddressText, reversedAddress, whole } from './addressing';
import { getAllDevices } from './askLists';
import { sendSetting } from './sendSetting';
import { setDevice } from './shownState';

/** A lamp's level range, fade time, built-in colour loops and driver. */

/** Percentage of its power that a driver delivers at this output current. */
function powerShare(pid: number, cid: number, current: number, maxPower: number): number {
  if (!DeviceFunctionByPidCidUtil.isCurrent(pid, cid) || !current || !maxPower) return 100;
  if (current >= maxPower) return 100;
  const known = DeviceFunctionByPidCidUtil.getCurrentPercent(pid, cid, current);
  return known === -1 ? 100 * Math.trunc(current) / Math.trunc(maxPower) : known;
}

/** `min` and `max` are percentages. For a driver that runs below full power, `max` is scaled down to match. */
export function lightnessRangeSet(
  btAddr: string, unit: number, min: number, max: number, pid: number, current: number, maxPower: number, cid: number,
): void {
  log('MeshUtillightnessRangeSet:', btAddr, unit, min, max, pid, current, maxPower, cid);
  if (![max, current, maxPower].every(Number.isFinite)) return;
  const top = powerShare(pid, cid, current, maxPower) / 100 * max;
  QxBleApi.lightLevelRangeSet(
    controlAddress(btAddr), Math.trunc(unit), BleUtil.percent2Level(min), BleUtil.percent2Level(top), AppGlobals.ACK_TYPE_NONE,
  );
}

/** Converts the levels that the lamp reports back to the percentages passed to `lightnessRangeSet`. */
export function readLightnessRange(
  told: { min: number; max: number }, pid: number, current: number, maxPower: number, cid: number,
): { min: number; max: number } {
  const full = powerShare(pid, cid, current, maxPower);
  const percent = (level: number, share: number) => (level ? Math.min(100, Math.max(1, Math.round(BleUtil.level2Percent(level & 0xffff) * 100 / share))) : 0);
  return { min: percent(told.min, 100), max: percent(told.max, full) };
}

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

// built-in colour loops

/** Lamps don't report that a loop has switched them on, so the bridge's cache is updated here. */
export function showAsOn(devices: Iterable<string>): void {
  for (const btAddr of devices) setDevice(false, false, false, btAddr, 0, 0, 0, 0, 0, 1, 0);
  getAllDevices('lamps');
}

export function groupDevices(groupId: number): Set<string> {
  return new Set(AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit.group.includes(groupId)).map(unit => unit.controlId));
}

/** Runs the loop in sync on all devices of the group. */
function sendGroupLoop(groupId: number | string, operation: number, frame: number[]): void {
  const id = whole(groupId);
  /* eslint-disable react-hooks/rules-of-hooks -- calls of the bridge, not hooks */
  QxBleApi.useSyncCmd(true);
  QxBleApi.vendorSendGroup(id, operation, frame);
  QxBleApi.useSyncCmd(false);
  /* eslint-enable react-hooks/rules-of-hooks */
  showAsOn(groupDevices(id));
}

/** `start`: 1 starts the loop, 2 toggles it. `mode`: number of the loop. */
export function lumenoLoop(btAddr: string, start: number, mode: number, timeMs: number): void {
  log('MeshUtillumenoLoop:', btAddr, start, mode, timeMs);
  if (!isAddressText(btAddr)) return;
  sendSetting(reversedAddress(btAddr), colourLoop.make({ start, mode, timeMs }));
  showAsOn([btAddr]);
}

export function lumenoLoop2(btAddr: string): void {
  log('MeshUtillumenoLoop2:', btAddr);
  if (!isAddressText(btAddr)) return;
  QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, ROMANTIC_OPERATION, romanticLoop());
  showAsOn([btAddr]);
}

export function lumenoLoopGroup(groupId: number | string, start: number, mode: number, timeMs: number): void {
  log('MeshUtillumenoLoopGroup:', groupId, start, mode, timeMs);
  sendGroupLoop(groupId, VENDOR_OP_LUMENO, colourLoop.make({ start, mode, timeMs }));
}

export function lumenoLoopGroup2(groupId: number | string): void {
  log('MeshUtillumenoLoopGroup2:', groupId);
  sendGroupLoop(groupId, ROMANTIC_OPERATION, romanticLoop());
}

// drivers

export function getPwm5Pid(btAddr: string): void {
  sendSetting(btAddr, driverProduct.get());
}

export function setPwm5Pid(btAddr: string, pid: number): void {
  log('MeshUtilsetPwm5Pid:', btAddr, pid);
  if (areGiven(pid)) sendSetting(btAddr, driverProduct.set({ pid }));
}

export function getCurrent(btAddr: string): void {
  sendSetting(btAddr, outputCurrent.get());
}

/** `current` in mA. */
export function setCurrent(btAddr: string, current: number): void {
  log('MeshUtilsetCurrent:', btAddr, current);
  sendSetting(btAddr, outputCurrent.set({ current }));
}
