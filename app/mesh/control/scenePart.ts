import { AppGlobals } from '../../core/AppGlobals';
import type { SceneItem } from '../../core/types/cloud';
import { BleUtil } from '../BleUtil';
import { sceneState } from '../frames/sceneState';

/** The settings of a unit or group in a scene, in the format of the devices. */

export type SceneFlags = Pick<SceneItem, 'isHsl' | 'isCtl' | 'isLevel' | 'hue'>;
type SceneValues = Pick<SceneItem, 'onOff' | 'level' | 'temperature' | 'hue'> & Partial<Pick<SceneItem, 'saturation'>>;

const FULL = 0xffff;

/** Older records have saturation 0 if it was never reported, and -1 for full. Both count as full. */
export const saturationOf = ({ saturation = 0 }: Partial<Pick<SceneItem, 'saturation'>>): number => (saturation > 0 ? saturation : FULL);

/** A colour item with hue -1 holds a colour temperature. */
export function sceneFunction({ isHsl, isCtl, isLevel, hue }: SceneFlags): number {
  if (isHsl && hue !== -1) return AppGlobals.QX_PROFILE_FUNCTION_ID_HSL;
  if (isHsl || isCtl) return AppGlobals.QX_PROFILE_FUNCTION_ID_CTL;
  return isLevel ? AppGlobals.QX_PROFILE_FUNCTION_ID_LEVEL : AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF;
}

/** The six parameter bytes of a function. Daylight rhythms use the same format as colour temperature. */
export function sceneParameter(functionId: number, { onOff, level, temperature, hue, saturation }: SceneValues): number[] {
  const raw = BleUtil.percent2Level(level);
  switch (functionId) {
    case AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF: return sceneState.make({ first: onOff ? 1 : 0, second: 0, third: 0 });
    case AppGlobals.QX_PROFILE_FUNCTION_ID_LEVEL: return sceneState.make({ first: raw, second: 0, third: 0 });
    case AppGlobals.QX_PROFILE_FUNCTION_ID_HSL: return sceneState.make({ first: raw, second: hue, third: saturationOf({ saturation }) });
    default: return sceneState.make({ first: raw, second: temperature, third: 0 });
  }
}

/** Devices count delays in tenths of a second; 0 and 1 have special meanings. */
export function sceneDelay(delayMs = 0): number {
  const whole = Math.trunc(delayMs);
  return whole > 1 ? Math.trunc(whole / 100) : whole;
}
