import { AppGlobals } from '../../../core/AppGlobals';
import type { AdvancedSceneAction } from '../../../core/types/gateway';
import { CUSTOMIZE, customPass, passOf, type ModelSettings, type Pass } from '../../../home/scenes/dynamicModels';
import type { Member } from '../../../home/scenes/dynamicScenes';
import { BleUtil } from '../../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { sceneAction, timerTarget, type HomeLists, type TimerTarget } from '../../automations/targets';
import { airName } from '../../choice/AirUnits';
import type { DynamicSceneItem } from '../items/sceneItem';

const { LIGHT_TYPE, SCENE_TYPE, SYSTEM_AIR, AIR_HVAC_TYPE } = AppGlobals;

/** An item of the scene, and its target. Scenes that are played have no target. */
export interface SceneRow extends DynamicSceneItem {
  target?: TimerTarget;
  /** The stored action. It stays until the user sets values, as the page can't show everything that a gateway may store. */
  stored?: AdvancedSceneAction;
}

const isAir = (target: TimerTarget): target is Exclude<TimerTarget, { isHsl: boolean }> => target.apperanceType === SYSTEM_AIR || target.apperanceType === AIR_HVAC_TYPE;

export const isAirRow = ({ target }: SceneRow): boolean => !!target && isAir(target);

let rows = 0;
/** The same lamp may stand in a scene many times. */
const newKey = () => String(++rows);

const still = { level: 0, temperature: 0, hue: 0, delay: 0, time: 0 };

export function targetRow(target: TimerTarget): SceneRow {
  const { controlId, index, isGroup, onOff } = target;
  const common = { ...still, key: newKey(), target, controlId, index, isGroup, onOff };
  if (isAir(target)) {
    const { mode, settingTemperature, windSpeed, airType } = target;
    return { ...common, name: airName(target), appearanceType: target.apperanceType, isHsl: false, isCtl: false, isLevel: false, mode, settingTemperature, windSpeed, airType };
  }
  const { name, apperanceType, pid, cid } = target;
  // Scenes can only switch the music lamp.
  const isOther = !DeviceFunctionByPidCidUtil.isWelmora(pid, cid);
  const [isHsl, isCtl, isLevel] = [target.isHsl, target.isCtl, target.isLevel].map(can => can && isOther);
  return { ...common, name, appearanceType: apperanceType || LIGHT_TYPE, isHsl, isCtl: isCtl || isHsl, isLevel: isLevel || isCtl || isHsl, pid, cid };
}

export const memberRow = ({ sceneId, name, delay = 0 }: Pick<Member, 'sceneId' | 'name'> & { delay?: number }): SceneRow => ({
  ...still, key: newKey(), name, controlId: sceneId, index: 0, isGroup: false, appearanceType: SCENE_TYPE, isHsl: false, isCtl: false, isLevel: false, onOff: true, delay,
});

const hasLoad = ({ pid, cid }: { pid?: number; cid?: number }) => pid !== undefined && cid !== undefined && DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid);

/** A sensor with loads is listed as one unit, but its load is switched as the second one. */
function listedPlace(action: AdvancedSceneAction, { units }: HomeLists): AdvancedSceneAction {
  const address = action.target.slice(0, 12);
  const isLoad = action.type === 'single' && units.some(unit => hasLoad(unit) && BleUtil.btAddr2Str(unit.bdAddr) === address);
  return isLoad ? { ...action, target: `${address}0001` } : action;
}

/** Programmes that run inside the lamp and have no light values. */
const lampProgrammes: readonly string[] = ['loopLumeno', 'dynamicFast'];

export function storedRow(action: AdvancedSceneAction, lists: HomeLists): SceneRow {
  // Lamps only get the low 16 bits of each value.
  const parameter = lampProgrammes.includes(action.action) ? [] : action.parameter.map(value => value & 0xffff);
  const target = timerTarget({ ...listedPlace(action, lists), parameter }, lists);
  const row = { ...targetRow(target), stored: action, delay: action.time, time: action.transitionTime & 0xffff };
  if (isAir(target)) return row;
  const { level, temperature, hue } = target;
  return { ...row, level, hue, temperature: temperature < 0 ? -1 : BleUtil.qxLevel2Percent(temperature) };
}

function customAction(row: SceneRow): AdvancedSceneAction {
  if (row.stored) return { ...row.stored, time: row.delay, transitionTime: row.time };
  const { target, onOff, level, temperature, hue, isHsl, isCtl, isLevel, mode, settingTemperature, windSpeed, delay, time } = row;
  const values = isAir(target!)
    ? { onOff, mode, settingTemperature, windSpeed }
    : { onOff, level, temperature: temperature < 0 ? -1 : BleUtil.qxPercent2Level(temperature), hue, isHsl, isCtl, isLevel, ...(hasLoad(row) && { index: 1 }) };
  return sceneAction({ ...target, ...values } as TimerTarget, delay, time);
}

/** What the gateway does in one pass of the scene. */
export function passOfRows(model: number, all: readonly SceneRow[], settings: ModelSettings): Pass {
  return model === CUSTOMIZE ? customPass(all.map(customAction)) : passOf(model, all.map(({ target }) => sceneAction(target!, 0, 0)), settings);
}
