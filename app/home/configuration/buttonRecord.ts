import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest } from '../../core/types/cloud';
import type { ButtonTargetItem } from '../../core/types/vendor';

/** The cloud's record of what a button does. */

const nothing = { percent: 0, isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: 0, hue: 0, saturation: 0, onOff: false };

export const sceneDestination = (sceneId: number): ButtonCmdDest => ({ destType: 'scene', sceneId, ...nothing });

/** Each target with the value that it gets: its own for a custom button, else the function's. */
export function destinations(targets: readonly ButtonTargetItem[], func: number, para: number): ButtonCmdDest[] {
  return targets.map((target): ButtonCmdDest => {
    if ('sceneId' in target) return sceneDestination(target.sceneId);
    const { isHsl = false, isCtl = false, isLevel = false, level = 0, temperature = 0, hue = 0, saturation = 0, onOff = false } = target;
    const values = func === AppGlobals.BTN_FUNC_CUSTOM
      ? { percent: 0, isHsl, isCtl, isLevel, level, temperature, hue, saturation, onOff }
      : { ...nothing, percent: para };
    return target.isGroup
      ? { destType: 'group', groupId: Number(target.controlId), ...values }
      : { destType: 'unit', bdAddr: String(target.controlId), unit: target.index, ...values };
  });
}

/** Nobody waits for the answer. */
export function keepButton(btAddr: string, index: number, func: number, dests: ButtonCmdDest[], name?: string): void {
  const place = { homeUid: AppGlobals.UUID, bdAddr: btAddr, index, action: 'normal' };
  const record = { cmds: [{ dests, function: func }], actionTime: 0 };
  void DeviceButtonService.updateDeviceButton(place, name === undefined ? record : { ...record, name });
}
