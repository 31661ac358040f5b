import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { createQueue } from '../../core/createQueue';
import { editHome } from '../../core/homeDocuments';
import type { SceneItem } from '../../core/types/cloud';

/** One at a time: a scene is written as a whole, so each removal must read the result of the previous one. */
const enqueue = createQueue();

/** Removes whatever was deleted from all scenes of its home, even if the user has changed to another home. True once the server has updated them all. */
export function removeFromScenes(homeUid: string, isGone: (item: SceneItem) => boolean): Promise<boolean> {
  // Scene editors start from the phone's copy and would write the deleted items back.
  const removeFromCopy = () => editHome('homeScene', ({ scenes }) => {
    for (const scene of scenes) scene.items = scene.items?.filter(item => !isGone(item));
  }, homeUid);
  removeFromCopy();
  return enqueue(async () => {
    const isDone = await removeOnServer(homeUid, isGone);
    // A list that was loaded meanwhile may still contain them.
    removeFromCopy();
    return isDone;
  });
}

async function removeOnServer(homeUid: string, isGone: (item: SceneItem) => boolean): Promise<boolean> {
  const reply = await HomeApiV5Table.sceneList({ homeUid }, { homeUid });
  if (reply.error) return false;
  const changed = (reply.scenes ?? []).filter(({ items }) => items?.some(isGone));
  const replies = await Promise.all(changed.map(({ sceneId, items }) => HomeApiV5Table.sceneItemUpdate({ homeUid, sceneId }, { items: items.filter(item => !isGone(item)) })));
  return replies.every(({ error }) => !error);
}

export const isDevice = (...addresses: string[]) => (item: SceneItem): boolean => item.destType === 'unit' && addresses.includes(item.bdAddr ?? '');

export const isUnit = (address: string, unit: number) => (item: SceneItem): boolean => isDevice(address)(item) && item.unit === unit;

export const isGroup = (groupId: number) => (item: SceneItem): boolean => item.destType === 'group' && Number(item.groupId) === groupId;
