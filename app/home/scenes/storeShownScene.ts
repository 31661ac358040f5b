import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { KorrantUtil } from '../../commands/KorrantUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import type { SceneItem } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { unitsNow } from '../../mesh/devices/units';
import { MeshProfileConst } from '../../mesh/profile';
import { isOnBluetooth } from '../../mesh/road/road';
import { airItemOf, airSettings, groupValues, hasSlats, isAirRow, itemOf, reportedValues, SLATS, type SceneGroupRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { addScene, addSceneGroup } from './sceneStoring';
import { sceneUtil } from './sceneUtil';

/** Between two units. */
const PAUSE_MS = 30;
const SHORTEST_S = 3;

/** From here on a unit plays a programme of its own, and then it follows the daylight. */
export const FIRST_MODE = MeshProfileConst.QX_PROFILE_FUNCTION_ID_KORRANT_SCENE7;
export const FIRST_RHYTHM = MeshProfileConst.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL;

/** A unit that stores and confirms by itself. */
interface Part {
  controlId: string;
  index: number;
  row: SceneUnitRow;
}

type Timed = Pick<SceneUnitRow, 'transitionTime' | 'delayTime' | 'rhythmType'>;
type Lit = Pick<UnitState, 'controlId' | 'index' | 'isHsl' | 'isCtl' | 'isLevel' | 'hue' | 'saturation' | 'level' | 'temperature' | 'onOff' | 'deltaUv'>;

/** The unit's part of the scene follows the daylight. */
export function storeRhythm(sceneId: number, unit: Lit, { transitionTime = 0, delayTime = 0, rhythmType }: Timed, ack: number): void {
  const { controlId, index, isHsl, isCtl, isLevel, hue, saturation, level, temperature, onOff, deltaUv = 0 } = unit;
  sceneUtil.sceneAddRhythm(
    controlId, index, sceneId, isHsl, isCtl, isLevel, hue, level, temperature, onOff, deltaUv, transitionTime, delayTime, BleUtil.rhythmStringToValue(rhythmType), ack, saturation,
  );
}

/** Groups never answer. */
function storeGroup(sceneId: number, row: SceneGroupRow): SceneItem {
  const { controlId, transitionTime = 0, delayTime = 0, rhythmType } = row;
  const rhythm = BleUtil.rhythmStringToValue(rhythmType);
  const members = unitsNow().group(controlId);
  if (rhythm < FIRST_MODE) addSceneGroup(controlId, sceneId, transitionTime, delayTime);
  else if (rhythm < FIRST_RHYTHM) KorrantUtil.sceneAddModeKorrant(true, '', 0, controlId, rhythm, sceneId, transitionTime, delayTime);
  else for (const member of members) storeRhythm(sceneId, member, row, AppGlobals.ACK_TYPE_NONE);
  return itemOf(row, groupValues(row, members));
}

function storePart(sceneId: number, { controlId, index, row }: Part): void {
  const isSlats = index !== row.index;
  const { transitionTime = 0, delayTime = 0, rhythmType } = isSlats ? ({} as Timed) : row;
  const rhythm = BleUtil.rhythmStringToValue(rhythmType);
  if (rhythm < FIRST_MODE) addScene(controlId, index, sceneId, transitionTime, delayTime);
  else if (rhythm < FIRST_RHYTHM) KorrantUtil.sceneAddModeKorrant(false, controlId, index, 0, rhythm, sceneId, transitionTime, delayTime);
  else storeRhythm(sceneId, row, row, AppGlobals.ACK_TYPE_REMOTE);
}

/** As the unit says that it stands, which need not be what was asked of it. */
function itemOfPart({ controlId, index, row }: Part): SceneItem {
  const unit = unitsNow().unit(controlId, row.index);
  const values = unit ? reportedValues(row.isHsl, unit) : row;
  return itemOf(row, index === row.index ? values : { ...values, level: unit?.angle ?? row.angle ?? 0 }, index);
}

const partsOf = (row: SceneUnitRow): Part[] =>
  [row.index, ...(hasSlats(row) && row.index !== SLATS ? [SLATS] : [])].map(index => ({ controlId: row.controlId, index, row }));

/**
 * Every member keeps under the scene's number what it shows now. Ends with the items of those that have,
 * and with the rows of those that did not confirm it, however often they were told.
 */
export async function storeShownScene(sceneId: number, rows: readonly SceneRow[], goesOn: () => boolean): Promise<{ items: SceneItem[]; failed: SceneUnitRow[] }> {
  // Over the phone's own link devices are addressed by what the mesh calls them.
  if (isOnBluetooth()) AppGlobals.IS_CONTROL_BTADDR = false;
  try {
    const items = rows.flatMap(row => (isAirRow(row) ? airItemOf(row) : row.isGroup ? storeGroup(sceneId, row) : []));
    for (const [btAddr, units] of airSettings(rows)) addAirScene(btAddr, sceneId, units);
    const parts = rows.flatMap(row => (isAirRow(row) || row.isGroup ? [] : partsOf(row)));
    const passS = Math.max(SHORTEST_S, Math.trunc(parts.length / 10));
    if (parts.length) {
      AppGlobals.LOADING_TIME = parts.length * passS * 10_000;
      events.emit('loading', LoadingKind.STORE_SCENES);
    }
    const storing = sendToAll(parts, {
      send: part => storePart(sceneId, part),
      listen: answers('onSceneRegStoreStatus'),
      onAnswer: part => void items.push(itemOfPart(part)),
      pauseMs: PAUSE_MS, waitMs: 1000 * passS, goesOn,
    });
    AirUtil.changeSceneRoom();
    const failed = await storing;
    return { items, failed: [...new Set(failed.map(({ row }) => row))] };
  } finally {
    AppGlobals.IS_CONTROL_BTADDR = true;
  }
}
