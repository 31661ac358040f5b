import { SortSyncService } from '../../cloud/services/SortSyncService';
import { AppGlobals } from '../../core/AppGlobals';
import { withProgress } from '../../core/feedback';
import { editHome, editUnits, unitKey } from '../../core/homeDocuments';
import type { SortItem } from '../../core/types/cloud';

interface Placed {
  isGroup: boolean;
  controlId: string | number;
  index: number;
  /** The units of a device that is one tile: each gets its place. */
  members?: readonly { index: number }[];
}

/** Writes the places, from `first` on, to the server and then to the cache. Resolves with the server's error message, if any. */
export async function saveOrder(tiles: Placed[], first = 0): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const sorts = tiles.flatMap(({ isGroup, controlId, index, members = [{ index }] }, place): SortItem[] => {
    const sort = first + place;
    return isGroup
      ? [{ resourceType: 'group', sort, groupId: Number(controlId) }]
      : members.map(unit => ({ resourceType: 'unit', sort, bdAddr: String(controlId), unit: unit.index }));
  });
  const reply = await withProgress(SortSyncService.deviceGroupSceneSort({ sorts }));
  if (reply.error) return reply.error;
  const groupPlaces = new Map(sorts.flatMap(item => (item.resourceType === 'group' ? [[item.groupId, item.sort]] : [])));
  const unitPlaces = new Map(sorts.flatMap(item => (item.resourceType === 'unit' ? [[unitKey(item), item.sort]] : [])));
  editHome('homeGroup', ({ groups }) => {
    for (const group of groups) group.sort = groupPlaces.get(Number(group.groupId)) ?? group.sort;
  }, home);
  editUnits(({ deviceUnits }) => {
    for (const unit of deviceUnits) unit.sort = unitPlaces.get(unitKey(unit)) ?? unit.sort;
  }, home);
  return undefined;
}

/** Like `saveOrder`, for the home's scenes. */
export async function saveSceneOrder(sceneIds: readonly number[]): Promise<string | undefined> {
  const home = AppGlobals.UUID;
  const sorts = sceneIds.map((sceneId, sort): SortItem => ({ resourceType: 'scene', sort, sceneId }));
  const { error } = await withProgress(SortSyncService.deviceGroupSceneSort({ sorts }));
  if (error) return error;
  editHome('homeScene', ({ scenes }) => {
    for (const scene of scenes) if (sceneIds.includes(scene.sceneId)) scene.sort = sceneIds.indexOf(scene.sceneId);
  }, home);
  return undefined;
}
