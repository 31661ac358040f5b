import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { BleUtil } from '../BleUtil';
import { BTN_FUNC_GET } from '../frames/operations';
import { backlightHours, panelBacklight, panelMotionDuration } from '../frames/panels';
import { QxBleApi } from '../QxBleApi';
import { areGiven, reversedAddress } from './addressing';
import { sendSetting } from './sendSetting';

export function getSwitchButtonSetting(btAddr: string, _pid: number, button: number): void {
  QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, BTN_FUNC_GET, [button]);
}

/** `percent`: brightness of the panel's backlight. */
export function setLumenoW9BgLevel(btAddr: string, percent: number): void {
  log('MeshUtilsetLumenoW9BgLevel:', btAddr, percent);
  if (!areGiven(percent)) return;
  sendSetting(btAddr, panelBacklight.set({ backlight: BleUtil.percent2Level(percent) }));
}

/** Panels accept the duration only when addressed by their Bluetooth address. */
export function setLumenoW9BgLevelTime(btAddr: string, duration: number): void {
  log('MeshUtilsetLumenoW9BgLevelTime:', btAddr, duration);
  if (AppGlobals.IS_CONTROL_BTADDR) sendSetting(btAddr, panelMotionDuration.set({ motionDuration: duration }));
}

export function getSwitchBgLedTime(btAddr: string): void {
  sendSetting(btAddr, backlightHours.get());
}

export function setSwitchBgLedTime(btAddr: string, startHour: number, startMinute: number, endHour: number, endMinute: number): void {
  log('MeshUtilsetSwitchBgLedTime:', btAddr, startHour, startMinute, endHour, endMinute);
  sendSetting(btAddr, backlightHours.set({ startHour, startMinute, endHour, endMinute }));
}
