import type { SceneItem } from '../../core/types/cloud';
import { SceneService } from '../services/SceneService';

/** Takes what was deleted out of every scene of the home that still names it. */
export async function removeFromScenes(isGone: (item: SceneItem) => boolean): Promise<void> {
  const reply = await SceneService.getSceneList();
  if (reply.error) return;
  const changed = (reply.scenes ?? []).filter(({ items }) => items?.some(isGone));
  await Promise.all(changed.map(({ sceneId, items }) => SceneService.updateSceneItem(sceneId, { items: items.filter(item => !isGone(item)) })));
}

export const isDevice = (address: string) => (item: SceneItem): boolean => item.destType === 'unit' && item.bdAddr === address;

export const isUnit = (address: string, unit: number) => (item: SceneItem): boolean => isDevice(address)(item) && item.unit === unit;

export const isGroup = (groupId: number) => (item: SceneItem): boolean => item.destType === 'group' && item.groupId === groupId;
