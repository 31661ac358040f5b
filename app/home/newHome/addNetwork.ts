import { getHomeList } from '../../cloud/HttpUtil/home';
import { postJson, put } from '../../cloud/HttpUtil/plain';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { readJson, storedText, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { newRooms } from '../../mesh/demo/demoHome';
import { QxBleApi } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { syncGroupsVersion } from '../configuration/configurationGroups';
import { joinMeshSyncData } from '../data/homeDataSync';
import { HomeMeshService } from '../transports/HomeMeshService';
import { createRoomsAndScenes, localMesh, refusalOf } from './createRoomsAndScenes';

/**
 * Creates a further network for the current home and makes the phone join it. Resolves with the server's error message, if any.
 * After an error, or if the network is no longer wanted, the phone stays where it was. Rooms are created first, as they can be
 * requested again; a network can't.
 */
export async function addNetwork(name: string, pwd: string, roomNames: readonly string[], isWanted: () => boolean): Promise<string | undefined> {
  const isSameMesh = sameMeshCheck();
  const { UUID: homeUid, BASE_URL } = AppGlobals;
  const rooms = newRooms(roomNames);
  const unfurnished = await createRoomsAndScenes(homeUid, rooms);
  if (unfurnished) return unfurnished;

  const document = readJson('data');
  const home = document?.data.find(({ uuid }) => uuid === homeUid);
  const made = await postJson<{ meshId?: number; uid?: string }>(`${BASE_URL}v3/homeLocationMesh`, { location: home?.location ?? '' });
  if (!made.ok) return made.error;
  const { meshId, uid } = made.reply;
  if (!meshId || !uid) return refusalOf(undefined);
  const attached = await put(`${BASE_URL}api/home/v1.1/home/add`, { homeLocationMeshId: uid, uid: homeUid, homeUid, password: pwd, name, meshId });
  // Only the response may have been lost. Another try would then add a second network.
  const isAdded = attached.ok || (await getHomeList())?.some(({ homes }) => homes.some(mesh => String(mesh.meshId) === String(meshId)));
  if (!isAdded) return attached.error;

  const { meshs = [] } = await HomeMeshService.getHomeMeshList(homeUid);
  if (!isSameMesh() || !isWanted()) return undefined;
  const mesh = { meshId: String(meshId), pwd, name, uid: '' };
  if (home) {
    home.netData.push(localMesh(mesh, rooms));
    writeJson('data', document!);
  }
  enter(meshs.find(known => String(known.meshId) === mesh.meshId) ?? mesh, meshs);
  return undefined;
}

function enter({ meshId, pwd, name, uid }: HomeMesh, meshs: HomeMesh[]): void {
  if (AppGlobals.JOIN_MESH === 1) QxBleApi.clearMeshGroupNameInfo(storedText('using'));
  if (meshs.length) AppGlobals.HOME_MESH_LIST = meshs;
  AreaUtil.switchArea(meshId, pwd, name, uid, true);
  void joinMeshSyncData();
  events.emit('create', HomeChange.ADDED);
  void getHomeList();
  void syncGroupsVersion(meshId);
}
