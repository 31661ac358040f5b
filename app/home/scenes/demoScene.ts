import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import type { LocalScene } from '../../core/types/localHome';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { unitsNow } from '../../mesh/devices/units';
import { groupValues, isAirRow, type SceneRow } from './sceneRows';

/** Scenes of the virtual experience. Their items are the rows in which they were edited. */

export const readDemoScene = (sceneId: number): LocalScene | undefined => openLocalMesh()?.mesh.scene.find(scene => scene.sceneId === sceneId);

export function saveDemoScene(scene: Pick<LocalScene, 'sceneId' | 'name' | 'icon' | 'groupId' | 'quick'>, rows: readonly SceneRow[]): void {
  const home = openLocalMesh();
  if (!home) return;
  const item = rows.map(row => ({ isGroup: false, ...row, ...(!isAirRow(row) && row.isGroup && groupValues(row, unitsNow().group(row.controlId))) }));
  const { scene: scenes } = home.mesh;
  const known = scenes.find(({ sceneId }) => sceneId === scene.sceneId);
  if (known) Object.assign(known, { name: scene.name, icon: scene.icon ?? known.icon, item });
  else scenes.push({ ...scene, sort: scenes.length, item });
  home.save();
  events.emit('create', HomeChange.SCENES);
}
