import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor, sameHomeCheck, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { editHome, readHome } from '../../core/homeDocuments';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import { BleUtil } from '../../mesh/BleUtil';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { saveSceneOrder } from '../data/displayOrder';
import { loadHome } from '../data/loadHome';
import { cleanUpDeletedScene } from '../deletions/cleanUp';
import { sceneUtil } from './sceneUtil';

/** Scenes that are stored in the devices themselves. */

export interface PlainScene extends Omit<SceneRecord, 'items'> {
  /** Empty in the demo home, where scene editors read the items themselves. */
  items: readonly SceneItem[];
}

type Stored = Omit<PlainScene, 'items'> & Partial<Pick<PlainScene, 'items'>>;

const inOrder = (scenes: readonly Stored[]): PlainScene[] => scenes
  // A scene whose creation was interrupted has no name yet.
  .map(({ items = [], ...scene }) => ({ ...scene, name: scene.name || MessageCatalog.t('create_scene'), groupId: Number(scene.groupId), items }))
  .sort(BleUtil.dataSort);

/** A scene's name as stored in devices: its name and room. */
export const nameOnDevices = ({ name, groupId }: Pick<PlainScene, 'name' | 'groupId'>): string => `${name}#${groupId}`;

/** In sort order; undefined while the phone has no list. */
export function knownPlainScenes(): PlainScene[] | undefined {
  if (isDemo()) return inOrder(openLocalMesh()?.mesh.scene ?? []);
  const { VISITER_SCENES, SAVE_SCENE } = AppGlobals;
  if (isVisitor()) return inOrder(VISITER_SCENES.length ? VISITER_SCENES : SAVE_SCENE);
  const document = readHome('homeScene');
  return document && inOrder(document.scenes);
}

/** Like `knownPlainScenes`, but loads a missing list; undefined if that fails. */
export async function readPlainScenes(): Promise<PlainScene[] | undefined> {
  const known = knownPlainScenes();
  if (known) return known;
  const document = await loadHome('homeScene');
  // The home tab may have failed to load them before.
  if (document) changed();
  return document && inOrder(document.scenes);
}

const changed = () => events.emit('create', HomeChange.SCENES);

/** True if the scene was deleted, after which its number is reused for the next one. While the list is not loaded, scenes count as existing, and those of the gateway always do. */
export function isSceneGone(id: number): boolean {
  const scenes = isDemo() || id >= AdvanceSceneConstants.ADVANCE_SCENE_STATIC_ID_START ? undefined : readHome('homeScene')?.scenes;
  return !!scenes && !scenes.some(({ sceneId }) => Number(sceneId) === id);
}

/** Resolves with the server's error message, if any. */
export async function sortPlainScenes(sceneIds: readonly number[]): Promise<string | undefined> {
  if (isDemo()) {
    editMesh(({ scene }) => {
      for (const one of scene) if (sceneIds.includes(one.sceneId)) one.sort = sceneIds.indexOf(one.sceneId);
    }, false);
  } else {
    const refusal = await saveSceneOrder(sceneIds);
    if (refusal) return refusal;
  }
  changed();
  return undefined;
}

/** Deletes the scene on the server, then from the devices. Resolves with the server's error message, if any, unless the user has left the home. In a home other than the current one, only the server is told. */
export async function deletePlainScene(scene: Pick<PlainScene, 'sceneId' | 'name' | 'groupId'>, homeUid = AppGlobals.UUID): Promise<string | undefined> {
  const { sceneId } = scene;
  if (isDemo()) {
    editMesh(mesh => void (mesh.scene = mesh.scene.filter(one => one.sceneId !== sceneId)), false);
  } else {
    const isSameMesh = sameMeshCheck();
    const isSameHome = sameHomeCheck();
    const isOther = AppGlobals.UUID !== homeUid;
    const { error } = await withProgress(SceneService.deleteScene(sceneId, homeUid));
    if (error) return isSameHome() ? error : undefined;
    if (isOther || !isSameMesh()) return undefined;
    void cleanUpDeletedScene(sceneId, readHome('homeScene')?.scenes.find(one => Number(one.sceneId) === sceneId)?.items ?? []);
    sceneUtil.deleteSceneName(sceneId, nameOnDevices(scene));
    editHome('homeScene', document => void (document.scenes = document.scenes.filter(one => one.sceneId !== sceneId)));
  }
  changed();
  return undefined;
}
