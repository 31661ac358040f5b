import { AppGlobals } from '../../core/AppGlobals';
import type { PlainScene } from '../../home/scenes/plainScenes';
import type { Choice } from './rooms';
import { keyOf } from './targets';

export const sceneKey = (sceneId: number): string => keyOf({ controlId: sceneId, index: 0, apperanceType: AppGlobals.SCENE_TYPE });

/** Without the two that every home has. */
export const sceneChoices = <Chosen>(scenes: readonly PlainScene[], targetOf: (scene: PlainScene) => Chosen): Choice<Chosen>[] => scenes
  .filter(({ sceneId }) => sceneId !== AppGlobals.SCENE_ALL_ON && sceneId !== AppGlobals.SCENE_ALL_OFF)
  .map(scene => ({ key: sceneKey(scene.sceneId), name: scene.name, kind: 'scene', group: [scene.groupId], target: targetOf(scene) }));
