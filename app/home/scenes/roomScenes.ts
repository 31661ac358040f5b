import { SceneService } from '../../cloud/services/SceneService';
import { AirUtil } from '../../commands/AirUtil';
import { sceneNames } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import { awaited, toastShort } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { readHome } from '../../core/homeDocuments';
import { MessageCatalog } from '../../core/MessageCatalog';
import { DeviceStorageConst } from '../../mesh/control/DeviceStorageConst';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { loadMissing } from '../data/loadHome';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { readRooms } from '../lists/roomLists';
import { gatewayScenes, loadScenes } from './AdvanceSceneUtil';
import { sceneUtil } from './sceneUtil';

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

/** Those that the devices keep, without the two that every home has. */
async function plainScenes(): Promise<PlacedScene[] | undefined> {
  const scenes = isDemo() ? openLocalMesh()?.mesh.scene : (readHome('homeScene') ?? (await loadMissing('homeScene')))?.scenes;
  const fixed: number[] = [AppGlobals.SCENE_ALL_ON, AppGlobals.SCENE_ALL_OFF];
  return scenes
    ?.filter(({ sceneId }) => !fixed.includes(sceneId))
    .map(({ sceneId, name, groupId }) => ({ sceneId, name, roomId: Math.max(groupId, 0) }));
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

/** Each by itself: what the server refuses of one is said, and that one stays where it is. */
export async function moveScenes(scenes: readonly PlacedScene[], groupId: number): Promise<void> {
  const isHere = stillHere();
  const move = async ({ sceneId, name }: PlacedScene) => {
    const { error } = await SceneService.updateScene(sceneId, { groupId });
    if (!isHere()) return;
    if (error) return toastShort(error);
    SaveLocalUtil.saveSceneGroupId({ sceneId, groupId });
    sceneUtil.updateSceneName(sceneId, `${name}${DeviceStorageConst.SCENE_GROUP_NAME}${groupId}`);
    AirUtil.changeSceneRoom();
  };
  if (isDemo()) {
    const moved = new Set(scenes.map(({ sceneId }) => sceneId));
    editMesh(mesh => {
      for (const scene of mesh.scene) if (moved.has(scene.sceneId)) scene.groupId = groupId;
    }, false);
  } else {
    await awaited(Promise.all(scenes.map(move)));
  }
  if (isHere()) events.emit('create', HomeChange.SCENES);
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
