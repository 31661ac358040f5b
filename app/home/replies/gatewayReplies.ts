import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { traitsOf } from '../../core/deviceKinds';
import { log } from '../../core/log';
import type { VendorReply } from '../../core/types/vendor';
import { senderAddress } from '../../mesh/control/sender';
import { gatewayHome } from '../../mesh/frames/gateways';
import { ANSWER_ACCEPTED, ANSWER_VALUE } from '../../mesh/frames/setting';
import { FennickSwitchUtil } from '../gateway/FennickSwitchUtil';
import { getGatewayKey, setGatewayConfig } from '../gateway/gatewayConfiguration';
import { GateWayUtil } from '../gateway/GateWayUtil';

/** Answers requests of gateways: for their key, for the server and for the home that they belong to. */

function isGateway(btAddr: string): boolean {
  return AppGlobals.ALL_DEVICES_UNITS.some(unit => unit.controlId === btAddr && traitsOf(unit.apperanceType).isGateway);
}

export function answerGatewayKey(btAddr: string, status: number, isMissing?: number): void {
  if (!btAddr) return;
  if (status === ANSWER_VALUE && isMissing === 1) void getGatewayKey(btAddr);
  if (status === ANSWER_ACCEPTED || (status === ANSWER_VALUE && isMissing === 0)) {
    void DeviceUnitService.updateDeviceUnit(btAddr, 0, { attr: { gateWay: { publicKey: true } } });
  }
}

/** The answer holds the session token, so only a gateway of this mesh gets it, or the partner's switch that works like one. */
export function answerGatewayServer(btAddr: string, status: number, isMissing?: number): void {
  if (status === ANSWER_ACCEPTED) ConfigStore.putValue('isGateWayServerConfig', 'false');
  if (status !== ANSWER_VALUE || isMissing !== 1) return;
  if (isGateway(btAddr)) setGatewayConfig(btAddr);
  else FennickSwitchUtil.setFennickSwitch(btAddr);
}

/** A gateway that serves another home, or none, is bound to the current one. */
export function gatewayHomeReply(reply: VendorReply): void {
  const homeUid = gatewayHome.read(reply.data)?.value?.homeUid;
  const btAddr = senderAddress(reply);
  const skipped = GateWayUtil.GET_HOME_UID_BTADDR.indexOf(btAddr);
  if (skipped >= 0) {
    GateWayUtil.GET_HOME_UID_BTADDR.splice(skipped, 1);
    return;
  }
  if (homeUid === undefined || reply.data.length !== 2 + homeUid.length) return log('MeshUtilonVendorDataReceived: no home uid', reply.data);
  if (btAddr && AppGlobals.UUID && homeUid !== AppGlobals.UUID) GateWayUtil.setWifiHomeUid(btAddr, AppGlobals.UUID);
}
