import { sceneNames } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { readRooms } from '../lists/roomLists';
import { gatewayScenes, loadScenes } from './AdvanceSceneUtil';
import { changePlainScene } from './editPlainScene';
import { readPlainScenes } from './plainScenes';

/** A scene stands in one room; in 0 if it is for the whole home. */
export interface PlacedScene {
  sceneId: number;
  name: string;
  roomId: number;
}

export interface SceneRoom {
  roomId: number;
  name: string;
  scenes: PlacedScene[];
}

/** Without the two that every home has. */
async function plainScenes(): Promise<PlacedScene[] | undefined> {
  const fixed: number[] = [AppGlobals.SCENE_ALL_ON, AppGlobals.SCENE_ALL_OFF];
  const scenes = await readPlainScenes();
  return scenes?.filter(({ sceneId }) => !fixed.includes(sceneId)).map(({ sceneId, name, groupId }) => ({ sceneId, name, roomId: Math.max(groupId, 0) }));
}

async function dynamicScenes(): Promise<PlacedScene[] | undefined> {
  const document = await loadScenes();
  return document && sceneNames(document);
}

/** The rooms that have scenes of the kind. Undefined when these or the rooms cannot be read. */
export async function readSceneRooms(isDynamic: boolean): Promise<SceneRoom[] | undefined> {
  const [rooms, scenes] = await Promise.all([readRooms('light'), isDynamic ? dynamicScenes() : plainScenes()]);
  if (!rooms || !scenes) return undefined;
  return [{ roomId: 0, name: MessageCatalog.t('room0') }, ...rooms]
    .map(({ roomId, name }) => ({ roomId, name, scenes: scenes.filter(scene => scene.roomId === roomId) }))
    .filter(room => room.scenes.length > 0);
}

/** Each by itself: one that the server refuses stays where it is, and the person reads why. */
export function moveScenes(scenes: readonly PlacedScene[], groupId: number): void {
  for (const { sceneId, name } of scenes) void changePlainScene(sceneId, { name, groupId }, { groupId }).then(refusal => refusal && toastShort(refusal));
}

/** True once the gateway has them there. */
export async function moveDynamicScenes(scenes: readonly PlacedScene[], roomId: number): Promise<boolean> {
  const moved = new Set(scenes.map(({ sceneId }) => sceneId));
  const document = await gatewayScenes.change(current => {
    for (const entry of current.advancedScene) if (moved.has(entry.id)) entry.roomId = roomId;
    return current;
  });
  return !!document;
}
