import { AppGlobals } from '../../../core/AppGlobals';
import { vendorNumbers } from '../../../core/AppGlobals/protocol';
import { hasGateway, isDemo } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { GatewayScenes, KeyRule } from '../../../core/types/gateway';
import type { ButtonSetting, ButtonTargetItem } from '../../../core/types/vendor';
import { isForgotten } from '../../../home/scenes/keyRules';
import { btAddr2Str } from '../../../mesh/BleUtil/addresses';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { NO_ADDRESS } from '../../../mesh/frames/buttonTable';
import { keyOf, type Target } from '../../choice/targets';
import { hasPercent, needsTargets, runsScene } from '../functions';
import { controllerOf, isGatewayScene, mayLoop, NO_SCENE, noJob, type ButtonJob } from './button';

/** Converts what a panel has stored for a button into what the user sees. */

export interface Panel {
  btAddr: string;
  pid: number;
  cid: number;
}

/** What a button can control in the home. Each part is undefined until it is loaded. */
export interface Home {
  /** By `keyOf`. */
  targets?: ReadonlyMap<string, Target>;
  /** Scenes that are stored in the devices. */
  scenes?: readonly { sceneId: number; name: string }[];
  gateway?: GatewayScenes;
}

/** All scenes that a button can run. */
export const scenesOf = ({ scenes = [], gateway }: Home): { sceneId: number; name: string }[] => [
  ...scenes, ...(gateway?.advancedScene ?? []).filter(({ id }) => isGatewayScene(id)).map(({ id, name }) => ({ sceneId: id, name })),
];

export const sceneName = (home: Home, id: number): string => scenesOf(home).find(({ sceneId }) => sceneId === id)?.name ?? MessageCatalog.t('button_setting4') + id;

/** The two scenes that every home has cannot be chosen. */
const FIXED_SCENES = 2;
/** True while the scenes aren't loaded, as the page of scenes then requests them again. */
export const hasScenesToChoose = (home: Home): boolean => !home.scenes || scenesOf(home).length > FIXED_SCENES;

/** Which scene of the gateway the button runs, and how. */
export function ruleOf({ gateway }: Home, btAddr: string, button: number): KeyRule | undefined {
  const rule = gateway?.devices.find(({ mac, key }) => mac === btAddr2Str(btAddr) && key === button);
  return rule && !isForgotten(rule) ? rule : undefined;
}

const {
  BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_CUSTOM, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_SCENE, BTN_FUNC_CURTAIN_STOP,
  BTN_FUNC_TEMPERATURE_TOGGLE, BTN_FUNC_KEY_ACTION, BTN_FUNC_HUE_TOGGLE, BTN_FUNC_NO_USE, BTN_FUNC_CURTAIN_ANGLE, BTN_FUNC_RHYTHM_MODE, CURTAIN_TYPE,
} = AppGlobals;

/** Older panels have their own function numbers. */
const ofOldPanel: Record<number, number | undefined> = {
  7: BTN_FUNC_ON, 14: BTN_FUNC_ON, 21: BTN_FUNC_ON,
  8: BTN_FUNC_OFF, 15: BTN_FUNC_OFF,
  9: BTN_FUNC_ONOFF_TOGGLE, 10: BTN_FUNC_ONOFF_TOGGLE, 16: BTN_FUNC_ONOFF_TOGGLE, 22: BTN_FUNC_ONOFF_TOGGLE,
  12: BTN_FUNC_CURTAIN_STOP, 13: BTN_FUNC_TEMPERATURE_TOGGLE, 17: BTN_FUNC_CUSTOM, 18: BTN_FUNC_LEVEL_TOGGLE, 24: BTN_FUNC_HUE_TOGGLE,
  19: BTN_FUNC_SCENE, 20: BTN_FUNC_SCENE, 27: BTN_FUNC_SCENE, 28: BTN_FUNC_SCENE,
};
const oldLoops = [21, 22];

/** Converts a setting to the format of newer panels. */
function toNewFormat(stored: ButtonSetting): ButtonSetting {
  if (stored.opcode !== vendorNumbers.LUMENO_SUBOP_RET_BTNFUNC) return stored;
  if (stored.controlData?.some(target => 'controlId' in target && target.controlId === NO_ADDRESS)) {
    return { ...stored, func: BTN_FUNC_NO_USE, scene: NO_SCENE };
  }
  const func = ofOldPanel[stored.func] ?? stored.func;
  return { ...stored, func, scene: runsScene(func) || oldLoops.includes(stored.func) ? stored.scene : noJob.loop };
}

/** The target as the home knows it now; none if it was deleted. */
function known(target: ButtonTargetItem, { targets, scenes }: Home): ButtonTargetItem[] {
  if ('sceneId' in target) {
    const scene = scenes?.find(({ sceneId }) => sceneId === target.sceneId);
    return scene ? [{ ...target, name: scene.name }] : scenes ? [] : [target];
  }
  const found = targets!.get(keyOf({ ...target, apperanceType: undefined }));
  if (!found) return [];
  const { apperanceType, name, pid, cid } = found;
  // Only a lamp with colours has an offset to its white.
  return [{ ...target, isHsl: target.isHsl || !!target.deltaUv, apperanceType, name, pid, cid }];
}

function devicesJob(stored: ButtonSetting, home: Home): ButtonJob | undefined {
  if (!home.targets) return undefined;
  // The second unit of a curtain is its angle.
  const curtainOf = (target: ButtonTargetItem) => {
    const curtain = 'controlId' in target && !target.isGroup && target.index > 0 ? home.targets!.get(keyOf({ ...target, index: 0, apperanceType: undefined })) : undefined;
    return curtain?.apperanceType === CURTAIN_TYPE ? { ...target, index: 0 } : undefined;
  };
  const told = stored.controlData ?? [];
  const isAngle = stored.func !== BTN_FUNC_CUSTOM && told.some(curtainOf);
  const func = isAngle ? BTN_FUNC_CURTAIN_ANGLE : stored.func;
  const targets = told.flatMap(target => known((isAngle && curtainOf(target)) || target, home));
  const controller = controllerOf({ targets });
  return {
    ...noJob, func, targets, sceneAuto: !!stored.sceneAuto,
    loop: mayLoop(func) && !controller ? stored.scene : noJob.loop,
    percent: hasPercent(func) ? stored.per : noJob.percent,
    ...(controller && { track: stored.per, trackName: home.targets.get(keyOf({ controlId: controller.controlId, index: stored.per + 1 }))?.name ?? '' }),
  };
}

function sceneJob({ btAddr }: Panel, { func, btn, scene, sceneAuto = false, isClick = false, isLongClick = false }: ButtonSetting, home: Home): ButtonJob {
  const press = isClick || isLongClick ? { isClick, isLongClick } : {};
  // In the virtual home, keys aren't updated when a scene is deleted.
  const isGone = isDemo() && home.scenes?.every(({ sceneId }) => sceneId !== scene);
  const job = { ...noJob, func, sceneId: isGone ? NO_SCENE : scene, sceneAuto, ...press };
  if (func !== BTN_FUNC_KEY_ACTION && !isGatewayScene(scene)) return job;
  // The panel only reports the press. The gateway's rule says what runs.
  const rule = ruleOf(home, btAddr, btn);
  if (rule) return { ...job, func: rule.func === 'next' ? BTN_FUNC_KEY_ACTION : BTN_FUNC_SCENE, sceneId: rule.sceneID };
  return (home.gateway || !hasGateway()) && func === BTN_FUNC_KEY_ACTION ? { ...job, func: BTN_FUNC_NO_USE } : job;
}

/** A button that was never configured switches the panel's load with the same number. */
function ownLoad({ btAddr, pid, cid }: Panel, button: number, { targets }: Home): ButtonJob | undefined {
  if (!DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid) && !DeviceFunctionByPidCidUtil.isKestova(pid, cid)) return noJob;
  const own: ButtonTargetItem = { controlId: btAddr, index: button, isGroup: false };
  const found = targets && known(own, { targets });
  return found && (found.length ? { ...noJob, func: BTN_FUNC_ONOFF_TOGGLE, targets: found } : noJob);
}

const printed: Readonly<Record<number, number | undefined>> = { 4: BTN_FUNC_RHYTHM_MODE, 5: BTN_FUNC_ONOFF_TOGGLE };

/** Some remotes have keys whose name and function are printed on them. Users can only choose what such a key controls. */
export const printedFunction = ({ pid, cid }: Panel, button: number): number | undefined =>
  (SwitchLayoutConst.getSwitchLayout(pid, cid) === SwitchLayoutConst.SWITCH6_LAYOUT1 ? printed[button] : undefined);

/** `button` counts from 0. Returns undefined while a list that is needed isn't loaded. */
export function jobOf(panel: Panel, button: number, stored: ButtonSetting | undefined, home: Home): ButtonJob | undefined {
  const setting = stored?.func ? toNewFormat(stored) : undefined;
  const func = printedFunction(panel, button);
  if (func && (!setting || setting.func === BTN_FUNC_NO_USE)) return { ...noJob, func };
  if (!setting) return ownLoad(panel, button, home);
  return needsTargets(setting.func) || setting.func === 0 ? devicesJob(setting, home) : sceneJob(panel, setting, home);
}
