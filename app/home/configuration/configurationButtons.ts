import { LumenoSwitchBtnConfig } from '../../commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { ButtonDeviceTarget, ButtonTargetItem, VendorReply } from '../../core/types/vendor';
import { controlAddress, isAddressText, reversedAddress } from '../../mesh/control/addressing';
import { answerOf } from '../../mesh/control/ask';
import { buttonVerdict, fitsPacket, isQuiet, writeButton } from '../../mesh/control/buttonWriting';
import { sendSetting } from '../../mesh/control/sendSetting';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { getDeviceCid } from '../../mesh/devices/products';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import {
  buttonRecords, buttonSet, makeGroupsTarget, makeUnitTarget, NO_ADDRESS, TARGET_GROUPS, TARGET_UNIT, valuePlace,
} from '../../mesh/frames/buttonTable';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../../mesh/frames/operations';
import { panelBacklight } from '../../mesh/frames/panels';
import { QxBleApi } from '../../mesh/QxBleApi';
import { cachedCloudUnits } from '../data/cloudUnits';
import { destinations, keepButton, recordIndex, sceneDestination } from './buttonRecord';

/** What the buttons of a panel do, in the panel and in the cloud's record of it. */

/** Asks for the panel's buttons, and for its backlight where it has one. */
export function getButtonSetting(btAddr: string): void {
  if (!isAddressText(btAddr)) return;
  const device = AppGlobals.ALL_DEVICES.find(({ btAddrStr }) => btAddrStr === btAddr);
  if (!device) return sendSetting(reversedAddress(btAddr), buttonRecords.get());
  const address = reversedAddress(btAddr);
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
 * Stores in a panel what a button does, and records it once the panel has accepted it. `isNew`: the panel has the newer
 * configuration format. `buttonName` is only saved for older panels. False after an error, which the user is shown;
 * undefined if the panel doesn't answer.
 */
export async function buttonSetting(
  btAddr: string, pid: number, targets: ButtonTargetItem[], button: number, func: number, funcPara: number, buttonName: string,
  isNew: boolean, sceneAuto: boolean, isClick: boolean, isLongClick: boolean,
): Promise<boolean | undefined> {
  log('MeshUtilbuttonSetting:', btAddr, pid, targets, button, func, funcPara, buttonName, isNew, sceneAuto, isClick, isLongClick);
  if (!isAddressText(btAddr) || !targets) return false;
  const isSameMesh = sameMeshCheck();
  const reached = getDeviceCid(btAddr);
  // A battery panel is often out of reach when the app starts.
  const cid = reached === -1 ? cachedCloudUnits()?.ofDevice.get(btAddr)?.[0].cid ?? -1 : reached;
  const verdict = isNew
    ? await writeNew(btAddr, buttonFrame(button, targets, func, funcPara, sceneAuto, isClick, isLongClick))
    : await writeOld(btAddr, targets, button, func, funcPara);
  if (!isSameMesh()) return false;
  if (verdict === undefined) refuse('toast29');
  if (!verdict) return verdict;
  if (isNew && DeviceFunctionByPidCidUtil.isKestova(pid, cid)) return true;
  const { BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_KEY_ACTION } = AppGlobals;
  const sceneFuncs: number[] = [BTN_FUNC_SCENE, BTN_FUNC_KEY_ACTION, ...(isNew ? [BTN_FUNC_SCENE_TOGGLE] : [])];
  const dests = sceneFuncs.includes(func) ? [sceneDestination(funcPara)] : destinations(targets, func, funcPara);
  if (isNew) keepButton(btAddr, recordIndex(button, pid, cid), func, dests.map(dest => ({ ...dest, notAuto: !sceneAuto })));
  else keepButton(btAddr, button, func, dests, buttonName || undefined);
  return true;
}

/** Undefined if the panel doesn't answer. */
async function writeNew(btAddr: string, frame: number[]): Promise<boolean | undefined> {
  if (!fitsPacket(frame)) return false;
  return buttonVerdict(btAddr, () => writeButton(reversedAddress(btAddr), frame));
}

/** Sends a panel what is recorded for a button, without waiting for its answer. */
export function sendButtonSetting(btAddr: string, targets: ButtonTargetItem[], button: number, func: number, funcPara: number, sceneAuto: boolean): void {
  writeButton(reversedAddress(btAddr), buttonFrame(button, targets, func, funcPara, sceneAuto, true, false));
}

/** Older panels have no acknowledgement of their own: they answer with all their buttons. */
async function writeOld(btAddr: string, targets: ButtonTargetItem[], button: number, func: number, funcPara: number): Promise<boolean | undefined> {
  const frame = oldFrame(targets, button, func, funcPara);
  if (!frame) return false;
  if (isConfiguredByBridge(btAddr)) return true;
  const isTaken = await oldVerdict(btAddr, frame);
  if (isTaken && !isQuiet(btAddr)) toastShort(MessageCatalog.t('toast28'));
  return isTaken;
}

function oldVerdict(btAddr: string, frame: number[]): Promise<boolean | undefined> {
  const isAnswer = ({ opcode, data }: VendorReply) => (opcode & 0xffff) === vendorOpcode(VENDOR_OP_LUMENO) && !!buttonRecords.answer.read(data);
  return answerOf(btAddr, 'onVendorDataReceived', () => sendOld(btAddr, frame), reply => isAnswer(reply) || undefined);
}

function emptyOldFrame(button: number): number[] {
  const func = oldFunction(AppGlobals.BTN_FUNC_OFF, 0, false)!;
  const target = { targetType: TARGET_UNIT, target: makeUnitTarget(NO_ADDRESS, 0), isAck: 0 };
  return buttonSet.make({ button, func, ...target, ...valuePlace(func)!(0, 0) });
}

/** Sends an older panel what is recorded for a key. True if the panel has accepted it. */
export async function setOldButton(btAddr: string, targets: ButtonTargetItem[], button: number, func: number, funcPara: number): Promise<boolean> {
  const frame = oldFrame(targets, button, func, funcPara);
  return !!frame && (await oldVerdict(btAddr, frame)) === true;
}

/** Function number for the oldest panels. Undefined for functions that they lack, whose numbers mean something else there. */
function oldFunction(func: number, funcPara: number, isCurtain: boolean): number | undefined {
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
    case AppGlobals.BTN_FUNC_TEMPERATURE:
    case AppGlobals.BTN_FUNC_CURTAIN_ANGLE:
    case AppGlobals.BTN_FUNC_RHYTHM_DEMO:
    case AppGlobals.BTN_FUNC_RHYTHM_MODE: return undefined;
    default: return func;
  }
}

function oldTarget(isScene: boolean, targets: ButtonDeviceTarget[]) {
  if (isScene) return { targetType: TARGET_GROUPS, target: [255, 0, 0, 0, 0, 0, 0], isAck: 0 };
  const [first] = targets;
  if (!first) return undefined;
  if (!first.isGroup) return { targetType: TARGET_UNIT, target: makeUnitTarget(String(first.controlId), wholeUnit(first)), isAck: 1 };
  const target = makeGroupsTarget(targets.map(({ controlId }) => Number(controlId)));
  return target && { targetType: TARGET_GROUPS, target, isAck: 0 };
}

/** True for panels that are configured through the mesh bridge, not with our frames, while they use their virtual address. */
function isConfiguredByBridge(btAddr: string): boolean {
  if (AppGlobals.IS_CONTROL_BTADDR) return false;
  const device = AppGlobals.ALL_DEVICES.find(({ btAddrStr }) => btAddrStr === btAddr);
  return !!device && (device.appId & 0xffff) === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING;
}

/** A frame for a scene, one unit, up to six groups or no target. Undefined for anything else, which the user is told. */
function oldFrame(targets: ButtonTargetItem[], button: number, func: number, funcPara: number): number[] | undefined {
  if (func === AppGlobals.BTN_FUNC_NO_USE) return emptyOldFrame(button);
  const devices = targets.filter(isDevice);
  const sceneFuncs: number[] = [AppGlobals.BTN_FUNC_SCENE, AppGlobals.BTN_FUNC_KEY_ACTION, AppGlobals.BTN_FUNC_SCENE_TOGGLE];
  const oldFunc = oldFunction(func, funcPara, devices[0]?.apperanceType === AppGlobals.CURTAIN_TYPE);
  if (oldFunc === undefined) return void refuse('switch_need_update');
  const target = oldTarget(sceneFuncs.includes(func), devices);
  const place = valuePlace(oldFunc);
  if (target && place) return buttonSet.make({ button, func: oldFunc, ...target, ...place(funcPara, 0) });
  refuse(devices.length ? 'choose_device_over_tips3' : 'toast9');
  return undefined;
}

function sendOld(btAddr: string, frame: number[]): void {
  const known = controlAddress(btAddr);
  sendSetting(known.length ? known : reversedAddress(btAddr), frame);
}
