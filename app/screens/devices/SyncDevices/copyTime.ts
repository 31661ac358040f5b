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
  void inTurn(chosen, ({ isGroup, controlId, index }) => (
    isGroup ? saveGroup(controlId, transitionTime) : saveLight(controlId, index, { transitionTime })
  ));
}

async function saveGroup(groupId: number, transitionTime: number): Promise<void> {
  const lights = lightsIn(groupId);
  await GroupService.updateGroup(groupId, { transitionTime });
  for (const { bdAddr, unit } of lights) void saveLight(bdAddr, unit, { transitionTime });
}
