import { ApiUrlConfig } from '../../../cloud/HttpUtil/ajax';
import { homeApiV5 } from '../../../cloud/operations/homeApiV5';
import { sender } from '../../../cloud/services/table';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { HomeChange } from '../../../core/HomeChange';
import type { HomeDocuments } from '../../../core/homeDocuments';
import { loadHome } from '../loadHome';
import { loadHomeUnits } from './unitGroups';

/**
 * Each function loads a list from the server into the cache and tells the screens that show it. It resolves with the list,
 * or with undefined if the cache was not changed.
 */

export function loadHomeDevices(): Promise<HomeDocuments['homeDevice'] | undefined> {
  return loadHome('homeDevice');
}

export async function loadHomeGroups(): Promise<HomeDocuments['homeGroup'] | undefined> {
  const document = await loadHome('homeGroup');
  if (document) events.emit('sync_server_data', 1);
  return document;
}

export function loadHomeRhythms(): Promise<HomeDocuments['homeRhythm'] | undefined> {
  return loadHome('homeRhythm');
}

export async function loadHomeScenes(): Promise<HomeDocuments['homeScene'] | undefined> {
  const document = await loadHome('homeScene');
  if (document) events.emit('create', HomeChange.SCENES);
  return document;
}

/** Loads the home's lists again. Resolves when those have arrived that the home's tiles need. */
export async function refreshLists(): Promise<void> {
  void loadHomeDevices();
  await Promise.all([loadHomeUnits(), loadHomeGroups(), loadHomeRhythms()]);
}

/** The server's own id of the current mesh. */
export async function getMeshUid(): Promise<void> {
  const { UUID: homeUid, MESH_ID: meshId } = AppGlobals;
  const ask = sender(homeApiV5.meshGetByParam, () => ApiUrlConfig.BASE_URL_NEW);
  const reply = await ask({ homeUid, meshId });
  if (reply.error || !reply.uid || AppGlobals.UUID !== homeUid || AppGlobals.MESH_ID !== meshId) return;
  AppGlobals.MESH_UID = reply.uid;
  ConfigStore.putValue('meshUid', reply.uid);
}
