import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonSceneTarget, ButtonSetting, ButtonTargetItem } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import {
  btnConfigControlDataDecode, customButton, groupAndCommandValue, isSceneOp, namedTargets, oneCommandButton, sceneStepValue, SYNC_CONTROL,
  targetArea, unitAndCommandValue, unitButton,
} from '../../mesh/frames/buttonConfiguration';
import { BTN_FUNC_RET } from '../../mesh/frames/operations';
import { MeshProfileConst as Profile } from '../../mesh/profile';

/** One button's stored configuration, turned back into what the user chose. */

type Func = { func: number; para: number };

const { qxLevel2Percent, qxLevelPercent } = BleUtil;

/** -1 is the full level. Any other value below 0 was set by the user. */
const rate = (para: number): number => (para < -1 ? qxLevelPercent : qxLevel2Percent)(para);

/** Maps operations to the function that they stand for, and converts its parameter. */
function functionOf(upOp: number, para: number): Func {
  switch (upOp) {
    case Profile.QX_PROFILE_CORE_OP_ONOFF_SET_UNACK:
    case Profile.QX_PROFILE_CORE_OP_ONOFF_SET_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO_UNACK:
    case Profile.QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO_ACKALL:
      return para === 1 ? { func: AppGlobals.BTN_FUNC_ON, para: 3 } : { func: AppGlobals.BTN_FUNC_OFF, para };
    case Profile.QX_PROFILE_CORE_OP_LIGHT_MODE_SET_UNACK:
      return { func: AppGlobals.BTN_FUNC_RHYTHM_DEMO, para: 3 };
    case Profile.QX_PROFILE_CORE_OP_DYNAMIC_SET_UNACK:
    case Profile.QX_PROFILE_CORE_OP_DYNAMIC_SET_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_RHYTHM_MODE:
      return { func: AppGlobals.BTN_FUNC_RHYTHM_MODE, para: 3 };
    case Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_UNACK:
    case Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_WITH_AUTO_UNACK:
    case Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_WITH_AUTO_ACKALL:
      return { func: AppGlobals.BTN_FUNC_ONOFF_TOGGLE, para: 3 };
    case Profile.QX_PROFILE_CORE_OP_LEVEL_TOGGLE_UNACK:
    case Profile.QX_PROFILE_CORE_OP_LEVEL_TOGGLE_ACKALL:
      return { func: AppGlobals.BTN_FUNC_LEVEL_TOGGLE, para: rate(para) };
    case Profile.VENDOR_CURTAIN_STOP:
      return { func: AppGlobals.BTN_FUNC_CURTAIN_STOP, para };
    case Profile.QX_PROFILE_CORE_OP_CTL_TEMPERATURE_TOGGLE_SET_UNACK:
    case Profile.QX_PROFILE_CORE_OP_CTL_TEMPERATURE_TOGGLE_SET_ACKALL:
      return { func: AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE, para: rate(para) };
    case Profile.QX_PROFILE_CORE_OP_HSL_HUE_TOGGLE_SET_UNACK:
    case Profile.QX_PROFILE_CORE_OP_HSL_HUE_TOGGLE_SET_ACKALL:
      return { func: AppGlobals.BTN_FUNC_HUE_TOGGLE, para: rate(para) };
    case Profile.QX_PROFILE_CORE_OP_LOOP_TOGGLE:
      return { func: AppGlobals.BTN_FUNC_ONOFF_TOGGLE, para };
    case Profile.QX_PROFILE_CORE_OP_LOOP_ON:
      return { func: AppGlobals.BTN_FUNC_ON, para };
    case Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_UNACK:
    case Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_UNACK1:
    case Profile.QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_ACKALL1:
      return { func: AppGlobals.BTN_FUNC_LEVEL, para: qxLevelPercent(para) };
    case Profile.QX_PROFILE_CORE_OP_CTL_TEMPERATURE_DELTA_SET_UNACK:
    case Profile.QX_PROFILE_CORE_OP_CTL_TEMPERATURE_DELTA_SET_ACKALL:
      return { func: AppGlobals.BTN_FUNC_TEMPERATURE, para: qxLevelPercent(para) };
    default:
      return { func: 0, para };
  }
}

/** One command for all its targets, or a scene. */
function readOneCommandButton(data: number[]): ButtonSetting | undefined {
  const stored = oneCommandButton.read(data);
  if (!stored) return undefined;
  const { holdOp, upOp, funcPara = 0, track } = btnConfigControlDataDecode(stored.commands);
  const button = { key: stored.button, btn: stored.button, opcode: BTN_FUNC_RET };
  const blocks = targetArea.read(stored.area)?.blocks;
  if (!isSceneOp(upOp) && !isSceneOp(holdOp)) {
    const { func, para: meant } = functionOf(upOp, funcPara);
    const para = track ?? meant;
    return blocks && { ...button, func, scene: para, per: para, controlData: namedTargets(blocks) };
  }
  const ops = [upOp, holdOp];
  const isToggle = ops.includes(Profile.QX_PROFILE_CORE_OP_SCENE_TOGGLE_AUTO_UNACK);
  // A toggle for one group names it in a first block of a single byte.
  const toggledGroup = blocks?.[0]?.value.length === 1 ? blocks[0].value[0] : 0;
  return {
    ...button,
    func: isToggle ? AppGlobals.BTN_FUNC_SCENE_TOGGLE : AppGlobals.BTN_FUNC_SCENE,
    scene: funcPara,
    per: funcPara,
    controlData: [],
    sceneAuto: isToggle ? toggledGroup === 0 : !ops.includes(Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK),
    isClick: isSceneOp(upOp),
    isLongClick: isSceneOp(holdOp),
  };
}

type MeshCommand = { op: number; para1: number; para2: number; para3: number };

/** The state that a custom button gives to a target. */
function targetState({ op, para1, para2, para3 }: MeshCommand, lastSaturation: number) {
  const level = qxLevel2Percent(para1);
  const state = {
    isHsl: false, isCtl: false, isLevel: true, level, onOff: level > 0,
    hue: -1, temperature: -1, deltaUv: 0, saturation: lastSaturation, name: '', apperanceType: '' as const,
  };
  switch (op) {
    case Profile.QX_PROFILE_CORE_OP_HSL_SET_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_HSL_SET_UNACK:
      return { ...state, isHsl: true, isCtl: true, hue: para2, saturation: para3 };
    case Profile.QX_PROFILE_CORE_OP_CTL_SET_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_CTL_SET_UNACK:
      return { ...state, isCtl: true, temperature: para2, deltaUv: para3 };
    case Profile.QX_PROFILE_CORE_OP_LEVEL_SET_ACKALL:
    case Profile.QX_PROFILE_CORE_OP_LEVEL_SET_UNACK:
      return state;
    default:
      return { ...state, isLevel: false, level: 0, onOff: level === 1 };
  }
}

function sceneStep(value: number[]): ButtonSceneTarget | undefined {
  const step = sceneStepValue.read(value);
  if (!step || step.op !== Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK) return undefined;
  return {
    sceneId: step.sceneId,
    name: '',
    delayTime: 100 * step.delayTenths,
    sort: step.delayTenths > 0 ? 1 : 0,
    apperanceType: 'scene',
  };
}

/** A command of its own for each target, and scenes with their delays. */
function readCustomButton(data: number[]): ButtonSetting | undefined {
  const stored = customButton.read(data);
  if (!stored) return undefined;
  // Targets without a colour carry the saturation of the coloured one before them.
  let saturation = 0;
  const controlData = stored.targets.flatMap(({ type, value }): ButtonTargetItem[] => {
    const unit = type === Profile.CONTROL_MODE_TLV_TYPE_DEVICE_AND_DATA ? unitAndCommandValue.read(value) : undefined;
    const isGroup = type === Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA;
    const scene = isGroup ? sceneStep(value) : undefined;
    if (scene) return [scene];
    const group = isGroup ? groupAndCommandValue.read(value) : undefined;
    const command = unit ?? group;
    if (!command) return [];
    const state = targetState(command, saturation);
    saturation = state.saturation;
    return [{ controlId: unit ? unit.btAddr : group!.groupId, index: unit?.unit ?? 0, isGroup, ...state }];
  });
  return {
    key: stored.button, btn: stored.button, func: AppGlobals.BTN_FUNC_CUSTOM, scene: 0, per: 0, controlData, opcode: BTN_FUNC_RET, sceneAuto: true,
  };
}

/** A scene or a key action for every device. */
function readUnitButton(data: number[]): ButtonSetting | undefined {
  const button = { key: data[0] & 0xff, btn: data[0] & 0xff, controlData: [], opcode: BTN_FUNC_RET };
  if (data.length > 2 && data[2] !== 8) return { ...button, func: 0, scene: -1, per: 3, sceneAuto: true };
  const stored = unitButton.read(data);
  if (!stored) return undefined;
  const { upOp, funcPara = 0 } = btnConfigControlDataDecode(stored.commands);
  if (upOp === Profile.QX_PROFILE_CORE_OP_GENERIC_KEY_ACTION) {
    const func = funcPara === 0 ? AppGlobals.BTN_FUNC_NO_USE : AppGlobals.BTN_FUNC_KEY_ACTION;
    return { ...button, func, scene: -1, per: funcPara, sceneAuto: true };
  }
  const sceneAuto = upOp !== Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_UNACK;
  return { ...button, func: AppGlobals.BTN_FUNC_SCENE, scene: funcPara, per: funcPara, sceneAuto };
}

/** Undefined if the reply is truncated; empty for a control mode that no screen can edit. */
export function readButtonConfiguration(data: number[]): ButtonSetting[] | undefined {
  const readers: Record<number, (data: number[]) => ButtonSetting | undefined> = {
    [Profile.CONTROL_MODE_UNIT]: readUnitButton,
    [Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES]: readOneCommandButton,
    [Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES]: readCustomButton,
  };
  const read = readers[data[1] & 0xff & ~SYNC_CONTROL];
  if (!read) return [];
  const button = read(data);
  return button && [button];
}
