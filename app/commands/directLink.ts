import { AppGlobals } from '../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { PROFILE_CHARACTERISTIC, PROFILE_SERVICE, profilePacket, profileProbe } from '../mesh/frames/profilePackets';
import { QxBleApi } from '../mesh/QxBleApi';

/** To the device that the phone is linked to directly. */

/** False while the link takes no more. */
const write = (packet: readonly number[]): boolean => !QxBleApi.sendPacket(packet, 0, true, PROFILE_SERVICE, PROFILE_CHARACTERISTIC);

/** `frame` is one that the bridge has made; the product is the device's. Answers false when it has to be sent again. */
export function sendDataByBle(frame: readonly number[], pid: number, cid: number): boolean {
  const packet = profilePacket(frame, DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid));
  return !packet || write(packet);
}

/** Whether a switch with a load is new enough to be spoken to like this. */
export function isSupportV3(): void {
  write(profileProbe());
}

/** `readable` are the device's characteristics. It answers with `onCharRead`. */
export function readFirmwareInfo(readable: readonly string[]): void {
  const { UUID_ZORVIK_SERVICE, UUID_ZORVIK_UPGRADE_FW_INFO, UUID_QUELLIN_SERVICE, UUID_QUELLIN_UPGRADE_FW_INFO } = AppGlobals;
  const isOlder = readable.some(uuid => uuid.toUpperCase() === UUID_ZORVIK_UPGRADE_FW_INFO.toUpperCase());
  if (isOlder) QxBleApi.readChar(UUID_ZORVIK_SERVICE, UUID_ZORVIK_UPGRADE_FW_INFO);
  else QxBleApi.readChar(UUID_QUELLIN_SERVICE, UUID_QUELLIN_UPGRADE_FW_INFO);
}
