import { LightUtil } from '../../../commands/LightUtil';
import { PinUtil } from '../../../commands/PinUtil';
import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { inTurn } from '../../../home/data/inTurn';
import { saveLight } from '../../../home/data/lightRecord';
import { MeshUtil } from '../../../home/MeshUtil';
import { awaitProduct } from '../../../home/sync/changedProducts';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { UnitTarget } from '../../choice/targets';
import { resetFade, saveModel } from '../changeModel';
import { powerOnCommand, type PowerOn } from '../powerOn';

interface Current {
  router: 'CurrentSelect';
  /** Milliamperes. */
  settingPara: number;
}

/** The new product, or what is at the outputs of the old one. */
interface Driver {
  router: 'ModelSelect' | 'PinSetting';
  /** Code by code; empty for drivers that cannot be wired otherwise. */
  pinData: number[];
}

interface PowerUp {
  router: 'PowerAction';
  type: 'powerAction';
  settingInfo: PowerOn;
}

interface Power {
  router: 'PowerAction';
  type: 'power';
  /** In watts. */
  powerTxt: string;
}

/** Named by the page on which it was made, with the product that has it. */
export type LightSetting = (Current | Driver | PowerUp | Power) & { pid: number; cid: number };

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
  const maxPower = DeviceFunctionByPidCidUtil.getMaxPower(pid, cid);
  for (const { controlId } of units) MeshUtil.setCurrent(controlId, current);
  void inTurn(units, async ({ controlId, index }) => {
    // The new current moves the top of the range that the person gave to this very light.
    const light = await saveLight(controlId, index, { current });
    if (light) MeshUtil.lightnessRangeSet(controlId, index, light.minBrightness ?? 0, light.maxBrightness ?? 100, pid, current, maxPower, cid);
  });
}

function copyModel(units: readonly UnitTarget[], setting: Driver & LightSetting): void {
  const { pid, cid, pinData } = setting;
  const maxPower = DeviceFunctionByPidCidUtil.getMaxPower(pid, cid);
  for (const { controlId, index } of units) {
    if (pinData.length) PinUtil.setPin(controlId, pinData);
    if (maxPower) MeshUtil.lightnessRangeSet(controlId, index, 0, 100, pid, maxPower, maxPower, cid);
    awaitProduct(controlId, pid);
    MeshUtil.setPwm5Pid(controlId, pid);
    resetFade(controlId, index);
  }
  void inTurn(units, ({ controlId, index }) => saveModel(controlId, index, pid));
}

function copyPowerUp({ controlId, index }: UnitTarget, setting: PowerUp | Power): void {
  if (setting.type === 'power') LightUtil.setLightPower(controlId, index, setting.powerTxt);
  else PowerActionUtil.powerSet(controlId, index, ...powerOnCommand(setting.settingInfo));
}
