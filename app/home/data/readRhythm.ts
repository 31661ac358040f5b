import { RhythmService } from '../../cloud/services/RhythmService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { readHome } from '../../core/homeDocuments';
import type { RhythmPoint } from '../../core/types/cloud';
import { answerOrCopy } from '../../core/withTimeout';
import { answerOf } from '../../mesh/control/ask';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { recordedNodes, reportedNodes, type Rhythm } from '../../mesh/day/nodes';
import { astroRegGet, dynamicGet } from '../../mesh/day/rhythm';
import { type RhythmTarget, speaksFor } from '../../mesh/day/RhythmSender';
import { ANSWER_VALUE } from '../../mesh/frames/setting';
import { readGroup } from './readGroup';
import { type Owner, unsavedRhythm } from './rhythmRecords';

/** Undefined if neither the server nor the phone has a list. */
function recordsOf(owner: Owner): Promise<RhythmPoint[] | undefined> {
  const isOwn = (point: RhythmPoint) => Object.entries(owner).every(([name, value]) => String(point[name as keyof RhythmPoint]) === String(value));
  const asked = RhythmService.getRhythmList({ homeUid: AppGlobals.UUID, ...owner }).then(({ error, rhythms = [] }) => (error ? undefined : rhythms));
  return answerOrCopy(asked, () => readHome('homeRhythm')?.rhythms.filter(isOwn));
}

async function groupRhythm(groupId: number): Promise<Rhythm | undefined> {
  const unsaved = unsavedRhythm(groupId);
  if (unsaved) return unsaved;
  const [group, records] = await Promise.all([readGroup(groupId), recordsOf({ destType: 'group', groupId })]);
  return records && group?.rhythmEffective !== undefined ? { isOn: group.rhythmEffective, nodes: recordedNodes(records) } : undefined;
}

/** The lamp itself knows best; the server is only asked for what it cannot tell. */
async function lampRhythm(bdAddr: string, unit: number): Promise<Rhythm | undefined> {
  const isOwn = (status: number, unitIndex?: number) => (status & 0xff) === ANSWER_VALUE && speaksFor(unit, unitIndex);
  const [isOn, points] = await Promise.all([
    answerOf(bdAddr, 'onDynamicStatus', () => dynamicGet(bdAddr, unit), ({ status, unitIndex, enable }) => (isOwn(status, unitIndex) ? enable === 1 : undefined)),
    answerOf(bdAddr, 'onAstroRegStatus', () => astroRegGet(bdAddr, unit), ({ status, unitIndex, astroList }) => (isOwn(status, unitIndex) ? astroList : undefined)),
  ]);
  if (isOn === undefined || !points) return undefined;
  const isWhole = points.length >= AppGlobals.SAVE_RHYTHM_DATA.length && points.every(({ offsetMinute }) => offsetMinute > 0);
  return { isOn, nodes: reportedNodes(points, isWhole ? undefined : await recordsOf({ destType: 'unit', bdAddr, unit: unit === AppGlobals.UNIT_MASK_ALL ? 0 : unit })) };
}

function demoRhythm(target: RhythmTarget): Rhythm | undefined {
  const home = openLocalMesh()?.mesh;
  const record = target.isGroup
    ? home?.groups.find(({ groupId }) => groupId === target.controlId)
    : home?.devices.find(({ btAddr, index }) => btAddr === target.controlId && index === target.index);
  return { isOn: record?.isRhythmOpen ?? false, nodes: recordedNodes(record?.rhythmData) };
}

/** Undefined if it can't be read. */
export async function readRhythm(target: RhythmTarget): Promise<Rhythm | undefined> {
  if (isDemo()) return demoRhythm(target);
  return target.isGroup ? groupRhythm(target.controlId) : lampRhythm(target.controlId, target.index);
}
