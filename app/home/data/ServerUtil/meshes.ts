import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { devicesByAddress, readHome, type HomeDocuments } from '../../../core/homeDocuments';
import type { DeviceRecord } from '../../../core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';

/** Finds the mesh (area) that a device belongs to. If it is unknown, all fields are empty. */

export function getHomeMeshUid(address: string): string {
  return devicesByAddress()[address]?.homeMeshUid ?? '';
}

/** A device only sends commands within its own area. True if the area of one of them is unknown. */
export function mayShareArea(address: string, other: string): boolean {
  const [area, otherArea] = [getHomeMeshUid(address), getHomeMeshUid(other)];
  return !area || !otherArea || area === otherArea;
}

export function getMeshInfo(address: string): HomeMesh {
  const uid = getHomeMeshUid(address);
  return AppGlobals.HOME_MESH_LIST.find(mesh => uid !== '' && mesh.uid === uid) ?? { uid: '', meshId: '', pwd: '', name: '' };
}

export function getDeviceMeshUid(meshId: number | string): string {
  return AppGlobals.HOME_MESH_LIST.find(mesh => String(mesh.meshId) === String(meshId))?.uid ?? '';
}

export function getMeshDevices(meshId: number | string): DeviceRecord[] {
  return getMeshDevicesByMeshUid(getDeviceMeshUid(meshId));
}

export function getMeshDevicesByMeshUid(meshUid: string): DeviceRecord[] {
  return readHome('homeDevice')?.devices.filter(({ homeMeshUid }) => (homeMeshUid ?? '') === meshUid) ?? [];
}

export function getGateWays({ devices }: HomeDocuments['homeDevice']): DeviceRecord[] {
  const { isHomekitGateway, isWifiGateway } = DeviceFunctionByPidCidUtil;
  return devices.filter(({ pid, cid }) => isHomekitGateway(pid, cid) || isWifiGateway(pid, cid));
}
