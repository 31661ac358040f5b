import { GroupService } from '../../../cloud/services/GroupService';
import { inTurn } from '../../../cloud/sync/inTurn';
import { lightsIn, saveLight } from '../../../cloud/sync/lightRecord';
import { AppGlobals } from '../../../core/AppGlobals';
import { MeshUtil } from '../../../mesh/MeshUtil';
import type { DeviceChoice } from '../../choice/DeviceChoice';
import { changeDemoHome } from '../../choice/demoHome';

export function copyTime({ targets, chosen }: DeviceChoice<object>, transitionTime: number): void {
  if (AppGlobals.MESH_DEMO === 1) return changeDemoHome(chosen, { transitionTime });
  for (const { isGroup, controlId, index } of targets) {
    if (isGroup) MeshUtil.lightnessTimeGroupSet(controlId, transitionTime);
    else MeshUtil.lightnessTimeSet(controlId, index, transitionTime);
  }
  const groupIds = chosen.filter(target => target.isGroup).map(({ controlId }) => controlId);
  const units = targets.filter(target => !target.isGroup).map(({ controlId, index }) => ({ bdAddr: controlId, unit: index }));
  void inTurn(groupIds, groupId => GroupService.updateGroup(groupId, { transitionTime }));
  void inTurn([...lightsIn(...groupIds), ...units], ({ bdAddr, unit }) => saveLight(bdAddr, unit, { transitionTime }));
}
