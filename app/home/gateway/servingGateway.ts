import { AppGlobals } from '../../core/AppGlobals';
import { devicesByAddress } from '../../core/homeDocuments';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';

/** Address of the gateway that serves the home; empty without any. If several could, the present one is kept. */
export function servingGateway(gateways: readonly DeviceUnitRecord[]): string {
  const { HOMEKIT_BTADDR } = AppGlobals;
  return gateways.some(({ controlId }) => controlId === HOMEKIT_BTADDR) ? HOMEKIT_BTADDR : gateways[0]?.controlId ?? '';
}

/** True if another gateway is the one that answers on the LAN and through the cloud: requests sent there don't reach this one. */
export function isOfOtherArea(btAddr: string): boolean {
  const serving = AppGlobals.HOMEKIT_BTADDR;
  const { pid = 0, cid = 0 } = devicesByAddress()[serving] ?? {};
  return serving !== btAddr && DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid);
}
