import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { isControlled } from '../../core/deviceKinds';
import { toastShort } from '../../core/feedback';
import type { ButtonCmdDest } from '../../core/types/cloud';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { elevenKeyButtons, SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { cachedCloudUnits, recordOfUnit } from '../data/cloudUnits';
import { demoButtonNames, keepDemoButtonName } from './demoButtons';
import { keepRecord, openRecords } from './unfinishedRecords';

/** The cloud's record of a button: its name and what it does. */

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

/** Index of a button's record; `button` starts at 0 as well. The cloud numbers the records without the gaps between the buttons. */
export function recordIndex(button: number, pid: number, cid: number): number {
  const index = DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid) ? elevenKeyButtons.indexOf(button + 1) : -1;
  return index < 0 ? button : index;
}

/** The reverse of `recordIndex`. Undefined for older records of keys that can't be set. */
export function buttonAt(index: number, pid: number, cid: number): number | undefined {
  if (!DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid)) return index;
  return index < elevenKeyButtons.length ? elevenKeyButtons[index] - 1 : undefined;
}

const { BTN_FUNC_LEVEL: LEVEL, BTN_FUNC_TEMPERATURE: TEMPERATURE } = AppGlobals;
const BIG_KEY = 5;

type HiddenButton = readonly [button: number, func: number, step: number];
const aroundBigKey: readonly HiddenButton[] = [[6, LEVEL, -6550], [7, LEVEL, 6550], [8, TEMPERATURE, -6550], [9, TEMPERATURE, 6550]];

/** A remote's big key has four more buttons around it, which dim and colour whatever it switches. The server may have no records of them. */
export const buttonsAround = (button: number, pid: number, cid: number): readonly HiddenButton[] =>
  (button === BIG_KEY && SwitchLayoutConst.getSwitchLayout(pid, cid) === SwitchLayoutConst.SWITCH6_LAYOUT1 ? aroundBigKey : []);

/** Panels have other commands for curtains and for music than for lamps. */
function kindOf({ destType, groupId, bdAddr = '', unit }: ButtonCmdDest): Pick<ButtonDeviceTarget, 'apperanceType' | 'pid' | 'cid'> {
  const home = cachedCloudUnits();
  if (destType === 'group') {
    const member = home?.records.find(({ appearanceType, group }) => isControlled(appearanceType) && group?.includes(Number(groupId)));
    return { apperanceType: member?.appearanceType };
  }
  const { appearanceType: apperanceType, pid, cid } = recordOfUnit(home?.ofDevice.get(bdAddr), Number(unit)) ?? {};
  return { apperanceType, pid, cid };
}

/** Converts a recorded lamp, curtain or group to a target for the panel. */
export function targetOf(dest: ButtonCmdDest): ButtonDeviceTarget {
  const { destType, groupId = 0, bdAddr = '', unit: index = 0, temperature, deltaUV = temperature === -1 ? 0 : 32767, ...values } = dest;
  const target = destType === 'group' ? { isGroup: true, controlId: groupId, index: 0 } : { isGroup: false, controlId: bdAddr, index };
  return { ...values, ...target, ...kindOf(dest), temperature, deltaUv: deltaUV };
}

/** All targets of a recorded key. The delay between two scenes is only stored in the panel. */
export const targetsOf = (dests: readonly ButtonCmdDest[]): ButtonTargetItem[] => dests.map((dest, sort) => (
  dest.destType === 'scene' ? { apperanceType: 'scene', sceneId: Number(dest.sceneId), name: '', delayTime: 0, sort } : targetOf(dest)
));

const placeOf = (btAddr: string, index: number) => ({ homeUid: AppGlobals.UUID, bdAddr: btAddr, index, action: 'normal' });

/** The names of a panel's buttons by record index; undefined if they can't be loaded. */
export async function readButtonNames(btAddr: string): Promise<string[] | undefined> {
  if (isDemo()) return demoButtonNames(btAddr);
  const names = [...AppGlobals.SAVE_BUTTON_NAME];
  if (isVisitor()) return names;
  const { error, deviceButtons = [] } = await DeviceButtonService.getDeviceButtonList(btAddr, AppGlobals.UUID);
  if (error) return undefined;
  for (const { index, name } of deviceButtons) names[index] = name;
  // The server may not have the latest names from this phone yet.
  for (const record of openRecords(AppGlobals.UUID)) {
    if ('index' in record && record.bdAddr === btAddr && record.button.name) names[record.index] = record.button.name;
  }
  return names;
}

/** Resolves with the server's error message, if any. */
export async function saveButtonName(btAddr: string, index: number, name: string): Promise<string | undefined> {
  if (isDemo()) return keepDemoButtonName(btAddr, index, name);
  const { error } = await DeviceButtonService.updateDeviceButton(placeOf(btAddr, index), { name });
  return error ?? undefined;
}

/** Like `saveButtonName`, for a key that already has its function. If the server doesn't answer, the name is saved later. */
export const keepButtonName = async (btAddr: string, index: number, name: string): Promise<string | undefined> =>
  (isDemo() ? keepDemoButtonName(btAddr, index, name) : keepRecord({ bdAddr: btAddr, index, button: { name } }));

/** Records what a button does, without waiting for the server. If it refuses, the user is shown why. */
export function keepButton(btAddr: string, index: number, func: number, dests: ButtonCmdDest[], name?: string): void {
  const button = { cmds: [{ dests, function: func }], actionTime: 0 };
  void keepRecord({ bdAddr: btAddr, index, button: name === undefined ? button : { ...button, name } })
    .then(refusal => refusal !== undefined && toastShort(refusal));
}
