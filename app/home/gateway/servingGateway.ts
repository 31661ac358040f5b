import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { devicesByAddress } from '../data/ServerUtil/meshes';

/** Of these gateways the one that serves the home; empty without any. Where several could, the one that is known already goes on. */
export function servingGateway(gateways: readonly DeviceUnitRecord[]): string {
  const { HOMEKIT_BTADDR } = AppGlobals;
  return gateways.some(({ controlId }) => controlId === HOMEKIT_BTADDR) ? HOMEKIT_BTADDR : gateways[0]?.controlId ?? '';
}

/** The home gateway that answers on the LAN and through the cloud is another one: nothing that is asked or told there is meant for this one. */
export function isOfOtherArea(btAddr: string): boolean {
  const serving = AppGlobals.HOMEKIT_BTADDR;
  const { pid = 0, cid = 0 } = devicesByAddress()[serving] ?? {};
  return serving !== btAddr && DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid);
}
