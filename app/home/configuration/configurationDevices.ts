import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { log } from '../../core/log';
import { controlAddress } from '../../mesh/control/addressing';
import { StorageUtil } from '../../mesh/control/storedNames';
import { QxBleApi } from '../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { hasLanBroker } from '../../mesh/transport/transport';
import { getMeshInfo } from '../data/ServerUtil/meshes';

/** Renames devices and removes them from the mesh. The event `delete_device` reports the result of a removal. */

/** Devices that this phone has named, and that have not answered yet. */
const named = new Set<string>();

/** True if the device's answer confirms a rename from this phone; true only once per rename. */
export const isNamedHere = (btAddr: string): boolean => named.delete(btAddr);

/** The last name that this phone has given to each device. */
const names = new Map<string, string>();

export const nameGivenHere = (btAddr: string): string | undefined => names.get(btAddr);

export function updateDeviceName(btAddr: string, name: string): void {
  log('MeshUtilupdateDeviceName:', btAddr, name);
  const address = controlAddress(btAddr);
  if (!name || !address.length) return;
  named.add(btAddr);
  names.set(btAddr, name);
  QxBleApi.deviceNameSet(address, name);
  StorageUtil.updateDeviceName(btAddr, name);
  AirUtil.changeSceneRoom();
}

function selectMesh({ meshId, pwd, name }: Pick<HomeMesh, 'meshId' | 'pwd' | 'name'>): void {
  QxBleApi.API_set_mesh_info(String(meshId), pwd, name, true);
}

/** Selects the device's mesh, as commands through a gateway only reach the selected one. Unknown devices count as in the current mesh. */
export function selectMeshOf(btAddr: string): void {
  const own = getMeshInfo(btAddr);
  if (!own.meshId) {
    selectMesh({ meshId: String(AppGlobals.MESH_ID), pwd: AppGlobals.MESH_PWD, name: AppGlobals.USING_NAME });
    return;
  }
  if (!GatewayAppProtocol.REPING_MESH.includes(own.meshId)) GatewayAppProtocol.REPING_MESH.push(own.meshId);
  selectMesh(own);
}

export function deleteDevice(btAddr: string): void {
  const address = controlAddress(btAddr);
  if (isDemo() || !address.length) return;
  log('MeshUtildeleteDevice:', btAddr);
  QxBleApi.removeDevice([btAddr]);
  AppGlobals.DELETE_BTADDR = btAddr;
  if (hasLanBroker()) selectMeshOf(btAddr);
  QxBleApi.deleteDevice(address, AppGlobals.UNIT0, AppGlobals.ACK_TYPE_ALL);
  StorageUtil.deleteDevice(btAddr);
}

/** One step of removing many devices. */
export function deleteAllDevice(btAddr: string, unit: number): void {
  const address = controlAddress(btAddr);
  if (isDemo() || !address.length) return;
  log('MeshUtildeleteAllDevice:', btAddr);
  AppGlobals.DELETE_ALL_BTADDR.push(btAddr);
  if (hasLanBroker()) selectMeshOf(btAddr);
  QxBleApi.deleteDevice(address, unit, AppGlobals.ACK_TYPE_ALL);
  StorageUtil.deleteDevice(btAddr);
}

/** Over Bluetooth the phone only reaches the joined mesh; through a gateway, each mesh is told separately. */
function deleteMeshes(meshes: readonly HomeMesh[]): void {
  if (!hasLanBroker()) {
    QxBleApi.deleteDevice(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT0, AppGlobals.ACK_TYPE_NONE);
    return;
  }
  for (const mesh of meshes) {
    selectMesh(mesh);
    QxBleApi.deleteDevice(AppGlobals.BROADCAST_BTADDR, AppGlobals.UNIT0, AppGlobals.ACK_TYPE_NONE);
  }
}

/** Every device of the home leaves its mesh. */
export function deleteHome(): void {
  log('MeshUtildeleteHome:');
  deleteMeshes(AppGlobals.HOME_MESH_LIST);
}

export function deleteNet(meshId: number | string): void {
  log('MeshUtildeleteNet:', meshId);
  deleteMeshes(AppGlobals.HOME_MESH_LIST.filter(mesh => String(mesh.meshId) === String(meshId)).slice(0, 1));
}
