import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { announceWork, LoadingKind } from '../../core/LoadingKind';
import type { SceneItem } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { unitsNow } from '../../mesh/devices/units';
import { slatsNow, unitNow } from '../../mesh/devices/unitStates';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { isOnBluetooth } from '../../mesh/transport/transport';
import { airItemOf, airSettings, groupValues, hasLoad, hasSlats, isAirRow, itemOf, LOAD, reportedValues, SLATS, type SceneGroupRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { addModeGroup, addScene, addSceneGroup, programmeOf, storeItem, storeOrDrive } from './sceneStoring';
import { sensorItemOf } from './storeSetScene';

/** Pause between two units. */
const PAUSE_MS = 30;
const SHORTEST_S = 3;

/** A unit that stores and confirms its part separately. */
interface Part {
  controlId: string;
  index: number;
  row: SceneUnitRow;
  /** It was silent before and may have missed what it was set to, so it is sent its values. */
  wasSilent: boolean;
}

/** A moving curtain would store its current position instead of the requested one, so it is sent its values. */
const isCurtain = ({ apperanceType }: Pick<UnitState, 'apperanceType'>): boolean => apperanceType === AppGlobals.CURTAIN_TYPE;

/** The last request may be so recent that the unit hasn't answered it yet. */
const asAsked = <Unit extends UnitState>(unit: Unit): Unit => ({ ...unit, ...unitNow(unit) });

/** Groups never answer. */
function storeGroup(sceneId: number, row: SceneGroupRow): SceneItem {
  const { controlId, transitionTime = 0, delayTime = 0 } = row;
  const members = unitsNow().group(controlId).map(asAsked);
  switch (programmeOf(row)) {
    case 'mode': addModeGroup(controlId, sceneId, itemOf(row)); break;
    // A lamp that is off still reports its last level.
    case 'rhythm': for (const member of members) storeItem(member, sceneId, itemOf(row, { ...member, level: member.onOff ? member.level : 0 })); break;
    default:
      addSceneGroup(controlId, sceneId, transitionTime, delayTime);
      for (const curtain of members.filter(isCurtain)) storeOrDrive(curtain, sceneId, itemOf(row, curtain));
  }
  return itemOf(row, groupValues(row, members));
}

function storePart(sceneId: number, part: Part): void {
  const { controlId, index, row, wasSilent } = part;
  const unit = unitsNow().unit(controlId, row.index);
  if (unit && hasLoad(row)) return storeOrDrive({ ...unit, index }, sceneId, sensorItemOf(row), AppGlobals.ACK_TYPE_REMOTE);
  const isSlats = index !== row.index;
  const { transitionTime = 0, delayTime = 0 } = isSlats ? {} : row;
  const sent = (isCurtain(row) || wasSilent) && unit;
  if (!isSlats && programmeOf(row)) storeItem(row, sceneId, itemOf(row), AppGlobals.ACK_TYPE_REMOTE);
  else if (sent) storeOrDrive({ ...sent, index }, sceneId, { ...itemOfPart(part), transitionTime, delayTime, rhythmType: '' }, AppGlobals.ACK_TYPE_REMOTE);
  else addScene(controlId, wholeUnit({ ...row, index }), sceneId, transitionTime, delayTime);
}

/** Uses the state that the unit reports, which may differ from the requested one. */
function itemOfPart({ controlId, index, row, wasSilent }: Part): SceneItem {
  if (hasLoad(row)) return itemOf(row);
  if (wasSilent && !isCurtain(row)) return itemOf(row, reportedValues(row.isHsl && row.hue !== -1, row));
  const unit = unitsNow().unit(controlId, row.index);
  const values = unit ? reportedValues(row.isHsl, isCurtain(row) ? row : asAsked(unit)) : row;
  return itemOf(row, index === row.index ? values : { ...values, level: unit ? slatsNow(unit) : row.angle ?? 0 }, index);
}

const partsOf = (row: SceneUnitRow, wasSilent: boolean): Part[] =>
  [hasLoad(row) ? LOAD : row.index, ...(hasSlats(row) && row.index !== SLATS ? [SLATS] : [])].map(index => ({ controlId: row.controlId, index, row, wasSilent }));

/**
 * Every member stores its present state. Resolves with the items of those that have, and the rows of those
 * that have not confirmed it after all retries. `silent`: those rows of an earlier attempt.
 */
export async function storeShownScene(sceneId: number, rows: readonly SceneRow[], goesOn: () => boolean, silent: readonly SceneRow[] = []): Promise<{ items: SceneItem[]; failed: SceneUnitRow[] }> {
  // Over Bluetooth, devices are addressed by their virtual address.
  if (isOnBluetooth()) AppGlobals.IS_CONTROL_BTADDR = false;
  try {
    const items = rows.flatMap(row => (isAirRow(row) ? airItemOf(row) : row.isGroup ? storeGroup(sceneId, row) : []));
    for (const [btAddr, units] of airSettings(rows)) addAirScene(btAddr, sceneId, units);
    const parts = rows.flatMap(row => (isAirRow(row) || row.isGroup ? [] : partsOf(row, silent.includes(row))));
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
