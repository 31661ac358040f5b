import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { pause } from '../../core/pause';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PingUtil, type ChangedProduct } from '../../mesh/transport/PingUtil';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { deviceUnitName } from '../lists/RoomDataUtil/unitNames';
import { createUnit, defaultAttributes, newUnit } from './newUnits';
import { ofReply, registerDevice, saveGroups } from './registerUnit';

/** After a light was changed to another product, its records must be created again. They keep name, groups, position and shortcut. */

const BEHIND_OTHERS = 10_000;

/** The name without the label of a unit at its end. */
const plainName = (name: string): string => name.split('(')[0];

const recordsOf = (bdAddr: string) => DeviceUnitService.getDeviceUnitList({ homeUid: AppGlobals.UUID, bdAddr });

/** After a lost response, the repeated request is refused, so only the records themselves show whether they were deleted. */
async function deleteRecords(bdAddr: string): Promise<boolean> {
  if (!(await DeviceUtil.deleteDevice(bdAddr)).error) return true;
  const { error, deviceUnits } = await recordsOf(bdAddr);
  return !error && !deviceUnits?.length;
}

/** Resolves with true if every record exists. After a failure, the next call continues; records that exist by then are refused. */
async function syncServerDeviceUnits(own: readonly DeviceUnitRecord[], remaking: NonNullable<ChangedProduct['remaking']>, isSameMesh: () => boolean): Promise<boolean> {
  const { controlId: bdAddr, pid, cid, appId } = own[0];
  const { name, group, places } = remaking;
  remaking.isDeleted ||= await deleteRecords(bdAddr);
  if (!remaking.isDeleted || !isSameMesh() || !(await registerDevice({ ...own[0], name }))) return false;
  for (const unit of own) {
    const { index, apperanceType: appearanceType } = unit;
    const label = DeviceFunctionByPidCidUtil.isLumenoRuveriz159(pid, cid) ? `(${deviceUnitName(pid, cid, index)})` : '';
    const record = {
      ...newUnit({ bdAddr, unit: index, name: name + label, appearanceType, sort: BEHIND_OTHERS, pid, cid, appId }),
      ...places.find(({ unit: place }) => place === index),
      attr: defaultAttributes(AppGlobals.LIGHT_TYPE),
      group,
    };
    if (!isSameMesh() || ofReply(await createUnit(record)) === 'silent' || !isSameMesh()) return false;
    SaveLocalUtil.saveDevice(bdAddr, index, record);
    addDeviceGroups(bdAddr, index, group);
    if ((await saveGroups(unit, group, isSameMesh)) !== 'done') return false;
  }
  return true;
}

/** Call this before a driver is told to run as another product, which it does as soon as it receives the command. */
export function awaitProduct(btAddr: string, pid: number): void {
  const others = PingUtil.CHANGE_PID_MAC.filter(change => change.btAddr !== btAddr);
  const { remaking } = PingUtil.CHANGE_PID_MAC.find(change => change.btAddr === btAddr) ?? {};
  // An interrupted change to the previous product still holds the name that the user has chosen.
  PingUtil.CHANGE_PID_MAC = [...others, { btAddr, pid, isFlag: false, remaking: remaking && { ...remaking, isDeleted: false } }];
}

const RETRY_MS = 100;
/** On a slow network, each of the five or more requests takes seconds. */
const PATIENCE_MS = 40_000;

/** Resolves when the light's new records exist. Changes that are saved before are deleted with the old records. */
export async function recordsRemade(btAddr: string, isSameMesh: () => boolean): Promise<void> {
  const isUnderWay = () => isSameMesh() && PingUtil.CHANGE_PID_MAC.some(change => change.btAddr === btAddr && change.isFlag);
  for (let ms = 0; ms < PATIENCE_MS && isUnderWay(); ms += RETRY_MS) await pause(RETRY_MS);
}

const forget = (change: ChangedProduct): void => {
  PingUtil.CHANGE_PID_MAC = PingUtil.CHANGE_PID_MAC.filter(other => other !== change);
};

/** Call this with every list of the mesh's devices, one call after the other. */
export async function remakeRecords(units: readonly DeviceUnitRecord[], isSameMesh: () => boolean): Promise<void> {
  for (const change of PingUtil.CHANGE_PID_MAC.filter(({ isFlag }) => isFlag)) {
    const { btAddr, pid } = change;
    const own = units.filter(({ controlId }) => controlId === btAddr);
    if (own[0]?.pid !== pid) continue;
    if (!DeviceFunctionByPidCidUtil.isLightChangePid(pid, own[0].cid)) {
      forget(change);
      continue;
    }
    if (!change.remaking) {
      const { error, deviceUnits } = await recordsOf(btAddr);
      if (!isSameMesh()) return;
      if (error) continue;
      const known = deviceUnits?.find(({ unit }) => unit === 0)?.name;
      // Groups that the phone has not received yet come from the old records, which will be deleted.
      const group = own[0].group.length ? own[0].group : (recordOfUnit(cachedCloudUnits()?.ofDevice.get(btAddr), 0)?.group ?? []);
      const places = (deviceUnits ?? []).map(({ unit: index, sort, quick }) => ({ unit: index, sort, quick }));
      change.remaking = { name: known ? plainName(known) : own[0].name, group, places, isDeleted: false };
    }
    const isMade = await syncServerDeviceUnits(own, change.remaking, isSameMesh);
    if (!isSameMesh()) return;
    if (isMade) forget(change);
  }
}
