import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { withProgress } from '../../core/feedback';
import { grouped } from '../../core/grouped';
import type { SceneItem } from '../../core/types/cloud';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { unitsNow } from '../../mesh/devices/units';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { SceneItems } from './SceneItems';
import { airSettings, airValuesOf, hasSlats, isAirRow, isItemOf, SLATS, type SceneAirRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { deleteDeviceScene, deleteSceneGroup, itemFor } from './sceneStoring';

const isAirItem = ({ appearanceType }: SceneItem) => appearanceType === AppGlobals.AIR_HVAC_TYPE;

/** A panel stores all its air units as one: either all are deleted, or the remaining ones are stored again. */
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

/** Returns a function that finds a row's items. Indexed, as a home may have a thousand of each. */
export function itemsOfRow(items: readonly SceneItem[]): (row: SceneRow) => SceneItem[] {
  const about = grouped(items, ({ destType, groupId, bdAddr }) => (destType === 'group' ? Number(groupId) : bdAddr));
  return row => (about.get(row.controlId) ?? []).filter(item => isItemOf(row, item));
}

type Unit = Pick<SceneUnitRow, 'controlId' | 'index' | 'apperanceType' | 'group' | 'pid' | 'cid'>;

/**
 * Deletes the scene from the devices of these rows. `left` are its remaining items: devices to which one of them applies,
 * directly or through a group, keep the scene. Resolves with the rows whose devices have not confirmed the deletion; whole groups
 * and panels never confirm, and don't count as failed.
 */
export async function forgetScene<Row extends SceneRow>(sceneId: number, rows: readonly Row[], left: readonly SceneItem[], goesOn: () => boolean): Promise<Row[]> {
  tellPanels(sceneId, (rows as readonly SceneRow[]).filter(isAirRow), left);
  const others = left.filter(item => !isAirItem(item));
  const partsOf = (row: SceneRow): Unit[] => {
    if (isAirRow(row)) return [];
    const units: readonly Unit[] = row.isGroup ? unitsNow().group(row.controlId) : [row];
    const leaving = units.filter(({ controlId, index, group }) => !itemFor(others, controlId, index, group));
    if (row.isGroup && leaving.length === units.length) {
      deleteSceneGroup(sceneId, row.controlId);
      return [];
    }
    return leaving.flatMap(unit => [unit.index, ...(hasSlats({ ...unit, isGroup: false }) ? [SLATS] : [])].map(index => ({ ...unit, index })));
  };
  const parts = rows.flatMap(row => partsOf(row).map(unit => ({ controlId: unit.controlId, index: unit.index, unit, row })));
  const forgetting = sendToAll(parts, {
    send: ({ controlId, unit }) => deleteDeviceScene(controlId, sceneId, unit.apperanceType === AppGlobals.SENSOR_TYPE ? AppGlobals.UNIT_MASK_ALL : wholeUnit(unit)),
    listen: answers('onSceneRegDeleteStatus'),
    goesOn,
  });
  AirUtil.changeSceneRoom();
  return [...new Set((await forgetting).map(({ row }) => row))];
}

const without = (items: readonly SceneItem[], rows: readonly SceneRow[]): SceneItem[] => {
  const gone = new Set(rows.flatMap(itemsOfRow(items)));
  return items.filter(item => !gone.has(item));
};

/**
 * Deletes the scene from the devices of those rows that are part of it, then their items on the server. Failed rows stay.
 * `refusal`: the server's error message. If the first read failed, no device was told anything.
 * `spread` splits items for the whole home into single ones.
 */
export async function takeOutOfScene<Row extends SceneRow>(
  sceneId: number, rows: readonly Row[], spread: (items: readonly SceneItem[]) => SceneItem[], goesOn: () => boolean,
): Promise<{ failed: Row[]; refusal?: string }> {
  const homeUid = AppGlobals.UUID;
  const stored = new SceneItems(sceneId, []);
  const read = async () => {
    const { items = [], error } = await withProgress(HomeApiV5Table.sceneGetByParam({ homeUid, sceneId }, { homeUid, sceneId }));
    return { items: spread(items), refusal: error || undefined };
  };
  const { items, refusal } = await read();
  const itemsOf = itemsOfRow(items);
  const gone = rows.filter(row => itemsOf(row).length);
  if (refusal || !gone.length || !goesOn()) return { failed: [], refusal };
  const failed = await forgetScene(sceneId, gone, without(items, gone), goesOn);
  // Read again, as others may have changed the scene meanwhile.
  const now = await read();
  return { failed, refusal: now.refusal ?? (await stored.save(without(now.items, gone.filter(row => !failed.includes(row))))) };
}
