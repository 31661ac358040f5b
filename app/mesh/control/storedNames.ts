import { log } from '../../core/log';
import { QxBleApi } from '../QxBleApi';
import { isAddressText, reversedAddress, whole } from './addressing';
import { DeviceStorageConst } from './DeviceStorageConst';

/**
 * Names stored in the mesh itself, so that any phone in it can read them without the cloud.
 * Writes are not acknowledged; the bridge reports the stored names.
 */

const { StorageSetTypeAdd, StorageSetTypeDel } = DeviceStorageConst;

type Id = number | string;

export const StorageUtil = {
  updateDeviceName(btAddr: string, name: string): void {
    log('StorageUtil updateDeviceName:', btAddr, name);
    QxBleApi.storeDeviceName(reversedAddress(btAddr), btAddr, name);
  },

  updateDeviceUnitName(btAddr: string, unit: Id, name: string): void {
    log('StorageUtil updateDeviceUnitName:', btAddr, unit, name);
    QxBleApi.storeUnitName(reversedAddress(btAddr), btAddr, whole(unit), name);
  },

  /** The groups belong to the whole switch; `unit` only appears in the log. */
  updateSwitchGroups(btAddr: string, unit: Id, groupIds: number[]): void {
    log('StorageUtil updateSwitchGroups:', btAddr, unit, groupIds);
    QxBleApi.storeSwitchGroup(reversedAddress(btAddr), btAddr, groupIds);
  },

  updateSwitchBtnName(btAddr: string, button: Id, name: string): void {
    log('StorageUtil updateSwitchBtnName:', btAddr, button, name);
    QxBleApi.storeSwitchBtnName(reversedAddress(btAddr), btAddr, whole(button), name);
  },

  updateGroupName(groupId: Id | undefined, name: string): void {
    log('StorageUtil updateGroupName:', groupId, name);
    if (groupId !== undefined) QxBleApi.setGroupName(StorageSetTypeAdd, whole(groupId), name);
  },

  deleteGroupName(groupId: Id | undefined, name: string): void {
    log('StorageUtil deleteGroupName:', groupId, name);
    if (groupId !== undefined) QxBleApi.setGroupName(StorageSetTypeDel, whole(groupId), name);
  },

  /** Battery devices sleep, so the mesh stores their data for them. */
  updateLowGroupName(btAddr: string, appId: Id, major: Id, minor: Id, cid: Id, pid: Id, groupId: Id, name: string): void {
    log('StorageUtil updateLowGroupName:', btAddr, groupId, name);
    if (!isAddressText(btAddr)) return;
    QxBleApi.setLowpowerDevice(StorageSetTypeAdd, btAddr, whole(appId), whole(major), whole(minor), whole(cid), whole(pid), whole(groupId), name);
  },

  deleteLowPowerDevice(btAddr: string): void {
    log('StorageUtil deleteLowPowerDevice:', btAddr);
    if (isAddressText(btAddr)) QxBleApi.setLowpowerDevice(StorageSetTypeDel, btAddr, 0, 0, 0, 0, 0, 0, btAddr);
  },

  deleteDevice(btAddr: string): void {
    QxBleApi.clearStoreDevice(btAddr);
  },
};
