import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { sameMeshCheck } from '../../core/conditions';
import { refuse } from '../../core/guards';
import type { GatewayScenes } from '../../core/types/gateway';
import { HttpUtil } from '../../home/HttpUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { gatewayScenes } from '../../home/scenes/AdvanceSceneUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';

/** Whether the timers can be changed. If not, the user is told why. */
export async function requireTimerGateway(): Promise<boolean> {
  if (!(await HttpUtil.hasNetwork())) return false;
  return RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION !== '' || refuse('remote_control_tips3');
}

/** Resolves with true if the gateway has accepted the change. Otherwise the user is told why. */
export async function changeTimers(edit: (document: GatewayScenes) => GatewayScenes | undefined): Promise<boolean> {
  if (!MeshUtil.authorityAdminOrUser() || !(await requireTimerGateway())) return false;
  const isSameMesh = sameMeshCheck();
  return !!(await gatewayScenes.change(edit)) || (isSameMesh() && refuse('toast29'));
}
