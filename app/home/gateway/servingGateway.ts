import { AppGlobals } from '../../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { devicesByAddress } from '../data/ServerUtil/meshes';

/** The home gateway that answers on the LAN and through the cloud is another one: nothing that is asked or told there is meant for this one. */
export function isOfOtherArea(btAddr: string): boolean {
  const serving = AppGlobals.HOMEKIT_BTADDR;
  const { pid = 0, cid = 0 } = devicesByAddress()[serving] ?? {};
  return serving !== btAddr && DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid);
}
