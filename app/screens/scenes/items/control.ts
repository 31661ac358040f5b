import { MeshUtil } from '../../../home/MeshUtil';
import { hasLoad, LOAD } from '../../../home/scenes/sceneRows';
import { BleUtil } from '../../../mesh/BleUtil';
import type { DynamicSceneItem } from './sceneItem';

export type Slide = 'hue' | 'temperature' | 'level' | 'position';

const FULL_HUE = 65535;
const DEGREES = 360;

export const slideValue = (item: DynamicSceneItem, part: Slide): number => {
  if (part === 'hue') return Math.round((DEGREES * Math.max(0, item.hue)) / FULL_HUE);
  return part === 'temperature' ? Math.max(0, item.temperature) : item.level;
};

/** Converts a slider's value into a change of the item. A lamp shows either a hue or a colour temperature. */
export function slid(item: DynamicSceneItem, part: Slide, value: number): Partial<DynamicSceneItem> {
  if (part === 'hue') return { hue: Math.trunc((FULL_HUE * value) / DEGREES), temperature: -1 };
  if (part === 'temperature') return item.isHsl ? { temperature: value, hue: -1 } : { temperature: value };
  return { level: value, onOff: value > 0 };
}

type Shown = Pick<DynamicSceneItem, 'isGroup' | 'controlId' | 'index' | 'level' | 'hue' | 'temperature'>;

/** Sends the item's new value to the lamp or curtain: throttled while the finger moves (0), always on release (1). */
export function show({ isGroup, controlId, index, level, hue, temperature }: Shown, part: Slide, gesture: 0 | 1): void {
  if (!BleUtil.isSend(gesture)) return;
  const address = String(controlId);
  if (part === 'hue') {
    if (isGroup) MeshUtil.hSLGroup(controlId, level, hue, -1, gesture);
    else MeshUtil.hSL(address, index, level, hue, -1, gesture);
  } else if (part === 'temperature') {
    if (isGroup) MeshUtil.temperatureGroup(controlId, level, temperature, gesture);
    else MeshUtil.temperature(address, index, level, temperature, gesture);
  } else if (isGroup) {
    MeshUtil.levelGroup(controlId, level, gesture);
  } else {
    MeshUtil.level(address, index, level, gesture);
  }
}

export function turn({ isGroup, controlId, index, appearanceType: apperanceType, pid = 0, cid = 0 }: DynamicSceneItem, onOff: boolean): void {
  if (isGroup) MeshUtil.onOffGroup(controlId, onOff);
  else MeshUtil.onOff(String(controlId), hasLoad({ apperanceType, pid, cid }) ? LOAD : index, onOff);
}
