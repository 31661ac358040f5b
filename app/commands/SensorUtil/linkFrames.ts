import { AppGlobals } from '../../core/AppGlobals';
import { u8 } from '../../core/frame';
import type { ButtonDeviceTarget, ButtonTargetItem, SensorTarget } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { OneCmdMultiDevicesUtil } from '../../mesh/control/OneCmdMultiDevicesUtil';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { customButton, everyDevice, type TargetBlock, unitsValue } from '../../mesh/frames/buttonConfiguration';
import { clearedLink, linkAction, type SensorAction } from '../../mesh/frames/sensorLinks';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import { LumenoSwitchBtnConfig } from '../LumenoSwitchBtnConfig';
import {
  clashingScenes, command, groupStates, keyAction, modeByte, nothing, oneCommand, RELEASED, sceneCommand, sceneTargetBlocks, targetBlocks, unitCommand,
} from '../LumenoSwitchBtnConfig/blocks';
import { SensorModeConst } from '../SensorModeConst';
import { SECOND_STEP } from './steps';

/** Frames that store in a sensor which targets it controls, and how. A sensor has two slots, programmed like buttons 0 and 1. */

const FIRST_SLOT = 0;

const linkFrame = (targets: TargetBlock[]): number[] =>
  customButton.make({ button: FIRST_SLOT, mode: modeByte(Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES), targets });

function actionOf({ isHsl, isCtl, isLevel, onOff, level = 0, temperature = 0, hue = 0, saturation = 0, deltaUv = 0 }: SensorTarget): SensorAction {
  const raw = BleUtil.percent2Level(level);
  if (isHsl && temperature === -1 && deltaUv === 0) {
    return { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_HSL, level: raw, hue, saturation };
  }
  if (isHsl || isCtl) return { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_CTL, level: raw, temperature, deltaUv };
  if (isLevel) return { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_LEVEL, level: raw };
  return { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF, onOff: onOff ? 1 : 0 };
}

/** Existence and unmanned mode. Without targets the slot is cleared. */
export function multiCmdDevicesGroup(targets: SensorTarget[], mode: number, step1Time: number, step2Time: number, step2Level: number): number[] {
  if (!targets.length) return clearedLink();
  const link = (target: SensorTarget) => (mode === SensorModeConst.SENSOR_MODE_EXIT
    ? linkAction.make({ action: actionOf(target), step1Time, secondStep: [step2Time, step2Level] })
    : linkAction.make({ action: { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_NONE }, step1Time, secondStep: [] }));
  const units = targets.filter(target => !target.isGroup).map(target => ({
    type: Profile.CONTROL_MODE_TLV_TYPE_DEVICE_AND_DATA,
    value: [...unitsValue.make([{ btAddr: String(target.controlId), unit: wholeUnit(target) }]), ...link(target)],
  }));
  const groups = targets.filter(target => target.isGroup).map(target => ({
    type: Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA,
    value: [Number(target.controlId), ...link(target)],
  }));
  return linkFrame([...units, ...groups]);
}

/** Existence mode with a scene. */
export function oneCmdScene(sceneId: number, step1Time: number): number[] {
  const action = { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE, sceneId };
  const link = linkAction.make({ action, step1Time, secondStep: [SECOND_STEP.time, SECOND_STEP.level] });
  return linkFrame([{ type: Profile.CONTROL_MODE_TLV_TYPE_DEVICE_AND_DATA, value: [...everyDevice, ...link] }]);
}

/** Constant illumination: the lamps get what the sensor measures. */
export const oneCmdDevicesGroups = (btnIndex: number, targets: SensorTarget[]): number[] =>
  oneCommand(btnIndex, { ...nothing, up: command(Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_STATUS) }, targetBlocks(targets));

// normal mode

const SCENE_HOLD_MS = 1000;

/** A scene above 255 belongs to the gateway, which only gets a report that the sensor has acted. */
export function oneCmdSceneNormal(sceneId: number, btnIndex: number): number[] {
  const clashing = clashingScenes(sceneId);
  if (sceneId > 255) return unitCommand(btnIndex, { ...nothing, up: keyAction(btnIndex, RELEASED) }, clashing);
  const up = sceneCommand(Profile.QX_PROFILE_CORE_OP_SCENE_RECALL_AUTO_UNACK, sceneId);
  return oneCommand(btnIndex, { ...nothing, holdMs: SCENE_HOLD_MS, flag: 1, up }, [...sceneTargetBlocks(sceneId), ...clashing]);
}

/** The same frame as for a panel's custom button. */
export const multiCmdDevicesGroupNormal = (btnIndex: number, targets: ButtonTargetItem[]): number[] =>
  LumenoSwitchBtnConfig.multiCmdDevicesGroup(btnIndex, targets);

/** Knows only on and off; any other function sends no command. */
export function oneCmdDevicesGroupsNormal(btnIndex: number, targets: ButtonDeviceTarget[], btnFunc: number): number[] {
  const { BTN_FUNC_ON, BTN_FUNC_OFF } = AppGlobals;
  const isKnown = btnFunc === BTN_FUNC_ON || btnFunc === BTN_FUNC_OFF;
  const ack = targets.some(target => target.isGroup) ? 'UNACK' : 'ACKALL';
  const up = isKnown ? command(Profile[`QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO_${ack}`], [u8, btnFunc === BTN_FUNC_ON ? 1 : 0]) : [];
  const states = isKnown ? OneCmdMultiDevicesUtil.getGroupsSwitchButton(btnFunc, targets) : [];
  return oneCommand(btnIndex, { ...nothing, up }, [...targetBlocks(targets), ...groupStates(states)]);
}
