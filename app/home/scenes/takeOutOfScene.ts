import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { SceneItem } from '../../core/types/cloud';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { SceneItems } from './SceneItems';
import { airSettings, airValuesOf, hasSlats, isAirRow, isItemOf, SLATS, type SceneAirRow, type SceneRow } from './sceneRows';
import { deleteDeviceScene, deleteSceneGroup } from './sceneStoring';

const isAirItem = ({ appearanceType }: SceneItem) => appearanceType === AppGlobals.AIR_HVAC_TYPE;

/** A panel keeps all of its air units as one: it forgets them, or keeps the others anew. */
function tellPanels(sceneId: number, rows: readonly SceneAirRow[], left: readonly SceneItem[]): void {
  const others = airSettings(left.filter(isAirItem).map((item): SceneAirRow => (
    { ...airValuesOf(item), controlId: item.bdAddr!, index: Number(item.unit), name: item.name, apperanceType: 'HVAC' }
  )));
  for (const btAddr of new Set(rows.map(({ controlId }) => controlId))) {
    const settings = others.get(btAddr);
    if (settings) addAirScene(btAddr, sceneId, settings);
    else deleteDeviceScene(btAddr, sceneId, AppGlobals.UNIT0);
  }
}

/** The devices of these rows forget the scene, of which `left` is left. Ends with the rows whose devices have not said so; groups and panels never do. */
export async function forgetScene<Row extends SceneRow>(sceneId: number, rows: readonly Row[], left: readonly SceneItem[], goesOn: () => boolean): Promise<Row[]> {
  tellPanels(sceneId, (rows as readonly SceneRow[]).filter(isAirRow), left);
  for (const row of rows) if (!isAirRow(row) && row.isGroup) deleteSceneGroup(sceneId, row.controlId);
  const parts = rows.flatMap(row => (
    isAirRow(row) || row.isGroup ? [] : [row.index, ...(hasSlats(row) ? [SLATS] : [])].map(index => ({ controlId: row.controlId, index, row }))
  ));
  const forgetting = sendToAll(parts, {
    send: ({ controlId, index, row }) => deleteDeviceScene(controlId, sceneId, row.apperanceType === AppGlobals.SENSOR_TYPE ? AppGlobals.UNIT_MASK_ALL : index),
    listen: answers('onSceneRegDeleteStatus'),
    goesOn,
  });
  AirUtil.changeSceneRoom();
  return [...new Set((await forgetting).map(({ row }) => row))];
}

/** The same, and then the server forgets them. `items` is all that it has; `refusal` says why it keeps them. Those that have failed stay in the scene. */
export async function takeOutOfScene<Row extends SceneRow>(
  sceneId: number, rows: readonly Row[], items: readonly SceneItem[], goesOn: () => boolean,
): Promise<{ failed: Row[]; refusal?: string }> {
  const stored = new SceneItems(sceneId, items);
  const without = (gone: readonly Row[]) => items.filter(item => !gone.some(row => isItemOf(row, item)));
  const failed = await forgetScene(sceneId, rows, without(rows), goesOn);
  const refusal = await stored.save(without(rows.filter(row => !failed.includes(row))));
  return { failed, refusal };
}
