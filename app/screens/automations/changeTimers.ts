import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { stillHere } from '../../core/conditions';
import { refuse } from '../../core/guards';
import type { GatewayScenes } from '../../core/types/gateway';
import { HttpUtil } from '../../home/HttpUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { gatewayScenes } from '../../home/scenes/AdvanceSceneUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';

/** Says what keeps the timers from being changed. */
export async function canChangeTimers(): Promise<boolean> {
  if (!(await HttpUtil.hasNetwork())) return false;
  return RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION !== '' || refuse('remote_control_tips3');
}

/** True once the gateway has taken it; otherwise the person reads why not. */
export async function changeTimers(edit: (document: GatewayScenes) => GatewayScenes | undefined): Promise<boolean> {
  if (!MeshUtil.authorityAdminOrUser() || !(await canChangeTimers())) return false;
  const isHere = stillHere();
  return !!(await gatewayScenes.change(edit)) || (isHere() && refuse('toast29'));
}
