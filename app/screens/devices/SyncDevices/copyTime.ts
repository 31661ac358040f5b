import { GroupService } from '../../../cloud/services/GroupService';
import { isDemo } from '../../../core/conditions';
import { inTurn } from '../../../home/data/inTurn';
import { lightsIn, saveLight } from '../../../home/data/lightRecord';
import { MeshUtil } from '../../../home/MeshUtil';
import { changeDemoHome } from '../../choice/demoHome';
import type { DeviceChoice } from '../../choice/DeviceChoice';

export function copyTime({ targets, chosen }: DeviceChoice<object>, transitionTime: number): void {
  if (isDemo()) return changeDemoHome(chosen, { transitionTime });
  for (const { isGroup, controlId, index } of targets) {
    if (isGroup) MeshUtil.lightnessTimeGroupSet(controlId, transitionTime);
    else MeshUtil.lightnessTimeSet(controlId, index, transitionTime);
  }
  const groupIds = chosen.filter(target => target.isGroup).map(({ controlId }) => controlId);
  const units = targets.filter(target => !target.isGroup).map(({ controlId, index }) => ({ bdAddr: controlId, unit: index }));
  void inTurn(groupIds, groupId => GroupService.updateGroup(groupId, { transitionTime }));
  void inTurn([...lightsIn(...groupIds), ...units], ({ bdAddr, unit }) => saveLight(bdAddr, unit, { transitionTime }));
}
