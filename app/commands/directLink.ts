import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { PROFILE_CHARACTERISTIC, PROFILE_SERVICE, profilePacket, profileProbe } from '../mesh/frames/profilePackets';
import { QxBleApi } from '../mesh/QxBleApi';

/** To the device that the phone is linked to directly. */

const write = (packet: readonly number[]) => void QxBleApi.sendPacket(packet, 0, true, PROFILE_SERVICE, PROFILE_CHARACTERISTIC);

/** `frame` is one that the bridge has made; the product is the device's. */
export function sendDataByBle(frame: readonly number[], pid: number, cid: number): void {
  const packet = profilePacket(frame, DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid));
  if (packet) write(packet);
}

/** Whether a switch with a load is new enough to be spoken to like this. */
export function isSupportV3(): void {
  write(profileProbe());
}
