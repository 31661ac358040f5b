import { log } from '../core/log';
import { BleUtil } from './BleUtil';
import { DeviceStorageConst } from './DeviceStorageConst';
import { QxBleApi } from './QxBleApi';

/**
 * Names that the mesh itself keeps, so that any phone in it can read them without the cloud.
 * Nothing answers; names come back through the bridge.
 */

const { StorageSetTypeAdd, StorageSetTypeDel } = DeviceStorageConst;

type Id = number | string;

const whole = (value: Id) => Math.trunc(Number(value));

/** Runs the step for an address text, with the bytes that go before it. */
function withAddress(btAddr: string | undefined, store: (address: number[], btAddr: string) => void): void {
  const address = btAddr?.includes(':') ? BleUtil.hexStringToBytesInv(btAddr) : undefined;
  if (btAddr && address?.length) store(address, btAddr);
}

export const StorageUtil = {
  updateDeviceName(btAddr: string, name: string): void {
    log('StorageUtil updateDeviceName:', btAddr, name);
    withAddress(btAddr, address => QxBleApi.storeDeviceName(address, btAddr, name));
  },

  updateDeviceUnitName(btAddr: string, unit: Id, name: string): void {
    log('StorageUtil updateDeviceUnitName:', btAddr, unit, name);
    withAddress(btAddr, address => QxBleApi.storeUnitName(address, btAddr, whole(unit), name));
  },

  /** The groups belong to the whole switch, whichever unit is named. */
  updateSwitchGroups(btAddr: string, unit: Id, groupIds: number[]): void {
    log('StorageUtil updateSwitchGroups:', btAddr, unit, groupIds);
    withAddress(btAddr, address => QxBleApi.storeSwitchGroup(address, btAddr, groupIds));
  },

  updateSwitchBtnName(btAddr: string, button: Id, name: string): void {
    log('StorageUtil updateSwitchBtnName:', btAddr, button, name);
    withAddress(btAddr, address => QxBleApi.storeSwitchBtnName(address, btAddr, whole(button), name));
  },

  updateGroupName(groupId: Id | undefined, name: string): void {
    log('StorageUtil updateGroupName:', groupId, name);
    if (groupId !== undefined) QxBleApi.setGroupName(StorageSetTypeAdd, whole(groupId), name);
  },

  deleteGroupName(groupId: Id | undefined, name: string): void {
    log('StorageUtil deleteGroupName:', groupId, name);
    if (groupId !== undefined) QxBleApi.setGroupName(StorageSetTypeDel, whole(groupId), name);
  },

  /** Battery devices sleep, so the mesh remembers them in their stead. */
  updateLowGroupName(btAddr: string, appId: Id, major: Id, minor: Id, cid: Id, pid: Id, groupId: Id, name: string): void {
    log('StorageUtil updateLowGroupName:', btAddr, groupId, name);
    withAddress(btAddr, () => QxBleApi.setLowpowerDevice(
      StorageSetTypeAdd, btAddr, whole(appId), whole(major), whole(minor), whole(cid), whole(pid), whole(groupId), name,
    ));
  },

  deleteLowPowerDevice(btAddr: string): void {
    log('StorageUtil deleteLowPowerDevice:', btAddr);
    withAddress(btAddr, () => QxBleApi.setLowpowerDevice(StorageSetTypeDel, btAddr, 0, 0, 0, 0, 0, 0, btAddr));
  },

  deleteDevice(btAddr: string): void {
    QxBleApi.clearStoreDevice(btAddr);
  },
};
