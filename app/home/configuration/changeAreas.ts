import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { stillInHome } from '../../core/conditions';
import { awaited } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isOnBluetooth } from '../../mesh/road/road';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { getDeviceMeshUid } from '../data/ServerUtil/meshes';
import { loadAreas, keepAreas } from '../lists/RoomDataUtil/rooms';
import { HomeMeshService } from '../roads/HomeMeshService';

/** The areas of the current home, on the server and in the phone's list. */

/** What a change answers: the server's refusal, if any. Whoever has gone to another home reads none. */
const refusalFor = (isHere: () => boolean, error?: string | null): string | undefined => (isHere() && error) || undefined;

export async function renameArea(uid: string, name: string): Promise<string | undefined> {
  const isHere = stillInHome();
  const { error } = await awaited(HomeMeshService.updateMeshName(uid, name));
  if (error || !isHere()) return refusalFor(isHere, error);
  keepAreas(AppGlobals.HOME_MESH_LIST.map(area => (area.uid === uid ? { ...area, name } : area)));
  return undefined;
}

/** Others may have renamed, added or deleted some since the person began to sort: only the order is the person's. */
export async function saveAreaOrder(areas: readonly HomeMesh[]): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const uids = areas.map(({ uid }) => uid);
  const placeOf = ({ uid }: HomeMesh) => (uids.includes(uid) ? uids.indexOf(uid) : uids.length);
  const { error, meshs } = await awaited(HomeMeshService.getHomeMeshList(home));
  if (error || !meshs) return error || MessageCatalog.t('toast29');
  const sorted = [...meshs].sort((one, other) => placeOf(one) - placeOf(other)).map((area, place) => ({ ...area, sort: place + 1 }));
  const replies = await awaited(Promise.all(sorted.map(({ uid, name, sort }) => HomeMeshService.updateMesh(uid, { name, sort }))));
  const refusal = replies.find(reply => reply.error)?.error ?? undefined;
  if (AppGlobals.UUID !== home) return refusal;
  // After a refusal some of them may have their new places all the same.
  if (refusal) void loadAreas();
  else keepAreas(sorted);
  return refusal;
}

/** Only when the server has said so: the records of its devices go with an area. */
export async function isEmptyArea(meshId: string): Promise<boolean> {
  const { error, devices } = await awaited(DeviceUtil.getMeshDevices(meshId));
  return !error && devices?.length === 0;
}

export async function deleteArea(meshId: string): Promise<string | undefined> {
  const isHere = stillInHome();
  const { error } = await awaited(HomeMeshService.deleteMesh(AppGlobals.UUID, meshId));
  // Also after a refusal: another phone may have been the first.
  void loadAreas();
  return refusalFor(isHere, error);
}

/** The device has gone over to another area. */
export async function recordMove(bdAddr: string, meshId: string): Promise<string | undefined> {
  const isHere = stillInHome();
  const recorded = awaited(DeviceUtil.updateDevice(bdAddr, { meshId }));
  followMove(bdAddr, meshId);
  const { error } = await recorded;
  return refusalFor(isHere, error);
}

function followMove(bdAddr: string, meshId: string): void {
  SaveLocalUtil.saveDeviceArea({ bdAddr, meshId, homeMeshUid: getDeviceMeshUid(meshId) });
  // By itself the phone reaches only the devices of the mesh that it is in.
  if (!isOnBluetooth() || String(meshId) === String(AppGlobals.MESH_ID)) return;
  QxBleApi.removeDevice([bdAddr]);
  getAllDevices('recordMove');
}
