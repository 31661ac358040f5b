import { BleUtil } from '../../mesh/BleUtil';
import { controlAddress, reversedAddress } from '../../mesh/control/addressing';
import { sendSetting } from '../../mesh/control/sendSetting';
import { VENDOR_OP_LUMENO } from '../../mesh/frames/operations';
import {
  childLock, controllerVersion, keyColour, keyTypes, lockHours, panelMotionDuration, panelVibration, twoColours, zoneColours,
} from '../../mesh/frames/panels';
import { screenText } from '../../mesh/frames/touchPanels';
import { QxBleApi } from '../../mesh/QxBleApi';

// child lock

/** 255 locks the panel now. */
export function setLock(btAddr: string, value: number): void {
  sendSetting(btAddr, childLock.set({ value }));
}

export function getLock(btAddr: string): void {
  sendSetting(btAddr, childLock.get());
}

/** 0:00 to 24:00 locks all day; four zeros never do. */
export function setLockTime(btAddr: string, startHour: number, startMinute: number, endHour: number, endMinute: number): void {
  sendSetting(btAddr, lockHours.set({ startHour, startMinute, endHour, endMinute }));
}

export function getLockTime(btAddr: string): void {
  sendSetting(btAddr, lockHours.get());
}

// light and touch

/** [0, 1] is orange, [1, 0] white. */
export function setSwitchColor(btAddr: string, colour: number[]): void {
  sendSetting(btAddr, keyColour.set({ colour }));
}

export function getSwitchColor(btAddr: string): void {
  sendSetting(btAddr, keyColour.get());
}

export function setSwitchVibrate(btAddr: string, isOn: boolean): void {
  sendSetting(btAddr, panelVibration.set({ vibration: isOn ? 1 : 0 }));
}

export function setSwitchMotion(btAddr: string, isOn: boolean): void {
  sendSetting(btAddr, panelMotionDuration.set({ motionDuration: isOn ? 1 : 0 }));
}

/** Asks for backlight, vibration and motion duration together. */
export function getSwitchVibrateMotion(btAddr: string): void {
  sendSetting(btAddr, panelVibration.get());
}

/** If there are more colours than the frame has room for, none are sent. */
const fitting = (colours: number[], room: number) => (colours.length > room ? [] : colours);

/** Red, green and blue for each of the eight zones. */
export function setSwitchBgRGB(btAddr: string, colours: number[]): void {
  sendSetting(btAddr, zoneColours.set({ unused: 0, colours: fitting(colours, 24) }));
}

export function getSwitchBgRGB(btAddr: string): void {
  sendSetting(btAddr, zoneColours.get());
}

/** Red, green and blue of the buttons, then of the backlight. */
export function setVQSwitchRGB(btAddr: string, colours: number[]): void {
  sendSetting(btAddr, twoColours.set({ colours: fitting(colours, 6) }));
}

export function getVQSwitchBgRGB(btAddr: string): void {
  sendSetting(btAddr, twoColours.get());
}

// buttons

const TEXT_FORMAT = [1, 1, 0];
const MAX_TEXT = 20;

export function getSwitchScreenTxt(btAddr: string): void {
  sendSetting(btAddr, screenText.get());
}

/** Characters that do not fit into 20 bytes are left out. */
export function setSwitchScreenTxt(btAddr: string, button: number, text: string): void {
  sendSetting(btAddr, screenText.set.make({ button, format: TEXT_FORMAT, text: BleUtil.stringToByteWithin(text, MAX_TEXT) }));
}

/** `keys` in the order of the buttons, each `BTN_TYPE_CLOSED` or `BTN_TYPE_PULSED`. */
export function setSwitchBtnFunc(btAddr: string, unit: number, keys: readonly { key: number }[]): void {
  QxBleApi.vendorSend(controlAddress(btAddr), unit, VENDOR_OP_LUMENO, keyTypes.set({ types: keys.map(({ key }) => key) }));
}

export function getSwitchBtnFunc(btAddr: string, unit: number): void {
  QxBleApi.vendorSend(controlAddress(btAddr), unit, VENDOR_OP_LUMENO, keyTypes.get());
}

// the device itself

export function getMCUVersion(btAddr: string): void {
  sendSetting(btAddr, controllerVersion.get());
}

export function getBattery(btAddr: string): void {
  QxBleApi.getBattery(reversedAddress(btAddr));
}
