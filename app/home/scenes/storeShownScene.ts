import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { announceWork, LoadingKind } from '../../core/LoadingKind';
import type { SceneItem } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { unitsNow } from '../../mesh/devices/units';
import { slatsNow, unitNow } from '../../mesh/devices/unitStates';
import { isOnBluetooth } from '../../mesh/road/road';
import { airItemOf, airSettings, groupValues, hasLoad, hasSlats, isAirRow, itemOf, LOAD, reportedValues, SLATS, type SceneGroupRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { addModeGroup, addScene, addSceneGroup, programmeOf, storeItem, storeOrDrive } from './sceneStoring';
import { sensorItemOf } from './storeSetScene';

/** Between two units. */
const PAUSE_MS = 30;
const SHORTEST_S = 3;

/** A unit that stores and confirms by itself. */
interface Part {
  controlId: string;
  index: number;
  row: SceneUnitRow;
}

/** One on its way would store where it is, and not where it was sent. So it is told its part. */
const isCurtain = ({ apperanceType }: Pick<UnitState, 'apperanceType'>): boolean => apperanceType === AppGlobals.CURTAIN_TYPE;

/** Its last touch may be so recent that the phone has not heard the answer yet. */
const asAsked = <Unit extends UnitState>(unit: Unit): Unit => ({ ...unit, ...unitNow(unit) });

/** Groups never answer. */
function storeGroup(sceneId: number, row: SceneGroupRow): SceneItem {
  const { controlId, transitionTime = 0, delayTime = 0 } = row;
  const members = unitsNow().group(controlId).map(asAsked);
  switch (programmeOf(row)) {
    case 'mode': addModeGroup(controlId, sceneId, itemOf(row)); break;
    // One that is off still tells how bright it was last.
    case 'rhythm': for (const member of members) storeItem(member, sceneId, itemOf(row, { ...member, level: member.onOff ? member.level : 0 })); break;
    default:
      addSceneGroup(controlId, sceneId, transitionTime, delayTime);
      for (const curtain of members.filter(isCurtain)) storeOrDrive(curtain, sceneId, itemOf(row, curtain));
  }
  return itemOf(row, groupValues(row, members));
}

function storePart(sceneId: number, part: Part): void {
  const { controlId, index, row } = part;
  const unit = unitsNow().unit(controlId, row.index);
  if (unit && hasLoad(row)) return storeOrDrive({ ...unit, index }, sceneId, sensorItemOf(row), AppGlobals.ACK_TYPE_REMOTE);
  const isSlats = index !== row.index;
  const { transitionTime = 0, delayTime = 0 } = isSlats ? {} : row;
  const curtain = isCurtain(row) && unit;
  if (!isSlats && programmeOf(row)) storeItem(row, sceneId, itemOf(row), AppGlobals.ACK_TYPE_REMOTE);
  else if (curtain) storeOrDrive({ ...curtain, index }, sceneId, { ...itemOfPart(part), transitionTime, delayTime, rhythmType: '' }, AppGlobals.ACK_TYPE_REMOTE);
  else addScene(controlId, index, sceneId, transitionTime, delayTime);
}

/** As the unit says that it stands, which need not be what was asked of it. */
function itemOfPart({ controlId, index, row }: Part): SceneItem {
  if (hasLoad(row)) return itemOf(row);
  const unit = unitsNow().unit(controlId, row.index);
  const values = unit ? reportedValues(row.isHsl, isCurtain(row) ? row : asAsked(unit)) : row;
  return itemOf(row, index === row.index ? values : { ...values, level: unit ? slatsNow(unit) : row.angle ?? 0 }, index);
}

const partsOf = (row: SceneUnitRow): Part[] =>
  [hasLoad(row) ? LOAD : row.index, ...(hasSlats(row) && row.index !== SLATS ? [SLATS] : [])].map(index => ({ controlId: row.controlId, index, row }));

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
