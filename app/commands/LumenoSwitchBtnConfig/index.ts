import { AppGlobals } from '../../core/AppGlobals';
import { frame, u16, u8 } from '../../core/frame';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { DeviceFunctionTable } from '../../mesh/DeviceFunctionTable';
import {
  btnConfigControlDataDecode, customButton, groupAndCommandValue, oneCommandButton, sceneStepValue, SYNC_CONTROL, targetArea,
  type TargetBlock, targetBlocksValue, unitAndCommandValue, unitButton, unitsValue,
} from '../../mesh/frames/buttonConfiguration';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import { OneCmdMultiDevicesUtil } from '../OneCmdMultiDevicesUtil';
import { getSceneDevicesInScene } from './clashingScenes';
import { holdCommand, holdMs, releaseCommand } from './commands';

/** The frame that stores, in a panel, what one button does. */

const CONTROL_MODE_TLV_TYPE_SCENES = 12;
/** Address and unit mask of every device. */
const everyDevice = Array.from({ length: 8 }, () => 255);
/** Scene ids from here on belong to the home gateway, which listens for key actions. */
const FIRST_GATEWAY_SCENE = 10000;
const SCENE_HOLD_MS = 2000;
const KEY_HOLD_MS = 1000;

const modeByte = (mode: number): number => (DeviceFunctionTable.IS_SYNC_CONTROL ? mode | SYNC_CONTROL : mode);

/** A block only where it has entries. */
const blockOf = (type: number, value: number[]): TargetBlock[] => (value.length ? [{ type, value }] : []);
const groupStates = (states: number[]) => blockOf(Profile.CONTROL_MODE_TLV_TYPE_GROUPS_ONOFF_STATUS, states);

/** One command for all targets. `para` is the level, step, loop or track that the function needs. */
function oneCmdDevicesGroups(buttonIndex: number | string, targets: ButtonDeviceTarget[], func: number, para: number, withAuto: boolean): number[] {
  const job = { func, para, targets, withAuto };
  const units = targets.filter(target => !target.isGroup).map(({ controlId, index }) => ({
    btAddr: String(controlId),
    // The angle of a curtain is always its second unit.
    unit: func === AppGlobals.BTN_FUNC_CURTAIN_ANGLE ? 1 : index,
  }));
  const groups = targets.filter(target => target.isGroup).map(target => Number(target.controlId));
  const blocks = [
    ...blockOf(Profile.CONTROL_MODE_TLV_TYPE_DEVICES, unitsValue.make(units)),
    ...blockOf(Profile.CONTROL_MODE_TLV_TYPE_GROUPS, groups),
    ...groupStates(OneCmdMultiDevicesUtil.getGroupsSwitchButton(func, targets)),
  ];
  return oneCommandButton.make({
    button: Number(buttonIndex),
    mode: modeByte(Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES),
    commands: { down: [], holdMs: holdMs(job), hold: holdCommand(job), flag: 0, up: releaseCommand(job) },
    area: targetArea.make({ blocks }),
  });
}

const sceneCommand = frame([], { op: u16, sceneId: u8 });
const keyAction = frame([], { op: u16, button: u8, action: u8 });
const PRESSED = 0;
const RELEASED = 1;
const HELD = 2;

function sceneOp(func: number, sceneAuto: boolean): number {
  if (func === AppGlobals.BTN_FUNC_SCENE_TOGGLE) return Profile.QX_PROFILE_CORE_OP_SCENE_TOGGLE_AUTO_UNACK;
  return sceneAuto ? Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK : Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK;
}

/** Commands of a button that names no target: key actions, and scenes whose number needs them. */
function keyCommands(button: number, sceneId: number, sceneAuto: boolean, func: number) {
  const key = (action: number) => keyAction.make({ op: Profile.QX_PROFILE_CORE_OP_GENERIC_KEY_ACTION, button, action });
  if (func === AppGlobals.BTN_FUNC_NO_USE) return { down: key(PRESSED), holdMs: 0, hold: key(HELD), flag: 1, up: key(RELEASED) };
  const common = { down: [], holdMs: KEY_HOLD_MS, hold: [], flag: 0 };
  if (sceneId >= FIRST_GATEWAY_SCENE) return { ...common, up: key(RELEASED) };
  const byHand = sceneCommand.make({ op: Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK, sceneId });
  if (!sceneAuto) return { ...common, up: byHand };
  return { ...common, hold: byHand, up: sceneCommand.make({ op: Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK, sceneId }) };
}

/** A scene on a short press, a long one or both; also key actions, and a button without a function. */
function oneCmdScene(
  buttonIndex: number | string, sceneId: number, sceneAuto: boolean, func: number, isClick?: boolean, isLongClick?: boolean,
): number[] {
  const button = Number(buttonIndex);
  const isScene = func === AppGlobals.BTN_FUNC_SCENE || func === AppGlobals.BTN_FUNC_SCENE_TOGGLE;
  const clashing = blockOf(CONTROL_MODE_TLV_TYPE_SCENES, isScene ? getSceneDevicesInScene(sceneId) : []);
  if (func === AppGlobals.BTN_FUNC_NO_USE || sceneId > 255) {
    return unitButton.make({
      button,
      mode: modeByte(Profile.CONTROL_MODE_UNIT),
      address: everyDevice,
      commands: keyCommands(button, sceneId, sceneAuto, func),
      closing: [...Array.from({ length: 17 }, () => 0), ...targetBlocksValue.make(clashing)],
    });
  }
  const scene = sceneCommand.make({ op: sceneOp(func, sceneAuto), sceneId });
  const blocks = [
    ...blockOf(Profile.CONTROL_MODE_TLV_TYPE_DEVICES, everyDevice),
    ...groupStates(OneCmdMultiDevicesUtil.getGroupsByScene(sceneId)),
    ...clashing,
  ];
  return oneCommandButton.make({
    button,
    mode: modeByte(Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES),
    commands: { down: [], holdMs: SCENE_HOLD_MS, hold: isLongClick ? scene : [], flag: isClick ? 1 : 0, up: isClick ? scene : [] },
    area: targetArea.make({ blocks }),
  });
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
    value: unitAndCommandValue.make({ btAddr: String(target.controlId), unit: target.index, ...stateCommand(target) }),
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
