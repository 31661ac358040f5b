import { AppGlobals } from '../../core/AppGlobals';
import type { SensorTarget, VendorReply } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { reversedAddress } from '../../mesh/control/addressing';
import { vendorAnswerOf } from '../../mesh/control/ask';
import {
  customButton, namedTargets, oneCommandButton, SYNC_CONTROL, targetArea, type TargetBlock, unitsValue,
} from '../../mesh/frames/buttonConfiguration';
import { BTN_FUNC_GET, BTN_FUNC_RET, vendorOperation } from '../../mesh/frames/operations';
import { linkAction, type SensorAction } from '../../mesh/frames/sensorLinks';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import { QxBleApi } from '../../mesh/QxBleApi';
import { SensorModeConst } from '../SensorModeConst';

/** What a sensor drives, as it reports it. */

/** Answered by `get_sensor_setting`. */
export function getSensorSettingNew(btAddr: string, _unitIndex: number, btnIndex: number): void {
  QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, BTN_FUNC_GET, [btnIndex]);
}

/** Like `getSensorSettingNew`, for a battery sensor, which also reports the target of its older setting. */
export function getPowerSensorSetting(btAddr: string, unitIndex: number, btnIndex: number): void {
  const address = reversedAddress(btAddr);
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_GET, [btnIndex]);
  QxBleApi.clientControlTargetGet(address, unitIndex);
}

export interface SensorSettingData {
  /** Slot of the sensor. */
  btn: number;
  /** `SENSOR_MODE_EXIT` or `SENSOR_MODE_NO_ONE`: the links don't show the other modes. */
  mode: number;
  controlData: SensorTarget[];
}

const dark = { isHsl: false, isCtl: false, isLevel: false, onOff: false, level: 0, temperature: 0, hue: 0, deltaUv: 0 };

/** Light values of a target. On presence a sensor only ever switches lamps on. */
function lightOf({ func, level = 0, temperature, hue, deltaUv }: SensorAction, isGroup: boolean): Partial<SensorTarget> {
  const lit = { ...dark, isLevel: true, onOff: true, level: BleUtil.qxLevel2Percent(level), temperature: -1, hue: -1 };
  switch (func) {
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_NONE: return dark;
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_HSL: return { ...lit, isHsl: true, isCtl: true, hue };
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_CTL: return { ...lit, isCtl: true, temperature, deltaUv };
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_LEVEL: return lit;
    default: return { ...dark, onOff: true, ...(isGroup ? { temperature: -1, hue: -1 } : {}) };
  }
}

interface Link {
  target: Pick<SensorTarget, 'controlId' | 'index' | 'isGroup'>;
  action: SensorAction;
  step1Time: number;
}

function readLink({ type, value }: TargetBlock): Link | undefined {
  if (type === Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA) {
    const link = linkAction.read(value.slice(1));
    return link && { ...link, target: { controlId: value[0], index: 0, isGroup: true } };
  }
  const [unit] = type === Profile.CONTROL_MODE_TLV_TYPE_DEVICE_AND_DATA ? unitsValue.read(value.slice(0, 8)) ?? [] : [];
  const link = unit && linkAction.read(value.slice(8));
  return link && { ...link, target: { controlId: unit.btAddr, index: unit.unit, isGroup: false } };
}

function targetOf({ target, action, step1Time }: Link, saturation: number): SensorTarget {
  if (action.func === Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE) {
    const controlId = action.sceneId ?? 0;
    return { ...dark, controlId, name: String(controlId), index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE, onOff: true, saturation, step1Time };
  }
  const common = { ...target, name: String(target.controlId), apperanceType: AppGlobals.LIGHT_TYPE };
  return { ...common, ...lightOf(action, target.isGroup), saturation, step1Time };
}

/** Existence and unmanned links. */
function readLinks(data: number[]): Omit<SensorSettingData, 'btn'> | undefined {
  const links = customButton.read(data)?.targets.flatMap(found => readLink(found) ?? []);
  if (!links) return undefined;
  // Targets without a colour carry the saturation of the coloured one before them.
  let saturation = 65535;
  const controlData = links.map(link => {
    saturation = link.action.saturation ?? saturation;
    return targetOf(link, saturation);
  });
  const isUnmanned = links[links.length - 1]?.action.func === Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_NONE;
  return { mode: isUnmanned ? SensorModeConst.SENSOR_MODE_NO_ONE : SensorModeConst.SENSOR_MODE_EXIT, controlData };
}

/** Links of constant illumination, and of the normal mode. */
function readOneCommand(data: number[]): Omit<SensorSettingData, 'btn'> | undefined {
  const blocks = targetArea.read(oneCommandButton.read(data)?.area)?.blocks;
  return blocks && { mode: SensorModeConst.SENSOR_MODE_EXIT, controlData: namedTargets(blocks) };
}

const isSame = (one: SensorTarget, other: SensorTarget) => one.controlId === other.controlId && one.index === other.index;

/** Undefined for a status and for a truncated reply: the sensor's targets are unknown then. */
export function initSensorSetting({ data }: Pick<VendorReply, 'data'>): SensorSettingData | undefined {
  if (data.length < 2) return undefined;
  const readers: Record<number, typeof readLinks> = {
    [Profile.CONTROL_MODE_TLV_ONE_CMD_MULTI_DEVICES]: readOneCommand,
    [Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES]: readLinks,
  };
  const read = readers[data[1] & 0xff & ~SYNC_CONTROL];
  const setting = read ? read(data) : { mode: SensorModeConst.SENSOR_MODE_EXIT, controlData: [] };
  if (!setting) return undefined;
  const { mode, controlData } = setting;
  // Of two entries for one target the later one counts.
  return { btn: data[0] & 0xff, mode, controlData: controlData.filter((target, i) => !controlData.slice(i + 1).some(later => isSame(target, later))) };
}

/** Content of one slot of the sensor; undefined if the sensor doesn't answer. */
export const askLinks = (btAddr: string, slot: number): Promise<SensorSettingData | undefined> => vendorAnswerOf(
  btAddr, vendorOperation(BTN_FUNC_RET), () => getSensorSettingNew(btAddr, AppGlobals.UNIT0, slot),
  data => {
    const reported = initSensorSetting({ data });
    return reported?.btn === slot ? reported : undefined;
  },
);
