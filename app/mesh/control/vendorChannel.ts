import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { BleUtil } from '../BleUtil';
import { BTN_FUNC_GET, VENDOR_CURTAIN_CHANGE_DIR, VENDOR_CURTAIN_STOP, VENDOR_OP_LUMENO } from '../frames/operations';
import { panelBacklight, panelMotionDuration } from '../frames/panels';
import {
  ambrelGroups, backlightHours, driverProduct, gatewayKey, gatewayServer, indicatorLed, outputCurrent, sensorLink,
} from '../frames/settings';
import { QxBleApi } from '../QxBleApi';
import { areGiven, controlAddress, type DeviceAddress, knownAddress, vendorAddress, whole } from './addressing';

/** One vendor message each. Answers come back as app events: see `vendorReplies`. */

/** The maker's own settings live in unit 0. */
export function sendSetting(address: DeviceAddress, frame: number[]): void {
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, VENDOR_OP_LUMENO, frame);
}

// curtains

export function curtainStop(btAddr: string): void {
  log('MeshUtilcurtainStop:', btAddr);
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, VENDOR_CURTAIN_STOP, []);
}

export function curtainGroupStop(groupId: number | string): void {
  log('MeshUtilcurtainGroupStop:', groupId);
  if (areGiven(groupId)) QxBleApi.vendorSendGroup(whole(groupId), VENDOR_CURTAIN_STOP, [0]);
}

export function changeCurtainDir(btAddr: string): void {
  log('MeshUtilchangeCurtainDir:', btAddr);
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, VENDOR_CURTAIN_CHANGE_DIR, []);
}

// panels

/** Asks for one button's configuration. */
export function getSwitchButtonSetting(btAddr: string, pid: number, button: number): void {
  QxBleApi.vendorSend(knownAddress(btAddr), AppGlobals.UNIT0, BTN_FUNC_GET, [button]);
}

/** `percent` of the panel's backlight. */
export function setLumenoW9BgLevel(btAddr: string, percent: number): void {
  log('MeshUtilsetLumenoW9BgLevel:', btAddr, percent);
  if (!areGiven(percent)) return;
  sendSetting(controlAddress(btAddr), panelBacklight.set({ backlight: BleUtil.percent2Level(percent) }));
}

/** Panels take the duration only when they are addressed by their Bluetooth address. */
export function setLumenoW9BgLevelTime(btAddr: string, duration: number): void {
  log('MeshUtilsetLumenoW9BgLevelTime:', btAddr, duration);
  if (AppGlobals.IS_CONTROL_BTADDR) sendSetting(controlAddress(btAddr), panelMotionDuration.set({ motionDuration: duration }));
}

export function getSwitchBgLedTime(btAddr: string): void {
  sendSetting(controlAddress(btAddr), backlightHours.get());
}

export function setSwitchBgLedTime(btAddr: string, startHour: number, startMinute: number, endHour: number, endMinute: number): void {
  log('MeshUtilsetSwitchBgLedTime:', btAddr, startHour, startMinute, endHour, endMinute);
  sendSetting(controlAddress(btAddr), backlightHours.set({ startHour, startMinute, endHour, endMinute }));
}

// drivers and sensors

export function getPwm5Pid(btAddr: string): void {
  sendSetting(controlAddress(btAddr), driverProduct.get());
}

export function setPwm5Pid(btAddr: string, pid: number): void {
  log('MeshUtilsetPwm5Pid:', btAddr, pid);
  if (areGiven(pid)) sendSetting(controlAddress(btAddr), driverProduct.set({ pid }));
}

export function getCurrent(btAddr: string): void {
  sendSetting(controlAddress(btAddr), outputCurrent.get());
}

/** `current` in mA. */
export function setCurrent(btAddr: string, current: number): void {
  log('MeshUtilsetCurrent:', btAddr, current);
  sendSetting(controlAddress(btAddr), outputCurrent.set({ current }));
}

export function getLinkScene(btAddr: string): void {
  sendSetting(controlAddress(btAddr), sensorLink.get());
}

/** Mode 1 links the sensor to the scene, 0 unlinks it, 3 selects the normal mode. */
export function sensorLinkScene(btAddr: string, sceneId: number, mode: number): void {
  log('MeshUtilsensorLinkScene:', btAddr, sceneId, mode);
  sendSetting(controlAddress(btAddr), sensorLink.set({ mode, sceneId }));
}

export function getIndicatorLed(btAddr: string): void {
  sendSetting(controlAddress(btAddr), indicatorLed.get());
}

export function setIndicatorLed(btAddr: string, isOn: boolean): void {
  log('MeshUtilsetIndicatorLed:', btAddr, isOn);
  sendSetting(controlAddress(btAddr), indicatorLed.set({ onOff: isOn ? 1 : 0 }));
}

export function setAmbrelGroup(btAddr: string, groups: readonly (number | string)[]): void {
  log('MeshUtilsetAmbrelGroup:', btAddr, groups);
  if (groups?.length) sendSetting(vendorAddress(btAddr), ambrelGroups.make({ groups: groups.map(Number) }));
}

// gateways

export function getHomeKitKey(btAddr: string): void {
  sendSetting(vendorAddress(btAddr), gatewayKey.get());
}

export function setHomeKitKey(btAddr: string, frame: number[]): void {
  sendSetting(vendorAddress(btAddr), frame);
}

export function getHomeKitServerConfig(btAddr: string): void {
  sendSetting(vendorAddress(btAddr), gatewayServer.get());
}
