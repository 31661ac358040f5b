import { AppGlobals } from '../../core/AppGlobals';
import { withProgress } from '../../core/feedback';
import { sameMeshCheck } from '../../core/conditions';
import type { MessageKey } from '../../core/MessageCatalog';
import { setIpAuto } from '../../mesh/control/gateways';
import { GatewayType } from '../../mesh/devices/gatewayTypes';
import { removeDevice } from '../configuration/deviceRemoval';
import { clearGatewayScenes } from '../scenes/AdvanceSceneUtil';
import { unbindGateWay } from './gatewayBinding';
import { isOfOtherArea } from './servingGateway';
import { GateWayUtil } from './GateWayUtil';

const BY_CABLE = 0;

/** Frees the gateway from the home before it leaves the mesh. If it stays, it is bound again. */
export function removeGateway(btAddr: string, isOnline: boolean, message?: MessageKey): void {
  const home = AppGlobals.UUID;
  GateWayUtil.setWifiHomeUid(btAddr, '');
  removeDevice(btAddr, isOnline, { left: () => void unbindGateWay(btAddr), stayed: () => GateWayUtil.setWifiHomeUid(btAddr, home), message });
}

/** Resets a gateway to factory settings. False, without a reset, if the home's scenes and timers can't be deleted from the home gateway. */
export async function resetGateway(btAddr: string, type?: number): Promise<boolean> {
  const isSameMesh = sameMeshCheck();
  const isCleared = type !== GatewayType.GATE_WAY_TYPE_HOMEKIT || isOfOtherArea(btAddr) || (await withProgress(clearGatewayScenes()));
  if (!isCleared || !isSameMesh()) return false;
  setIpAuto(btAddr, BY_CABLE);
  removeGateway(btAddr, true, 'toast28');
  return true;
}
