import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { LightUtil } from '../../../commands/LightUtil';
import { PinUtil } from '../../../commands/PinUtil';
import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import type { UnitView } from '../../../core/types/mesh';
import { inTurn } from '../../../home/data/inTurn';
import { saveLight } from '../../../home/data/lightRecord';
import { SaveLocalUtil } from '../../../home/data/SaveLocalUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PingUtil } from '../../../mesh/road/PingUtil';
import type { UnitTarget } from '../../choice/targets';

interface Current {
  router: 'CurrentSelect';
  /** In mA, as is `maxPower`. */
  settingPara: number;
  maxPower: number;
}

interface Model {
  router: 'ModelSelect';
  /** The new product, as `pid`. */
  settingPara: number;
  /** The source's wiring as it told it, twice as long as what is written; empty when it has none. */
  footPositionData: number[];
}

interface Wiring {
  router: 'PinSetting';
  pinData: number[];
}

interface PowerUp {
  router: 'PowerAction';
  type: 'powerAction';
  /** A `PowerUpType`. */
  powerActionType: number;
  /** Raw mesh values; `level` in percent. */
  settingInfo: Pick<UnitView, 'isHsl' | 'isCtl' | 'isLevel' | 'hue' | 'saturation' | 'temperature' | 'level' | 'onOff'> & { deltaUv: number };
}

interface Power {
  router: 'PowerAction';
  type: 'power';
  /** In watts. */
  powerTxt: string;
  powerActionType?: number;
}

/** Named by the page on which it was made, with the product that has it. */
export type LightSetting = (Current | Model | Wiring | PowerUp | Power) & { pid: number; cid: number };

const MODEL_TRANSITION_MS = 3000;

const maxPowerOf = ({ pid, cid }: LightSetting) => DeviceFunctionByPidCidUtil.getMaxPower(pid, cid);

/** All lights are told at once; the server's records follow one after another. */
export function copySetting(units: readonly UnitTarget[], setting: LightSetting): void {
  switch (setting.router) {
    case 'CurrentSelect': return copyCurrent(units, setting);
    case 'ModelSelect': return copyModel(units, setting);
    case 'PinSetting': return units.forEach(({ controlId }) => PinUtil.setPin(controlId, setting.pinData));
    case 'PowerAction': return units.forEach(unit => copyPowerUp(unit, setting));
  }
}

function copyCurrent(units: readonly UnitTarget[], setting: Current & LightSetting): void {
  const { settingPara: current, pid, cid } = setting;
  const maxPower = maxPowerOf(setting) || setting.maxPower;
  for (const { controlId } of units) MeshUtil.setCurrent(controlId, current);
  void inTurn(units, async ({ controlId, index }) => {
    // The new current moves the top of the range that the person gave to this very light.
    const light = await saveLight(controlId, index, { current });
    if (light) MeshUtil.lightnessRangeSet(controlId, index, light.minBrightness ?? 0, light.maxBrightness ?? 100, pid, current, maxPower, cid);
  });
}

function copyModel(units: readonly UnitTarget[], setting: Model & LightSetting): void {
  const { settingPara: pid, cid, footPositionData } = setting;
  const maxPower = maxPowerOf(setting);
  for (const { controlId, index } of units) {
    if (footPositionData.length) PinUtil.setPin(controlId, footPositionData.slice(0, footPositionData.length / 2));
    if (maxPower) MeshUtil.lightnessRangeSet(controlId, index, 0, 100, pid, maxPower, maxPower, cid);
    PingUtil.CHANGE_PID_MAC.push({ btAddr: controlId, pid, isFlag: false });
    MeshUtil.setPwm5Pid(controlId, pid);
    MeshUtil.lightnessTimeSet(controlId, index, MODEL_TRANSITION_MS);
  }
  void inTurn(units, async ({ controlId, index }) => {
    await DeviceUtil.updateDevice(controlId, { pid });
    SaveLocalUtil.saveDevicePid({ bdAddr: controlId, pid });
    await saveLight(controlId, index, { transitionTime: MODEL_TRANSITION_MS });
  });
}

function copyPowerUp({ controlId, index }: UnitTarget, setting: PowerUp | Power): void {
  if (setting.type === 'power') return LightUtil.setLightPower(controlId, index, setting.powerTxt);
  const { isHsl, isCtl, isLevel, hue, saturation, temperature, deltaUv, level, onOff } = setting.settingInfo;
  PowerActionUtil.powerSet(controlId, index, setting.powerActionType, isHsl, isCtl, isLevel, hue, saturation, temperature, deltaUv, BleUtil.percent2Level(level), onOff);
}
