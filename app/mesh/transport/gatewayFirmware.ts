import { perHome } from '../../core/lifetimes';
import type { DeviceRecord } from '../../core/types/cloud';
import { DeviceFunctionTable } from '../devices/DeviceFunctionTable';

/** What the home gateway's firmware supports. */
export const ControlUtil = perHome(() => ({
  /** Format: "appId major.minor", all decimal. */
  GATE_WAY_VERSION_BTADDR: '0 0.0',
}), {
  /** Keeps the old version if the gateway is not listed. */
  getGatewayVersion({ devices }: { devices: Pick<DeviceRecord, 'bdAddr' | 'version'>[] }, btAddr: string): void {
    const gateway = devices.find(({ bdAddr }) => bdAddr === btAddr);
    if (gateway) ControlUtil.GATE_WAY_VERSION_BTADDR = gateway.version;
  },

  /** Whether the gateway supports one command for many devices. */
  gateWayDeviceFunction(): boolean {
    const [appId, version] = ControlUtil.GATE_WAY_VERSION_BTADDR.split(' ');
    if (version === undefined) return false;
    const [major, minor] = version.split('.');
    return DeviceFunctionTable.getDeviceFunction(appId, major, minor).includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES);
  },
});
