import { log } from '../../../core/log';
import { reversedAddress } from '../../../mesh/control/addressing';
import { sendSetting } from '../../../mesh/control/sendSetting';
import { setClock } from '../../../mesh/day/rhythm';
import { operatingStatus } from '../../../mesh/frames/lowPower';
import { QxBleApi } from '../../../mesh/QxBleApi';

/** A sleeping device has no virtual address that the mesh knows, so all of these go to the Bluetooth address. */

const SLEEP_AFTER_S = 3;

export function setLowPowerSleep(btAddr: string): void {
  log('LowPowerUtilsetLowPowerSleep:', btAddr);
  QxBleApi.lowPowerGoSleep(reversedAddress(btAddr), SLEEP_AFTER_S);
}

export const syncLowPowerTime = (btAddr: string): void => setClock(reversedAddress(btAddr));

/** Also keeps the device awake. */
export function pingLowPower(btAddr: string): void {
  QxBleApi.pingLowPower(reversedAddress(btAddr));
}

/** Answered by `low_power_operating_status`. */
export function getLowPowerOperatingStatus(btAddr: string): void {
  sendSetting(reversedAddress(btAddr), operatingStatus.get());
}
