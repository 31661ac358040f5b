import { AppGlobals } from '../../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';

/** The part that has firmware beside that of the Bluetooth module: a whole home gateway, or a bridge's network module. */
export function ownFirmware(pid = 0, cid = 0): 'gateway' | 'bridge' | undefined {
  const { GATE_WAY_LAN_CID, GATE_WAY_DOMIRA_PID } = AppGlobals;
  if (GATE_WAY_LAN_CID.includes(cid) && GATE_WAY_DOMIRA_PID.includes(pid)) return 'gateway';
  return DeviceFunctionByPidCidUtil.hasNetworkModule(pid, cid) ? 'bridge' : undefined;
}
