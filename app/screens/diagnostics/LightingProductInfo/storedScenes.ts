import type { SceneRecord } from '../../../core/types/cloud';
import { itemFor } from '../../../home/scenes/sceneStoring';
import { sceneName } from './history';

export interface StoredScene {
  sceneId: number;
  name: string;
  /** The only place where the scene exists: the lamp, or the home's scenes. Empty if it is in both. */
  error: 'local' | 'server' | '';
}

interface Lamp {
  btAddr: string;
  unitIndex: number;
  group: readonly number[];
}

/** The scenes that the lamp stores, and then those that it should store according to the home. */
export function storedScenes(held: readonly number[], scenes: readonly SceneRecord[], { btAddr, unitIndex, group }: Lamp): StoredScene[] {
  const given = scenes.filter(({ items = [] }) => itemFor(items, btAddr, unitIndex, group));
  const isGiven = (id: number) => given.some(({ sceneId }) => sceneId === id);
  return [
    ...held.map((sceneId): StoredScene => ({ sceneId, name: sceneName(scenes, sceneId), error: isGiven(sceneId) ? '' : 'local' })),
    ...given.filter(({ sceneId }) => !held.includes(sceneId)).map(({ sceneId, name }): StoredScene => ({ sceneId, name, error: 'server' })),
  ];
}
