import { AppGlobals } from '../../../core/AppGlobals';
import { log } from '../../../core/log';
import { reversedAddress } from '../../../mesh/control/addressing';
import { sendSetting } from '../../../mesh/control/sendSetting';
import { operatingStatus } from '../../../mesh/frames/lowPower';
import { QxBleApi } from '../../../mesh/QxBleApi';

/** A sleeping device has no virtual address that the mesh knows, so all of these go to the Bluetooth address. */

const SLEEP_AFTER_S = 3;

export function setLowPowerSleep(btAddr: string): void {
  log('LowPowerUtilsetLowPowerSleep:', btAddr);
  QxBleApi.lowPowerGoSleep(reversedAddress(btAddr), SLEEP_AFTER_S);
}

/** The phone's local time. */
export function syncLowPowerTime(btAddr: string): void {
  const now = new Date();
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()] as const;
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()] as const;
  const zoneHours = -now.getTimezoneOffset() / 60;
  log('LowPowerUtilsyncLowPowerTime:', btAddr, ...date, ...time, zoneHours);
  const address = reversedAddress(btAddr);
  QxBleApi.timeSet(address, AppGlobals.UNIT_MASK_ALL, ...date, ...time, now.getDay(), zoneHours, AppGlobals.ACK_TYPE_NONE);
}

/** Also keeps the device awake. */
export function pingLowPower(btAddr: string): void {
  QxBleApi.pingLowPower(reversedAddress(btAddr));
}

/** Answered by `low_power_operating_status`. */
export function getLowPowerOperatingStatus(btAddr: string): void {
  sendSetting(reversedAddress(btAddr), operatingStatus.get());
}
