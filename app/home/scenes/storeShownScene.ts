import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { KorrantUtil } from '../../commands/KorrantUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { announceWork, LoadingKind } from '../../core/LoadingKind';
import type { SceneItem } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { unitsNow } from '../../mesh/devices/units';
import { slatsNow, unitNow } from '../../mesh/devices/unitStates';
import { MeshProfileConst } from '../../mesh/profile';
import { isOnBluetooth } from '../../mesh/road/road';
import { airItemOf, airSettings, groupValues, hasSlats, isAirRow, itemOf, reportedValues, SLATS, type SceneGroupRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { addScene, addSceneGroup, storeItem } from './sceneStoring';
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
  // Where only the level follows it, a lamp that shows a colour takes its last white.
  const white = temperature < 0 ? unitsNow().unit(controlId, index)?.temperature ?? 0 : temperature;
  sceneUtil.sceneAddRhythm(
    controlId, index, sceneId, isHsl, isCtl, isLevel, hue, level, white, onOff, deltaUv, transitionTime, delayTime, BleUtil.rhythmStringToValue(rhythmType), ack, saturation,
  );
}

/** One on its way would store where it is, and not where it was sent. So it is told its part. */
const isCurtain = ({ apperanceType }: Pick<UnitState, 'apperanceType'>): boolean => apperanceType === AppGlobals.CURTAIN_TYPE;

/** Groups never answer. */
function storeGroup(sceneId: number, row: SceneGroupRow): SceneItem {
  const { controlId, transitionTime = 0, delayTime = 0, rhythmType } = row;
  const rhythm = BleUtil.rhythmStringToValue(rhythmType);
  const members = unitsNow().group(controlId).map(member => (isCurtain(member) ? { ...member, ...unitNow(member) } : member));
  if (rhythm < FIRST_MODE) {
    addSceneGroup(controlId, sceneId, transitionTime, delayTime);
    for (const curtain of members.filter(isCurtain)) storeItem(curtain, sceneId, itemOf(row, curtain));
  } else if (rhythm < FIRST_RHYTHM) KorrantUtil.sceneAddModeKorrant(true, '', 0, controlId, rhythm, sceneId, transitionTime, delayTime);
  else for (const member of members) storeRhythm(sceneId, member, row, AppGlobals.ACK_TYPE_NONE);
  return itemOf(row, groupValues(row, members));
}

function storePart(sceneId: number, part: Part): void {
  const { controlId, index, row } = part;
  const isSlats = index !== row.index;
  const { transitionTime = 0, delayTime = 0, rhythmType } = isSlats ? ({} as Timed) : row;
  const rhythm = BleUtil.rhythmStringToValue(rhythmType);
  const curtain = isCurtain(row) && unitsNow().unit(controlId, row.index);
  if (rhythm < FIRST_MODE && curtain) storeItem({ ...curtain, index }, sceneId, { ...itemOfPart(part), transitionTime, delayTime }, AppGlobals.ACK_TYPE_REMOTE);
  else if (rhythm < FIRST_MODE) addScene(controlId, index, sceneId, transitionTime, delayTime);
  else if (rhythm < FIRST_RHYTHM) KorrantUtil.sceneAddModeKorrant(false, controlId, index, 0, rhythm, sceneId, transitionTime, delayTime);
  else storeRhythm(sceneId, row, row, AppGlobals.ACK_TYPE_REMOTE);
}

/** As the unit says that it stands, which need not be what was asked of it. */
function itemOfPart({ controlId, index, row }: Part): SceneItem {
  const unit = unitsNow().unit(controlId, row.index);
  const values = unit ? reportedValues(row.isHsl, isCurtain(row) ? row : unit) : row;
  return itemOf(row, index === row.index ? values : { ...values, level: unit ? slatsNow(unit) : row.angle ?? 0 }, index);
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
    if (parts.length) announceWork(LoadingKind.STORE_SCENES, parts.length * passS * 10_000);
    const storing = sendToAll(parts, {
      send: part => storePart(sceneId, part),
      listen: answers('onSceneRegStoreStatus'),
      onAnswer(part, isAccepted) {
        if (isAccepted) items.push(itemOfPart(part));
      },
      pauseMs: PAUSE_MS, waitMs: 1000 * passS, goesOn,
    });
    AirUtil.changeSceneRoom();
    const failed = await storing;
    return { items, failed: [...new Set(failed.map(({ row }) => row))] };
  } finally {
    AppGlobals.IS_CONTROL_BTADDR = true;
  }
}
