import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome, writeHome } from '../../core/homeDocuments';
import type { UnitView } from '../../core/types/mesh';
import { lightnessTimeGroupSet, lightnessTimeSet } from '../../mesh/control/lamps';
import { rhythmGroupSet, setRhythm } from '../../mesh/day/rhythm';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { FreshUIUtil } from '../data/FreshUIUtil';
import { saveLight } from '../data/lightRecord';
import { keepRecords, recordTakenOver } from '../data/rhythmRecords';
import { Steps } from '../data/Steps';
import { isGroup } from '../scenes/sceneCleaning';
import { renewPart } from '../scenes/sceneStoring';
import { runWithPauses } from '../sensors/lampSteps';
import { sendRecordedSettings } from '../sensors/sensorSettings';
import { firstActions, onlyTriggersLamps, restoreTriggers, sendRecordedTrigger, setsTimes } from '../sensors/triggers';

/** Gives units that have joined a group its scenes and light settings, and removes its scenes from units that have left it. */

interface Changed {
  groupId: number;
  /** Only lamps take over transition time, rhythm and sensors. */
  isOfLamps: boolean;
  joined: readonly UnitView[];
  left?: readonly UnitView[];
}

async function shareScenes({ groupId, joined, left = [] }: Changed, steps: Steps): Promise<void> {
  const document = await steps.needed(SceneService.getSceneList());
  writeHome('homeScene', document);
  for (const scene of document.scenes.filter(({ items }) => items?.some(isGroup(groupId)))) {
    for (const unit of left) renewPart(unit, scene, unit.group.filter(id => id !== groupId));
    for (const unit of joined) renewPart(unit, scene, [groupId]);
  }
}

async function shareLight({ groupId, joined }: Changed, steps: Steps): Promise<void> {
  const { transitionTime = AppGlobals.SAVE_TRANSITION_TIME, rhythmEffective: isOn } = await steps.needed(GroupService.getGroup(groupId));
  const { rhythms } = isOn ? await steps.needed(RhythmService.getRhythmList({ homeUid: AppGlobals.UUID, destType: 'group', groupId })) : { rhythms: [] };
  // The others in the group may have been set otherwise since.
  await runWithPauses(joined.map(({ controlId, index }) => () => {
    lightnessTimeSet(controlId, index, transitionTime);
    setRhythm(rhythms, controlId, index, isOn ? 1 : 0);
  }), steps.isSameMesh);
  if (!steps.isSameMesh()) return;
  FreshUIUtil.getAllDevicesStatus();
  recordTakenOver(joined, rhythms, isOn, transitionTime);
}

/** Passes on the first action that each sensor has for the group, directly or through a scene. */
async function shareSensors({ groupId }: Changed, steps: Steps): Promise<void> {
  const { sensors } = await steps.needed(DeviceSensorService.getSensorList());
  const lamps = { isGroup: true, controlId: groupId, index: 0 };
  const scenes = readHome('homeScene')?.scenes.filter(({ items }) => items?.some(isGroup(groupId))).map(({ sceneId }) => Number(sceneId));
  const actions = firstActions(sensors.filter(({ destType, destGroup, destScene }) => (
    destType === 'scene' ? scenes?.includes(Number(destScene)) : destType === 'group' && Number(destGroup) === groupId
  )));
  for (const action of actions) {
    if (onlyTriggersLamps(action)) sendRecordedTrigger(action);
    else sendRecordedSettings(action, lamps);
  }
  const newer = actions.findLast(setsTimes);
  if (newer) void restoreTriggers([lamps], newer.offDuration, steps.isSameMesh);
}

/** Resolves when all units have been told, even if the server returns errors. */
export async function shareGroupSettings(changed: Changed): Promise<void> {
  const { isOfLamps, joined, left = [] } = changed;
  if (!joined.length && !left.length) return;
  const shared = isOfLamps && joined.length ? [shareScenes, shareLight, shareSensors] : [shareScenes];
  const steps = new Steps();
  await Promise.all(shared.map(share => steps.attempt(() => share(changed, steps))));
}

/** A group of lamps begins with the usual transition time and without a rhythm. */
export function settleNewGroup(groupId: number, lamps: readonly UnitView[]): void {
  const transitionTime = AppGlobals.SAVE_TRANSITION_TIME;
  lightnessTimeGroupSet(groupId, transitionTime);
  rhythmGroupSet(groupId, 0, ...sunTimesOfYear());
  keepRecords(lamps, ({ controlId, index }) => saveLight(controlId, index, { transitionTime, rhythmEffective: false }));
}
