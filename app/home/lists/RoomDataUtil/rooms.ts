import { noteHomes } from '../../../cloud/HttpUtil/home';
import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { readHome, type HomeDocuments } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { withTimeout } from '../../../core/withTimeout';
import { BleUtil } from '../../../mesh/BleUtil';
import { loadHome } from '../../data/loadHome';
import { HomeMeshService } from '../../transports/HomeMeshService';

const LIST_MS = 2000;

/** While the rooms cannot be read, the one that holds all devices is there. */
export async function showStoredRooms(): Promise<void> {
  const known = readHome('homeGroup');
  if (known) return showRooms(known);
  const home = AppGlobals.UUID;
  const loading = loadHome('homeGroup');
  const early = await withTimeout(LIST_MS, loading);
  // The list may have been loaded by another request meanwhile.
  if (!early && AppGlobals.UUID === home) showRooms(readHome('homeGroup') ?? { groups: [] });
  const list = await loading;
  if (list && AppGlobals.UUID === home) showRooms(list);
}

/** The light rooms in their order; the one that holds all devices comes last. */
export function showRooms({ groups }: HomeDocuments['homeGroup']): void {
  const rooms = groups
    .filter(({ groupType, groupId }) => groupType === AppGlobals.GROUP_TYPE_LIGHT && Number(groupId) !== 0)
    .sort(BleUtil.dataSort)
    .map(({ groupId, name }) => ({ groupId: Number(groupId), name }));
  const data = [...rooms, { groupId: 0, name: MessageCatalog.t('room0') }];
  events.emit('light_rooms', { room: data.map(({ name }) => name), ids: data.map(({ groupId }) => groupId), data });
}

/** Reads the meshes (areas) of the home. False when they could not be read. */
export async function loadAreas(): Promise<boolean> {
  const homeUid = AppGlobals.UUID;
  // A visitor's mesh belongs to no home that the phone knows.
  if (!homeUid) return false;
  const { error, meshs } = await HomeMeshService.getHomeMeshList(homeUid);
  if (error || !meshs || AppGlobals.UUID !== homeUid) return false;
  keepAreas(meshs);
  return true;
}

export function keepAreas(meshs: HomeMesh[]): void {
  const { UUID, HOME_LIST } = AppGlobals;
  // A start without the cloud uses the stored list of homes, which must know areas that were created later.
  if (HOME_LIST.some(({ uuid }) => uuid === UUID)) {
    const homes = meshs.map(({ meshId, pwd: password, name }) => ({ meshId: String(meshId), password, name }));
    noteHomes(HOME_LIST.map(home => (home.uuid === UUID ? { ...home, homes } : home)));
  }
  AppGlobals.HOME_MESH_LIST = meshs;
  events.emit('home_mesh', { meshs });
}
