import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor, stillHere, stillInHome } from '../../core/conditions';
import { events } from '../../core/events';
import { awaited } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { editHome, readHome } from '../../core/homeDocuments';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import { BleUtil } from '../../mesh/BleUtil';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { saveSceneOrder } from '../data/displayOrder';
import { loadMissing } from '../data/loadHome';
import { endScene } from '../forgetting/beginAndEnd';
import { sceneUtil } from './sceneUtil';

/** The scenes that the devices themselves keep. */

export interface PlainScene extends Omit<SceneRecord, 'items'> {
  /** None in the virtual home, whose scenes are read by those who edit them. */
  items: readonly SceneItem[];
}

type Stored = Omit<PlainScene, 'items'> & Partial<Pick<PlainScene, 'items'>>;

const inOrder = (scenes: readonly Stored[]): PlainScene[] => scenes
  // One that was left half made has no name yet.
  .map(({ items = [], ...scene }) => ({ ...scene, name: scene.name || MessageCatalog.t('create_scene'), groupId: Number(scene.groupId), items }))
  .sort(BleUtil.dataSort);

/** What the devices call a scene: its name and its room. */
export const nameOnDevices = ({ name, groupId }: Pick<PlainScene, 'name' | 'groupId'>): string => `${name}#${groupId}`;

/** In their order; undefined while the phone has no list of them. */
export function knownPlainScenes(): PlainScene[] | undefined {
  if (isDemo()) return inOrder(openLocalMesh()?.mesh.scene ?? []);
  const { VISITER_SCENES, SAVE_SCENE } = AppGlobals;
  if (isVisitor()) return inOrder(VISITER_SCENES.length ? VISITER_SCENES : SAVE_SCENE);
  const document = readHome('homeScene');
  return document && inOrder(document.scenes);
}

/** The same; undefined when they cannot be read. */
export async function readPlainScenes(): Promise<PlainScene[] | undefined> {
  const known = knownPlainScenes();
  if (known) return known;
  const document = await loadMissing('homeScene');
  // The home tab may have waited for them in vain.
  if (document) changed();
  return document && inOrder(document.scenes);
}

const changed = () => events.emit('create', HomeChange.SCENES);

/** Deleted by somebody: its number will be that of the next scene. A list that is not known says nothing. */
export function isSceneGone(id: number): boolean {
  const scenes = isDemo() ? undefined : readHome('homeScene')?.scenes;
  return !!scenes && !scenes.some(({ sceneId }) => Number(sceneId) === id);
}

/** Answers the server's refusal, if any. */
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

/** The devices forget the scene once the server has. Answers its refusal, if any; whoever has gone to another home reads none. In another home than the present one the server alone has it. */
export async function deletePlainScene(scene: Pick<PlainScene, 'sceneId' | 'name' | 'groupId'>, homeUid = AppGlobals.UUID): Promise<string | undefined> {
  const { sceneId } = scene;
  if (isDemo()) {
    editMesh(mesh => void (mesh.scene = mesh.scene.filter(one => one.sceneId !== sceneId)), false);
  } else {
    const isHere = stillHere();
    const isInHome = stillInHome();
    const isOther = AppGlobals.UUID !== homeUid;
    const { error } = await awaited(SceneService.deleteScene(sceneId, homeUid));
    if (error) return isInHome() ? error : undefined;
    if (isOther || !isHere()) return undefined;
    void endScene(sceneId, readHome('homeScene')?.scenes.find(one => Number(one.sceneId) === sceneId)?.items ?? []);
    sceneUtil.deleteSceneName(sceneId, nameOnDevices(scene));
    editHome('homeScene', document => void (document.scenes = document.scenes.filter(one => one.sceneId !== sceneId)));
  }
  changed();
  return undefined;
}
