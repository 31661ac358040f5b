import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { sameHomeCheck } from '../../core/conditions';
import { withProgress } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isOnBluetooth } from '../../mesh/transport/transport';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { getDeviceMeshUid } from '../data/ServerUtil/meshes';
import { loadAreas, keepAreas } from '../lists/RoomDataUtil/rooms';
import { HomeMeshService } from '../transports/HomeMeshService';

/** The areas of the current home, on the server and in the phone's list. */

/** The result of a change: the server's error message, if any, unless the user has left the home. */
const refusalFor = (isSameHome: () => boolean, error?: string | null): string | undefined => (isSameHome() && error) || undefined;

export async function renameArea(uid: string, name: string): Promise<string | undefined> {
  const isSameHome = sameHomeCheck();
  const { error } = await withProgress(HomeMeshService.updateMeshName(uid, name));
  if (error || !isSameHome()) return refusalFor(isSameHome, error);
  keepAreas(AppGlobals.HOME_MESH_LIST.map(area => (area.uid === uid ? { ...area, name } : area)));
  return undefined;
}

/** Others may have renamed, added or deleted areas while the user was sorting, so only the order is taken from `areas`. */
export async function saveAreaOrder(areas: readonly HomeMesh[]): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const uids = areas.map(({ uid }) => uid);
  const placeOf = ({ uid }: HomeMesh) => (uids.includes(uid) ? uids.indexOf(uid) : uids.length);
  const { error, meshs } = await withProgress(HomeMeshService.getHomeMeshList(home));
  if (error || !meshs) return error || MessageCatalog.t('toast29');
  const sorted = [...meshs].sort((one, other) => placeOf(one) - placeOf(other)).map((area, index) => ({ ...area, sort: index + 1 }));
  const replies = await withProgress(Promise.all(sorted.map(({ uid, name, sort }) => HomeMeshService.updateMesh(uid, { name, sort }))));
  const refusal = replies.find(reply => reply.error)?.error ?? undefined;
  if (AppGlobals.UUID !== home) return refusal;
  // Some areas may have their new position despite the error.
  if (refusal) void loadAreas();
  else keepAreas(sorted);
  return refusal;
}

/** True only if the server confirms it, as deleting an area also deletes the records of its devices. */
export async function isEmptyArea(meshId: string): Promise<boolean> {
  const { error, devices } = await withProgress(DeviceUtil.getMeshDevices(meshId));
  return !error && devices?.length === 0;
}

export async function deleteArea(meshId: string): Promise<string | undefined> {
  const isSameHome = sameHomeCheck();
  const { error } = await withProgress(HomeMeshService.deleteMesh(AppGlobals.UUID, meshId));
  // Also after an error: another phone may have deleted the area first.
  void loadAreas();
  return refusalFor(isSameHome, error);
}

/** Records that the device has moved to another area. */
export async function recordMove(bdAddr: string, meshId: string): Promise<string | undefined> {
  const isSameHome = sameHomeCheck();
  const recorded = withProgress(DeviceUtil.updateDevice(bdAddr, { meshId }));
  followMove(bdAddr, meshId);
  const { error } = await recorded;
  return refusalFor(isSameHome, error);
}

function followMove(bdAddr: string, meshId: string): void {
  SaveLocalUtil.saveDeviceArea({ bdAddr, meshId, homeMeshUid: getDeviceMeshUid(meshId) });
  // Over Bluetooth, the phone only reaches the devices of the mesh that it has joined.
  if (!isOnBluetooth() || String(meshId) === String(AppGlobals.MESH_ID)) return;
  QxBleApi.removeDevice([bdAddr]);
  getAllDevices('recordMove');
}
