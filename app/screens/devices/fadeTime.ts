import { GroupService } from '../../cloud/services/GroupService';
import { isDemo } from '../../core/conditions';
import { editHome, unitKey } from '../../core/homeDocuments';
import { inTurn } from '../../home/data/inTurn';
import { lightsIn, saveLight } from '../../home/data/lightRecord';
import { MeshUtil } from '../../home/MeshUtil';
import { unitsAt } from '../../mesh/devices/units';
import { changeDemoHome } from '../choice/demoHome';
import type { GroupTarget, UnitTarget } from '../choice/targets';

/** The fade time of lamps is in milliseconds; 1 stands for 0. */

type FadeTarget = UnitTarget | GroupTarget;

export function sendFade(targets: readonly FadeTarget[], ms: number): void {
  for (const { isGroup, controlId, index } of targets) {
    if (isGroup) MeshUtil.lightnessTimeGroupSet(controlId, ms);
    else MeshUtil.lightnessTimeSet(controlId, index, ms);
  }
}

/** Saves the fade time in the home's records, for all lamps of a group or a room too. */
export function saveFade(targets: readonly FadeTarget[], transitionTime: number): void {
  if (isDemo()) return changeDemoHome(targets, { transitionTime });
  const groupIds = targets.flatMap(({ isGroup, controlId }) => (isGroup ? controlId : []));
  const units = targets.flatMap(({ isGroup, controlId, index }) => (isGroup ? [] : unitsAt(controlId, index).map(unit => ({ bdAddr: controlId, unit: unit.index }))));
  const lights = new Map([...lightsIn(...groupIds), ...units].map(light => [unitKey(light), light]));
  // A group's page reads the phone's copy if the server is slow.
  editHome('homeGroup', ({ groups }) => {
    for (const group of groups) if (groupIds.includes(Number(group.groupId))) group.transitionTime = transitionTime;
  });
  void inTurn(groupIds, groupId => GroupService.updateGroup(groupId, { transitionTime }));
  void inTurn([...lights.values()], ({ bdAddr, unit }) => saveLight(bdAddr, unit, { transitionTime }));
}
