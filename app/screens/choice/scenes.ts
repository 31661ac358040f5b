import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { readHome } from '../../core/homeDocuments';
import type { SceneRecord } from '../../core/types/cloud';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import type { Choice } from './rooms';
import { keyOf } from './targets';

export type Scene = Pick<SceneRecord, 'sceneId' | 'name' | 'icon' | 'groupId'> & { items?: SceneRecord['items'] };

const isBuiltIn = ({ sceneId }: Scene): boolean => sceneId === AppGlobals.SCENE_ALL_ON || sceneId === AppGlobals.SCENE_ALL_OFF;

/** What people have made; undefined while the phone has no list. */
export const storedScenes = (): readonly Scene[] | undefined =>
  (isDemo() ? openLocalMesh()?.mesh.scene : readHome('homeScene')?.scenes)?.filter(scene => !isBuiltIn(scene));

export const sceneKey = (sceneId: number): string => keyOf({ controlId: sceneId, index: 0, apperanceType: AppGlobals.SCENE_TYPE });

export const sceneChoices = <Chosen>(scenes: readonly Scene[], targetOf: (scene: Scene) => Chosen): Choice<Chosen>[] =>
  scenes.map(scene => ({ key: sceneKey(scene.sceneId), name: scene.name, kind: 'scene', group: [scene.groupId], target: targetOf(scene) }));
