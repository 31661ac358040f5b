import { log } from '../../core/log';
import { QxBleApi } from '../QxBleApi';
import { areGiven, controlAddress, whole } from './addressing';

/** Group membership of units, and the state of groups. */

export function addDeviceGroup(groupId: number | string, btAddr: string, unit: number): void {
  log('MeshUtiladdDeviceGroup:', groupId, btAddr, unit);
  if (areGiven(groupId, unit)) QxBleApi.addGroups(controlAddress(btAddr), whole(unit), whole(groupId));
}

export function deleteDeviceGroup(groupId: number | string, btAddr: string, unit: number): void {
  log('MeshUtildeleteDeviceGroup:', groupId, btAddr, unit);
  if (areGiven(groupId, unit)) QxBleApi.delGroups(controlAddress(btAddr), whole(unit), whole(groupId));
}

/** Tells the bridge that a group has changed state by itself; sends nothing to the group. */
export function setGroupOnOff(groupId: number | string, onOff: number): void {
  log('MeshUtilsetGroupOnOff:', groupId, onOff);
  if (areGiven(groupId, onOff)) QxBleApi.setGroupOnoff(whole(groupId), Math.trunc(onOff));
}
