import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { OneCmdMultiDevicesUtil } from '../../mesh/control/OneCmdMultiDevicesUtil';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import {
  btnConfigControlDataDecode, type ButtonCommands, customButton, groupAndCommandValue, sceneStepValue, unitAndCommandValue,
} from '../../mesh/frames/buttonConfiguration';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import {
  clashingScenes, groupStates, HELD, keyAction, modeByte, nothing, oneCommand, PRESSED, RELEASED, sceneCommand, sceneTargetBlocks, targetBlocks,
  unitCommand,
} from './blocks';
import { getSceneDevicesInScene } from './clashingScenes';
import { holdCommand, holdMs, releaseCommand } from './commands';

/** The frame that stores, in a panel, what one button does. */

/** Scene ids from here on belong to the home gateway, which listens for key actions. */
const FIRST_GATEWAY_SCENE = 10000;
const SCENE_HOLD_MS = 2000;
const KEY_HOLD_MS = 1000;

/** One command for all targets. `para` is the level, step, loop or track that the function needs. */
function oneCmdDevicesGroups(buttonIndex: number | string, targets: ButtonDeviceTarget[], func: number, para: number, withAuto: boolean): number[] {
  const job = { func, para, targets, withAuto };
  // The angle of a curtain is always its second unit.
  const unitOf = func === AppGlobals.BTN_FUNC_CURTAIN_ANGLE ? () => 1 : undefined;
  const commands = { ...nothing, holdMs: holdMs(job), hold: holdCommand(job), up: releaseCommand(job) };
  const blocks = [...targetBlocks(targets, unitOf), ...groupStates(OneCmdMultiDevicesUtil.getGroupsSwitchButton(func, targets))];
  return oneCommand(Number(buttonIndex), commands, blocks);
}

function sceneOp(func: number, sceneAuto: boolean): number {
  if (func === AppGlobals.BTN_FUNC_SCENE_TOGGLE) return Profile.QX_PROFILE_CORE_OP_SCENE_TOGGLE_AUTO_UNACK;
  return sceneAuto ? Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK : Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK;
}

/** Commands of a button without targets: key actions, and scenes above 255. */
function keyCommands(button: number, sceneId: number, sceneAuto: boolean, func: number): ButtonCommands {
  if (func === AppGlobals.BTN_FUNC_NO_USE) {
    return { down: keyAction(button, PRESSED), holdMs: 0, hold: keyAction(button, HELD), flag: 1, up: keyAction(button, RELEASED) };
  }
  const common = { ...nothing, holdMs: KEY_HOLD_MS };
  if (sceneId >= FIRST_GATEWAY_SCENE) return { ...common, up: keyAction(button, RELEASED) };
  const byHand = sceneCommand(Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK, sceneId);
  if (!sceneAuto) return { ...common, up: byHand };
  return { ...common, hold: byHand, up: sceneCommand(Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK, sceneId) };
}

/** A scene on a short press, a long one or both; also key actions, and a button without a function. */
function oneCmdScene(
  buttonIndex: number | string, sceneId: number, sceneAuto: boolean, func: number, isClick?: boolean, isLongClick?: boolean,
): number[] {
  const button = Number(buttonIndex);
  const isScene = func === AppGlobals.BTN_FUNC_SCENE || func === AppGlobals.BTN_FUNC_SCENE_TOGGLE;
  const clashing = isScene ? clashingScenes(sceneId) : [];
  if (func === AppGlobals.BTN_FUNC_NO_USE || sceneId > 255) return unitCommand(button, keyCommands(button, sceneId, sceneAuto, func), clashing);
  const scene = sceneCommand(sceneOp(func, sceneAuto), sceneId);
  const commands = { down: [], holdMs: SCENE_HOLD_MS, hold: isLongClick ? scene : [], flag: isClick ? 1 : 0, up: isClick ? scene : [] };
  return oneCommand(button, commands, [...sceneTargetBlocks(sceneId), ...clashing]);
}

/** The state that a custom button gives to one target, as its mesh command. */
function stateCommand(target: ButtonDeviceTarget) {
  const { isHsl, isCtl, isLevel, isGroup, onOff, level = 0, temperature = 0, hue = 0, saturation = 0, deltaUv = 0 } = target;
  const ack = isGroup ? 'UNACK' : 'ACKALL';
  const raw = BleUtil.percent2Level(level);
  if (isHsl && temperature === -1 && deltaUv === 0) {
    return { op: Profile[`QX_PROFILE_CORE_OP_HSL_SET_${ack}`], para1: raw, para2: hue, para3: isGroup ? 0xffff : saturation };
  }
  if (isHsl || isCtl) return { op: Profile[`QX_PROFILE_CORE_OP_CTL_SET_${ack}`], para1: raw, para2: temperature, para3: isHsl ? deltaUv : 0 };
  if (isLevel) return { op: Profile[`QX_PROFILE_CORE_OP_LEVEL_SET_${ack}`], para1: raw, para2: 0, para3: 0 };
  return { op: Profile[`QX_PROFILE_CORE_OP_ONOFF_SET_${ack}`], para1: onOff ? 1 : 0, para2: 0, para3: 0 };
}

/** A command of its own for each target: units first, then groups, then scenes. */
function multiCmdDevicesGroup(buttonIndex: number | string, targets: ButtonTargetItem[]): number[] {
  const devices = targets.filter((target): target is ButtonDeviceTarget => target.apperanceType !== AppGlobals.SCENE_TYPE);
  const units = devices.filter(target => !target.isGroup).map(target => ({
    type: Profile.CONTROL_MODE_TLV_TYPE_DEVICE_AND_DATA,
    value: unitAndCommandValue.make({ btAddr: String(target.controlId), unit: wholeUnit(target), ...stateCommand(target) }),
  }));
  const groups = devices.filter(target => target.isGroup).map(target => ({
    type: Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA,
    value: groupAndCommandValue.make({ groupId: Number(target.controlId), ...stateCommand(target) }),
  }));
  const scenes = targets.flatMap(target => ('sceneId' in target ? [{
    type: Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA,
    value: sceneStepValue.make({
      groupId: 0,
      op: Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK,
      sceneId: target.sceneId,
      unused: [],
      delayTenths: Math.trunc((target.delayTime ?? 0) / 100),
    }),
  }] : []));
  return customButton.make({
    button: Number(buttonIndex),
    mode: modeByte(Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES),
    targets: [...units, ...groups, ...scenes, ...groupStates(OneCmdMultiDevicesUtil.getGroupsSwitchButton(AppGlobals.BTN_FUNC_CUSTOM, targets))],
  });
}

export const LumenoSwitchBtnConfig = {
  oneCmdDevicesGroups,
  oneCmdScene,
  multiCmdDevicesGroup,
  btnConfigControlDataDecode,
  getSceneDevicesInScene,
};
