import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { AppGlobals } from '../../core/AppGlobals';
import { sameHomeCheck } from '../../core/conditions';
import { createQueue } from '../../core/createQueue';
import type { UnitAttrLightImpl } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import type { DayNode, Rhythm } from '../../mesh/day/nodes';
import { syncRhythm } from '../../mesh/day/rhythm';
import { unitsAt } from '../../mesh/devices/units';
import { FreshUIUtil } from './FreshUIUtil';
import { inTurn } from './inTurn';
import { lightsIn, saveLight } from './lightRecord';
import { refreshLists } from './ServerUtil/lists';
import { loadHomeUnits } from './ServerUtil/unitGroups';
import { Steps } from './Steps';

/** Whose rhythm it is. */
export type Owner = { destType: 'unit'; bdAddr: string; unit: number } | { destType: 'group'; groupId: number };

/** One at a time: a point that is still being created would be missing from the next list, and be created twice. */
const enqueuePoints = createQueue();

/** Saves each point in its existing record, else in a new one. False if the records can't be loaded. */
function savePoints(owner: Owner, nodes: readonly DayNode[]): Promise<boolean> {
  const homeUid = AppGlobals.UUID;
  return enqueuePoints(async () => {
    const { error, rhythms = [] } = await RhythmService.getRhythmList({ homeUid, ...owner });
    if (error || AppGlobals.UUID !== homeUid) return false;
    await Promise.all(nodes.map(({ key, level, temp, time, flag }) => {
      const known = rhythms.find(point => point.key === key);
      return known ? RhythmService.updateRhythm(known.uid, { level, temp, time }) : RhythmService.createRhythm({ ...owner, key, level, temp, time, flag });
    }));
    return true;
  });
}

/** If `isOn` is false, the recorded points are left as they are. False if the records can't be loaded. */
export async function saveDeviceRhythm(
  bdAddr: string, unit: number, nodes: readonly DayNode[], isOn: boolean, others: UnitAttrLightImpl = {},
): Promise<boolean> {
  const isKnown = !isOn || (await savePoints({ destType: 'unit', bdAddr, unit }, nodes));
  return !!(await saveLight(bdAddr, 0, { ...others, rhythmEffective: isOn })) && isKnown;
}

/** One at a time: if a lamp leaves one group and joins another, the last change must be recorded last. */
const enqueueSaving = createQueue();

/** Saves the lamps' records on the server in the background, one after another. */
export function keepRecords<Lamp extends Pick<UnitState, 'name'>>(lamps: readonly Lamp[], save: (lamp: Lamp) => Promise<unknown>): void {
  const isSameHome = sameHomeCheck();
  void enqueueSaving(async () => {
    // The user may be in another area of the home by then.
    if (isSameHome()) await new Steps().attempt(async () => {
      await inTurn(lamps, async lamp => {
        if (!(await save(lamp))) throw new Error(`no record of ${lamp.name}`);
      });
      if (lamps.length) await loadHomeUnits();
    });
  });
}

/** Records that lamps have taken over the rhythm and transition time of their group or room. A device has one rhythm for all its units. */
export function recordTakenOver(lamps: readonly UnitState[], nodes: readonly DayNode[], isOn: boolean, transitionTime: number | undefined): void {
  keepRecords(lamps, async ({ controlId, index, isCtl }) => {
    const fade = { transitionTime };
    if (isCtl && index === 0) return saveDeviceRhythm(controlId, 0, nodes, isOn, fade);
    return (!isCtl || (await saveDeviceRhythm(controlId, 0, nodes, isOn))) && saveLight(controlId, index, fade);
  });
}

/** The rhythms of groups that the server and this phone's lists don't have yet, by home and group. Groups can't report theirs. */
const unsaved = new Map<string, Rhythm>();
const groupKey = (groupId: number): string => `${AppGlobals.UUID} ${groupId}`;

export const unsavedRhythm = (groupId: number): Rhythm | undefined => unsaved.get(groupKey(groupId));

async function saveGroupRhythm(groupId: number, nodes: readonly DayNode[], isOn: boolean): Promise<void> {
  // Sent at once, as the next home may have a group with the same number.
  await Promise.all([GroupService.updateGroup(groupId, { rhythmEffective: isOn }), isOn && savePoints({ destType: 'group', groupId }, nodes)]);
}

/** A group doesn't wait for the lamps of an earlier one: in a large home, other phones would show its old rhythm for minutes. */
const enqueueGroups = createQueue();

type Unit = { bdAddr: string; unit: number };

/** Saves the rhythm record by record, then reloads this phone's lists. The server notifies the home's other phones. */
async function record(rhythm: Rhythm, units: readonly Unit[], groupIds: readonly number[]): Promise<void> {
  const { isOn, nodes } = rhythm;
  const isSameHome = sameHomeCheck();
  for (const groupId of groupIds) unsaved.set(groupKey(groupId), rhythm);
  await Promise.all([
    enqueueGroups(async () => isSameHome() && inTurn(groupIds, groupId => saveGroupRhythm(groupId, nodes, isOn))),
    enqueueSaving(async () => isSameHome() && inTurn(units, ({ bdAddr, unit }) => saveDeviceRhythm(bdAddr, unit, nodes, isOn))),
  ]);
  if (isSameHome()) await refreshLists();
  for (const [key, latest] of unsaved) if (latest === rhythm) unsaved.delete(key);
}

/** Call this when lights have got a rhythm. Shows their new state at once, and saves the rhythm on the server. */
export function recordLights(rhythm: Rhythm, units: readonly Unit[], groupIds: readonly number[] = []): void {
  const { LONGITUDE, LATITUDE } = AppGlobals;
  // Those that are off stay so, and a socket has no rhythm.
  const isLit = ({ bdAddr, unit }: Unit) => unitsAt(bdAddr, unit).some(({ onOff, isCtl }) => onOff && isCtl);
  if (rhythm.isOn) for (const { bdAddr, unit } of units.filter(isLit)) syncRhythm(LONGITUDE, LATITUDE, bdAddr, unit, rhythm.nodes);
  FreshUIUtil.getAllDevicesStatus();
  void record(rhythm, units, groupIds);
}

/** Like `recordLights`, for groups and rooms with all lights in them. */
export function recordGroups(rhythm: Rhythm, groupIds: readonly number[]): void {
  recordLights(rhythm, lightsIn(...groupIds), groupIds);
}
