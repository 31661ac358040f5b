import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { SceneItem } from '../../core/types/cloud';
import { unitsNow } from '../../mesh/devices/units';
import { isOnBluetooth } from '../../mesh/transport/transport';
import { airItemOf, airSettings, hasLoad, hasSlats, isAirRow, itemOf, LOAD, SLATS, type SceneGroupRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { addModeGroup, programmeOf, storeItem } from './sceneStoring';

const unlit = { isHsl: false, isCtl: false, isLevel: false, hue: 0, level: 0, temperature: 0, rhythmType: '' };

/** Scenes only switch a sensor on or off. */
export const sensorItemOf = (row: SceneUnitRow): SceneItem => ({ ...itemOf(row), ...unlit });

function storeGroup(sceneId: number, row: SceneGroupRow): void {
  if (programmeOf(row) === 'mode') addModeGroup(row.controlId, sceneId, itemOf(row));
  else for (const member of unitsNow().group(row.controlId)) storeItem(member, sceneId, itemOf(row));
}

function storeUnit(sceneId: number, row: SceneUnitRow): SceneItem {
  const item = itemOf(row);
  if (row.apperanceType === AppGlobals.SENSOR_TYPE) storeItem({ ...row, index: hasLoad(row) ? LOAD : 0 }, sceneId, sensorItemOf(row));
  else storeItem(row, sceneId, item);
  return item;
}

/** Without an angle, the scene doesn't move the slats. */
const slatsOf = (row: SceneUnitRow): SceneUnitRow[] =>
  (hasSlats(row) && row.angle !== undefined ? [{ ...row, index: SLATS, level: row.angle, rhythmType: '' }] : []);

/** Items stored here have no colour temperature offset. */
const withoutOffset = ({ deltaUV: _, ...item }: SceneItem): SceneItem => item;

/** Every member stores the values that were set for it, without changing its present state. Devices don't confirm this. Returns the items. */
export function storeSetScene(sceneId: number, rows: readonly SceneRow[]): SceneItem[] {
  if (isOnBluetooth()) AppGlobals.IS_CONTROL_BTADDR = false;
  try {
    // Groups first: units keep the last values that they receive, and a unit's own row overrides its group's.
    for (const row of rows) if (!isAirRow(row) && row.isGroup) storeGroup(sceneId, row);
    const items = rows.flatMap(row => {
      if (isAirRow(row)) return [airItemOf(row)];
      return row.isGroup ? [itemOf(row)] : [row, ...slatsOf(row)].map(part => storeUnit(sceneId, part));
    });
    for (const [btAddr, units] of airSettings(rows)) addAirScene(btAddr, sceneId, units);
    AirUtil.changeSceneRoom();
    return items.map(withoutOffset);
  } finally {
    AppGlobals.IS_CONTROL_BTADDR = true;
  }
}
