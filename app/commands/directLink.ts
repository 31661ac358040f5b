import { AppGlobals } from '../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { PROFILE_CHARACTERISTIC, PROFILE_SERVICE, profilePacket, profileProbe } from '../mesh/frames/profilePackets';
import { QxBleApi } from '../mesh/QxBleApi';

/** Messages to the device that the phone is linked to directly. */

/** False if the link accepts no more data at the moment. */
const write = (packet: readonly number[]): boolean => !QxBleApi.sendPacket(packet, 0, true, PROFILE_SERVICE, PROFILE_CHARACTERISTIC);

/** Sends a frame of the mesh bridge to a device of this product. Returns false if the frame must be sent again. */
export function sendDataByBle(frame: readonly number[], pid: number, cid: number): boolean {
  const packet = profilePacket(frame, DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid));
  return !packet || write(packet);
}

/** Asks a switch with a load whether its firmware supports this protocol. */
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
