import { LumenoSwitchBtnConfig } from '../../commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../core/AppGlobals';
import { refuse } from '../../core/guards';
import { log } from '../../core/log';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';
import { controlAddress, isAddressText, reversedAddress, vendorAddress } from '../../mesh/control/addressing';
import { writeButton } from '../../mesh/control/buttonWriting';
import { sendSetting } from '../../mesh/control/sendSetting';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { elevenKeyButtons } from '../../mesh/devices/panelLayouts';
import { getDeviceCid } from '../../mesh/devices/products';
import {
  buttonRecords, buttonSet, makeGroupsTarget, makeUnitTarget, TARGET_GROUPS, TARGET_UNIT, valuePlace,
} from '../../mesh/frames/buttonTable';
import { panelBacklight } from '../../mesh/frames/panels';
import { QxBleApi } from '../../mesh/QxBleApi';
import { destinations, keepButton, sceneDestination } from './buttonRecord';

/** What the buttons of a panel do, in the panel and in the cloud's record of it. */

/** Asks for the panel's buttons, and for its backlight where it has one. */
export function getButtonSetting(btAddr: string): void {
  if (!isAddressText(btAddr)) return;
  const device = AppGlobals.ALL_DEVICES.find(({ btAddrStr }) => btAddrStr === btAddr);
  if (!device) return sendSetting(reversedAddress(btAddr), buttonRecords.get());
  const address = vendorAddress(btAddr);
  if ((device.appId & 0xffff) === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING) QxBleApi.getLumenoSwConfig(address);
  else sendSetting(address, buttonRecords.get());
  const hasBacklight = DeviceFunctionByPidCidUtil.isBackgroundBrightness(device.productId & 0xffff, device.companyId & 0xffff);
  if (hasBacklight) sendSetting(address, panelBacklight.get());
}

const isDevice = (target: ButtonTargetItem): target is ButtonDeviceTarget => target.apperanceType !== AppGlobals.SCENE_TYPE;

function buttonFrame(
  button: number, targets: ButtonTargetItem[], func: number, para: number, sceneAuto: boolean, isClick: boolean, isLongClick: boolean,
): number[] {
  const { BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_KEY_ACTION, BTN_FUNC_NO_USE, BTN_FUNC_CUSTOM } = AppGlobals;
  const withoutTargets: number[] = [BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_KEY_ACTION, BTN_FUNC_NO_USE];
  if (withoutTargets.includes(func)) return LumenoSwitchBtnConfig.oneCmdScene(button, para, sceneAuto, func, isClick, isLongClick);
  if (func === BTN_FUNC_CUSTOM) return LumenoSwitchBtnConfig.multiCmdDevicesGroup(button, targets);
  return LumenoSwitchBtnConfig.oneCmdDevicesGroups(button, targets.filter(isDevice), func, para, true);
}

/**
 * `isNew`: the panel takes the newer configuration. `buttonName` is only kept for older panels.
 * False when no packet holds the configuration: then the person has read what to change.
 */
export function buttonSetting(
  btAddr: string, pid: number, targets: ButtonTargetItem[], button: number, func: number, funcPara: number, buttonName: string,
  isNew: boolean, sceneAuto: boolean, isClick: boolean, isLongClick: boolean,
): boolean {
  log('MeshUtilbuttonSetting:', btAddr, pid, targets, button, func, funcPara, buttonName, isNew, sceneAuto, isClick, isLongClick);
  if (!isAddressText(btAddr) || !targets) return false;
  const { BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_KEY_ACTION } = AppGlobals;
  const sceneFuncs: number[] = [BTN_FUNC_SCENE, BTN_FUNC_KEY_ACTION, ...(isNew ? [BTN_FUNC_SCENE_TOGGLE] : [])];
  const dests = sceneFuncs.includes(func) ? [sceneDestination(funcPara)] : destinations(targets, func, funcPara);
  if (!isNew) {
    if (!buttonSettingOld(btAddr, targets, button, func, funcPara)) return false;
    keepButton(btAddr, button, func, dests, buttonName);
    return true;
  }
  const cid = getDeviceCid(btAddr);
  const isAsleep = cid === -1 || DeviceFunctionByPidCidUtil.isPowerSwitch(pid, cid);
  const address = isAsleep ? reversedAddress(btAddr) : vendorAddress(btAddr);
  if (!writeButton(address, buttonFrame(button, targets, func, funcPara, sceneAuto, isClick, isLongClick))) return false;
  if (DeviceFunctionByPidCidUtil.isKestova(pid, cid)) return true;
  // The cloud counts the keys without the gaps between their numbers.
  const place = DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid) ? elevenKeyButtons.indexOf(button + 1) : -1;
  keepButton(btAddr, place < 0 ? button : place, func, dests.map(dest => ({ ...dest, notAuto: !sceneAuto })));
  return true;
}

/** Function numbers of the oldest panels, where they differ from the app's. */
function oldFunction(func: number, funcPara: number, isCurtain: boolean): number {
  const isPlain = funcPara === 3;
  switch (func) {
    case AppGlobals.BTN_FUNC_SCENE:
    case AppGlobals.BTN_FUNC_KEY_ACTION:
    case AppGlobals.BTN_FUNC_SCENE_TOGGLE: return funcPara > 9999 ? 19 : 20;
    case AppGlobals.BTN_FUNC_CURTAIN_STOP: return 12;
    case AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE: return 13;
    case AppGlobals.BTN_FUNC_HUE_TOGGLE: return 24;
  }
  if (isCurtain && func >= 1 && func <= 5) return 13 + func;
  switch (func) {
    case AppGlobals.BTN_FUNC_ON: return isPlain ? 7 : 21;
    case AppGlobals.BTN_FUNC_OFF: return 8;
    case AppGlobals.BTN_FUNC_ONOFF_TOGGLE: return isPlain ? 9 : 22;
    default: return func;
  }
}

function oldTarget(isScene: boolean, targets: ButtonDeviceTarget[]) {
  if (isScene) return { targetType: TARGET_GROUPS, target: [255, 0, 0, 0, 0, 0, 0], isAck: 0 };
  const [first] = targets;
  if (!first) return undefined;
  if (!first.isGroup) return { targetType: TARGET_UNIT, target: makeUnitTarget(String(first.controlId), first.index), isAck: 1 };
  const target = makeGroupsTarget(targets.map(({ controlId }) => Number(controlId)));
  return target && { targetType: TARGET_GROUPS, target, isAck: 0 };
}

/** These panels take the bridge's own configuration and no frame of ours while they go by their virtual address. */
function isConfiguredByBridge(btAddr: string): boolean {
  if (AppGlobals.IS_CONTROL_BTADDR) return false;
  const device = AppGlobals.ALL_DEVICES.find(({ btAddrStr }) => btAddrStr === btAddr);
  return !!device && (device.appId & 0xffff) === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING;
}

/** One button of the oldest panels: a scene, one unit or up to six groups. False when there is no frame for it: then the person reads why. */
export function buttonSettingOld(btAddr: string, targets: ButtonTargetItem[], button: number, func: number, funcPara: number): boolean {
  log('MeshUtilbuttonSettingOld:', btAddr, targets, button, func, funcPara);
  if (!isAddressText(btAddr) || !targets) return false;
  if (isConfiguredByBridge(btAddr)) return true;
  const devices = targets.filter(isDevice);
  const sceneFuncs: number[] = [AppGlobals.BTN_FUNC_SCENE, AppGlobals.BTN_FUNC_KEY_ACTION, AppGlobals.BTN_FUNC_SCENE_TOGGLE];
  const oldFunc = oldFunction(func, funcPara, devices[0]?.apperanceType === AppGlobals.CURTAIN_TYPE);
  const target = oldTarget(sceneFuncs.includes(func), devices);
  const place = valuePlace(oldFunc);
  if (!target || !place) return refuse(devices.length ? 'choose_device_over_tips3' : 'toast9');
  const known = controlAddress(btAddr);
  sendSetting(known.length ? known : reversedAddress(btAddr), buttonSet.make({ button, func: oldFunc, ...target, ...place(funcPara, 0) }));
  return true;
}
