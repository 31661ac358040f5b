import { events } from '../../../core/events';
import { readHome } from '../../../core/homeDocuments';
import type { SceneRecord } from '../../../core/types/cloud';
import type { SceneTile } from '../../../core/types/home';
import { BleUtil } from '../../../mesh/BleUtil';
import { loadHome } from '../../data/loadHome';

/** Ends every list of scene tiles. */
export const addSceneTile: SceneTile = { sceneId: -1 };

/** A home always has scenes, so an empty list is read again. */
export async function showStoredScenes(): Promise<void> {
  const cached = readHome('homeScene');
  const list = cached?.scenes.length ? cached : await loadHome('homeScene');
  if (list) showScenes(list.scenes);
}

const tilesOf = (scenes: SceneRecord[]): SceneTile[] =>
  [...scenes.filter(({ quick }) => quick).sort(BleUtil.dataSort).map(scene => ({ ...scene, flag: false })), addSceneTile];

export function showScenes(scenes: SceneRecord[] = []): void {
  events.emit('scene_data', tilesOf(scenes));
}

/** The list as the phone remembers it, at once. */
export const rememberedScenes = (): SceneTile[] => tilesOf(readHome('homeScene')?.scenes ?? []);
