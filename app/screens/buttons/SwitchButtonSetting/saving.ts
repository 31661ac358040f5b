import { setKeyRule } from '../../../commands/sceneDocument';
import { SwitchUtil } from '../../../commands/SwitchUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { hasGateway, isDemo, sameMeshCheck } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { GatewayScenes, KeyRule } from '../../../core/types/gateway';
import type { ButtonDeviceTarget } from '../../../core/types/vendor';
import { buttonsAround, keepButtonName, recordIndex } from '../../../home/configuration/buttonRecord';
import { keepDemoButton } from '../../../home/configuration/demoButtons';
import { LowPowerUtil } from '../../../home/configuration/LowPowerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { forgetRule, ruleIsTold } from '../../../home/scenes/keyRules';
import { btAddr2Str } from '../../../mesh/BleUtil/addresses';
import { quietly } from '../../../mesh/control/buttonWriting';
import { StorageUtil } from '../../../mesh/control/storedNames';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { hasPercent, needsTargets, runsScene } from '../functions';
import { reportsToGateway, isGatewayScene, NO_SCENE, parameterOf, type ButtonJob } from './button';
import { loopsOf } from './loops';
import { ruleOf, type Home, type Panel } from './stored';

/** A key of a panel or a sensor, and what it will do. */
interface Key {
  panel: Pick<Panel, 'btAddr'>;
  /** Counted from 0. */
  button: number;
  job: ButtonJob;
  home: Home;
}

interface Programmed extends Key {
  panel: Panel;
  name: string;
  /** The panel accepts the newer format. */
  isNew: boolean;
}

const { BTN_FUNC_KEY_ACTION } = AppGlobals;

/** Tells the gateway which of its scenes the button runs, if any. Undefined when it has not accepted that. */
async function changeRule({ panel: { btAddr }, button, job }: Key): Promise<{ gateway: GatewayScenes; takeBack: () => Promise<unknown> } | undefined> {
  const sceneId = runsScene(job.func) ? job.sceneId : NO_SCENE;
  let before: KeyRule | undefined;
  const gateway = await gatewayScenes.change(known => {
    // The scene may have been deleted since the page opened.
    if (isGatewayScene(sceneId) && !known.advancedScene.some(({ id }) => id === sceneId)) return undefined;
    before = ruleOf({ gateway: known }, btAddr, button);
    return setKeyRule(known, btAddr, button, sceneId, job.func === BTN_FUNC_KEY_ACTION ? 'next' : 'toggle');
  });
  if (gateway) ruleIsTold(AppGlobals.UUID, { mac: btAddr2Str(btAddr)!, key: button });
  return gateway && { gateway, takeBack: () => gatewayScenes.change(known => setKeyRule(known, btAddr, button, before?.sceneID ?? NO_SCENE, before?.func)) };
}

function keepInDemo({ panel: { btAddr }, button, job, home }: Programmed): void {
  const { func, targets, sceneId, percent, sceneAuto, isClick, isLongClick } = job;
  const value = parameterOf(job, loopsOf(job, home.targets));
  keepDemoButton(btAddr, {
    key: button + 1, btn: button, func, controlData: [...targets], scene: runsScene(func) ? sceneId : value, per: hasPercent(func) ? percent : value, sceneAuto, isClick, isLongClick,
  });
  toastShort(MessageCatalog.t('toast28'));
}

/**
 * Programs the device with `tell` and stores the key's rule on the gateway, or does neither. Resolves with the updated home,
 * or with undefined if it failed and the user was told why.
 */
export async function withRule(key: Key, tell: () => Promise<boolean | undefined>): Promise<Home | undefined> {
  const { panel: { btAddr }, button, job, home } = key;
  const isSameMesh = sameMeshCheck();
  const homeUid = AppGlobals.UUID;
  const rule = ruleOf(home, btAddr, button);
  const mayHaveRule = hasGateway() && (!home.gateway || !!rule);
  const concernsGateway = mayHaveRule || (reportsToGateway(job) && (hasGateway() || isGatewayScene(job.sceneId)));
  const told = concernsGateway ? await changeRule(key) : undefined;
  if (AppGlobals.UUID !== homeUid) return undefined;
  // A button that acts itself needn't wait for the gateway. Nor does it matter if a gateway without a rule for it doesn't answer.
  if (!told && reportsToGateway(job) && (mayHaveRule || isGatewayScene(job.sceneId))) return void refuse('toast29');
  if (!(await tell())) {
    if (isSameMesh()) await told?.takeBack();
    return undefined;
  }
  // The gateway still has its scene for the button, which is ignored from now on.
  if (!told && rule) forgetRule(homeUid, rule);
  return { ...home, gateway: told?.gateway ?? home.gateway };
}

/** Resolves with the updated home, or with undefined if it failed and the user was told why. */
export async function program(programmed: Programmed): Promise<Home | undefined> {
  const { panel: { btAddr, pid, cid }, button, name, job, home, isNew } = programmed;
  if (isDemo()) {
    keepInDemo(programmed);
    return home;
  }
  const isSameMesh = sameMeshCheck();
  const targets = needsTargets(job.func) ? [...job.targets] : [];
  const parameter = parameterOf(job, loopsOf(job, home.targets));
  const setButton = () => withRule(programmed, () => (
    MeshUtil.buttonSetting(btAddr, pid, targets, button, job.func, parameter, name, isNew, job.sceneAuto, job.isClick, job.isLongClick)
  ));
  const around = targets.length ? buttonsAround(button, pid, cid) : [];
  if (!around.length) return setButton();
  // Shows a success only once all five buttons are set.
  const known = await quietly(btAddr, async () => {
    const updated = await setButton();
    return updated && (await setHiddenButtons(btAddr, around, targets as ButtonDeviceTarget[], isSameMesh)) ? updated : undefined;
  });
  if (known) toastShort(MessageCatalog.t('toast28'));
  return known;
}

/** Resolves with false if the remote hasn't accepted them all, after the user was told why. */
async function setHiddenButtons(btAddr: string, around: ReturnType<typeof buttonsAround>, targets: ButtonDeviceTarget[], isSameMesh: () => boolean): Promise<boolean> {
  for (const [hidden, func, step] of around) {
    const isTaken = isSameMesh() && await LowPowerUtil.setLowerButton123(btAddr, hidden, targets, func, step);
    if (isTaken === undefined && isSameMesh()) refuse('toast29');
    if (!isTaken) return false;
  }
  return true;
}

/** Saves a button's name, also on the panel if that shows names. `names` are those of all buttons, if known. False if the name was not accepted. */
export async function saveName({ btAddr, pid, cid }: Panel, button: number, name: string, hasScreenText: boolean, names?: readonly string[]): Promise<boolean> {
  if (!name || !(await HttpUtil.hasNetwork())) return false;
  if (!isDemo()) {
    if (hasScreenText) SwitchUtil.setSwitchScreenTxt(btAddr, button, name);
    const hasDrawnNames = SwitchLayoutConst.getSwitchLayout(pid, cid) === SwitchLayoutConst.SWITCH_LAYOUT_WITH_SCREEN;
    // Neighbouring buttons lose their names on the panel unless those are sent too.
    if (hasDrawnNames && names) await SwitchUtil.changeSwBtnName(btAddr, button, Object.assign([...names], { [button]: name }));
    else if (hasDrawnNames) refuse('check_net');
  }
  const index = recordIndex(button, pid, cid);
  const refusal = name === names?.[index] ? undefined : await keepButtonName(btAddr, index, name);
  if (refusal) toastShort(refusal);
  StorageUtil.updateSwitchBtnName(btAddr, button, name);
  return !refusal;
}
