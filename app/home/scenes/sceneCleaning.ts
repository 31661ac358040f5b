import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import type { SceneItem } from '../../core/types/cloud';

/** Takes what was deleted out of every scene of its home that still names it, also when the person has gone to another. True once the server has them all. */
export async function removeFromScenes(homeUid: string, isGone: (item: SceneItem) => boolean): Promise<boolean> {
  const reply = await HomeApiV5Table.sceneList({ homeUid }, { homeUid });
  if (reply.error) return false;
  const changed = (reply.scenes ?? []).filter(({ items }) => items?.some(isGone));
  const replies = await Promise.all(changed.map(({ sceneId, items }) => HomeApiV5Table.sceneItemUpdate({ homeUid, sceneId }, { items: items.filter(item => !isGone(item)) })));
  return replies.every(({ error }) => !error);
}

export const isDevice = (...addresses: string[]) => (item: SceneItem): boolean => item.destType === 'unit' && addresses.includes(item.bdAddr ?? '');

export const isUnit = (address: string, unit: number) => (item: SceneItem): boolean => isDevice(address)(item) && item.unit === unit;

export const isGroup = (groupId: number) => (item: SceneItem): boolean => item.destType === 'group' && Number(item.groupId) === groupId;
