import { SceneService } from '../../cloud/services/SceneService';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, sameHomeCheck, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { editHome } from '../../core/homeDocuments';
import { MessageCatalog } from '../../core/MessageCatalog';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { clearReusedSceneId } from '../deletions/cleanUp';
import { nameOnDevices, type PlainScene } from './plainScenes';
import { sceneUtil } from './sceneUtil';

/** General data of a scene. Its items are chosen and stored elsewhere. */
export type SceneHead = Pick<PlainScene, 'name' | 'icon' | 'quick' | 'groupId'>;

/** Sort position after all scenes that the user has put in order. */
const LAST = 258;

/** `sceneId` is set as soon as the server has assigned one, even if it then refuses the rest. */
interface SavedScene {
  sceneId?: number;
  error?: string;
}

/** The lowest free scene id in the demo home. */
function freeDemoId(): number {
  const { SCENE_ALL_ON, SCENE_ALL_OFF } = AppGlobals;
  const taken = new Set((openLocalMesh()?.mesh.scene ?? []).map(({ sceneId }) => sceneId).filter(id => id !== SCENE_ALL_ON && id !== SCENE_ALL_OFF));
  let id = 0;
  while (taken.has(id)) id++;
  return id;
}

/** The server assigns the new scene's id. `known` is the id from an earlier attempt. */
export async function createPlainScene(head: SceneHead, known?: number): Promise<SavedScene> {
  // In the demo home, the scene is saved later, together with its devices.
  if (isDemo()) return { sceneId: known ?? freeDemoId() };
  const isSameMesh = sameMeshCheck();
  let sceneId = known;
  let freeing: Promise<void> | undefined;
  if (sceneId === undefined) {
    const created = await SceneService.createScene({});
    if (created.error || created.sceneId === undefined) return { error: created.error || MessageCatalog.t('toast29') };
    sceneId = Number(created.sceneId);
    if (isSameMesh()) freeing = clearReusedSceneId(sceneId);
  }
  if (!isSameMesh()) return { sceneId };
  const { error } = await SceneService.updateScene(sceneId, { ...head, sort: LAST });
  if (error) return { sceneId, error };
  await freeing;
  if (isSameMesh()) {
    sceneUtil.updateSceneName(sceneId, nameOnDevices(head));
    SaveLocalUtil.saveScene({ ...head, sceneId, sort: LAST, items: [] });
    AirUtil.changeSceneRoom();
  }
  return { sceneId };
}

/** `changes`: the changed fields, if not all. Resolves with the server's error message, if any, unless the user has left the home. */
export async function changePlainScene(sceneId: number, head: Pick<SceneHead, 'name' | 'groupId'>, changes: Partial<SceneHead> = head): Promise<string | undefined> {
  if (!Object.keys(changes).length) return undefined;
  if (isDemo()) {
    editMesh(({ scene }) => void Object.assign(scene.find(one => one.sceneId === sceneId) ?? {}, changes), false);
  } else {
    const isSameMesh = sameMeshCheck();
    const isSameHome = sameHomeCheck();
    const { error } = await withProgress(SceneService.updateScene(sceneId, changes));
    if (error) return isSameHome() ? error : undefined;
    if (!isSameMesh()) return undefined;
    if ('name' in changes || 'groupId' in changes) sceneUtil.updateSceneName(sceneId, nameOnDevices(head));
    editHome('homeScene', ({ scenes }) => void Object.assign(scenes.find(scene => scene.sceneId === sceneId) ?? {}, changes));
    AirUtil.changeSceneRoom();
  }
  events.emit('create', HomeChange.SCENES);
  return undefined;
}
