import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { AppGlobals } from '../../../core/AppGlobals';
import { choiceKindOf } from '../../../core/deviceKinds';
import type { MessageKey } from '../../../core/MessageCatalog';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../../core/types/vendor';
import { isSceneGone } from '../../../home/scenes/plainScenes';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { keyOf } from '../../choice/targets';
import { hasPercent, needsTargets, runsScene } from '../functions';

const {
  BTN_FUNC_ON, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_CUSTOM, BTN_FUNC_NO_USE, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_TEMPERATURE_TOGGLE, BTN_FUNC_HUE_TOGGLE,
  BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE, BTN_FUNC_CURTAIN_STOP, BTN_FUNC_CURTAIN_ANGLE, BTN_FUNC_RHYTHM_DEMO, BTN_FUNC_RHYTHM_MODE,
  CURTAIN_TYPE, SCENE_TYPE,
} = AppGlobals;

/** What one button does, as the user sees and changes it. */
export interface ButtonJob {
  /** A `BTN_FUNC_…` number; 0 while there is none. */
  func: number;
  targets: readonly ButtonTargetItem[];
  /** -1 for none. */
  sceneId: number;
  /** Lamps keep reacting to their sensors. */
  sceneAuto: boolean;
  /** The scene runs on a short press, on a long one, or on both. */
  isClick: boolean;
  isLongClick: boolean;
  percent: number;
  /** The colours that lamps run through once they are on. */
  loop: number;
  /** What a music controller plays; -1 leaves it to the controller. */
  track: number;
  trackName: string;
}

export const NO_SCENE = -1;
export const NO_LOOP = 3;
export const NO_TRACK = -1;
const FIRST_PERCENT = 10;

export const noJob: ButtonJob = {
  func: 0, targets: [], sceneId: NO_SCENE, sceneAuto: true, isClick: true, isLongClick: false, percent: FIRST_PERCENT, loop: NO_LOOP, track: NO_TRACK, trackName: '',
};

// what its targets are

export const isSceneTarget = (target: ButtonTargetItem): boolean => target.apperanceType === SCENE_TYPE;
const product = ({ pid = 0, cid = 0 }: Partial<ButtonDeviceTarget>) => [pid, cid] as const;
const isMusic = (target: ButtonTargetItem): boolean => DeviceFunctionByPidCidUtil.isLumenoMusicControler(...product(target as ButtonDeviceTarget));

/** The newer music controllers have several tracks to choose from. */
export const controllerOf = ({ targets }: Pick<ButtonJob, 'targets'>): ButtonDeviceTarget | undefined =>
  (targets as readonly ButtonDeviceTarget[]).find(target => DeviceFunctionByPidCidUtil.isLumenoMusicControlerNew(...product(target)));

export const ofKind = ({ targets }: Pick<ButtonJob, 'targets'>, kind: string) => targets.filter(({ apperanceType = '' }) => choiceKindOf(apperanceType) === kind);

const among = (...functions: number[]) => (func: number): boolean => functions.includes(func);
export const mayLoop = among(BTN_FUNC_ON, BTN_FUNC_ONOFF_TOGGLE);
const isForCurtains = among(BTN_FUNC_CURTAIN_STOP, BTN_FUNC_CURTAIN_ANGLE);
const isForLamps = among(BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_TEMPERATURE_TOGGLE, BTN_FUNC_HUE_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE);
const beginsAnew = among(BTN_FUNC_CUSTOM, BTN_FUNC_RHYTHM_DEMO, BTN_FUNC_RHYTHM_MODE);

/** Which of the two rows of devices a function has. */
export const takesLamps = (func: number): boolean => needsTargets(func) && !isForCurtains(func);
export const takesCurtains = (func: number): boolean => needsTargets(func) && !isForLamps(func) && !among(BTN_FUNC_RHYTHM_DEMO, BTN_FUNC_RHYTHM_MODE)(func);

// what the user changes

/** Targets are kept if the new function supports all of them. */
function keepsTargets({ func: before, targets }: ButtonJob, func: number): boolean {
  if (beginsAnew(func)) return false;
  if (isForCurtains(func)) return targets.every(({ apperanceType }) => apperanceType === CURTAIN_TYPE);
  if (isForLamps(func)) return targets.every(target => target.apperanceType !== CURTAIN_TYPE && !isSceneTarget(target) && !isMusic(target));
  return before !== BTN_FUNC_CUSTOM;
}

export function changeFunction(job: ButtonJob, func: number): ButtonJob {
  if (func === job.func) return job;
  // The kind of press can only be seen for a scene, so it is reset.
  const { percent, sceneId, track, trackName, isClick, isLongClick } = noJob;
  // The value that is stored for devices doesn't say how a scene should run.
  const sceneAuto = runsScene(func) && !runsScene(job.func) ? noJob.sceneAuto : job.sceneAuto;
  return { ...job, func, percent, sceneId, sceneAuto, track, trackName, isClick, isLongClick, targets: keepsTargets(job, func) ? job.targets : [] };
}

/** Applies the choice of a picker. A custom button keeps its targets of other kinds, but scenes beside devices only with `mixesScenes`. */
export function takeTargets(job: ButtonJob, chosen: readonly ButtonTargetItem[], kind: string, mixesScenes = false): ButtonJob {
  const known = new Set((chosen as readonly ButtonDeviceTarget[]).map(keyOf));
  const stays = (target: ButtonTargetItem) => choiceKindOf(target.apperanceType ?? '') !== kind && !known.has(keyOf(target as ButtonDeviceTarget))
    && (mixesScenes || (kind !== SCENE_TYPE && !isSceneTarget(target)));
  const kept = job.func === BTN_FUNC_CUSTOM ? job.targets.filter(stays) : [];
  const targets = [...chosen, ...kept];
  // Each controller has its own tracks.
  const isOther = controllerOf({ targets })?.controlId !== controllerOf(job)?.controlId;
  return { ...job, targets, sceneId: NO_SCENE, loop: NO_LOOP, ...(isOther && { track: NO_TRACK, trackName: '' }) };
}

/** Returns the same job if nothing differs, so that a picker that is only closed changes nothing. */
export const changeTo = (job: ButtonJob, part: Partial<ButtonJob>): ButtonJob =>
  ((Object.keys(part) as (keyof ButtonJob)[]).every(name => part[name] === job[name]) ? job : { ...job, ...part });

export const takeScene = (job: ButtonJob, sceneId: number): ButtonJob => ({ ...job, sceneId, targets: [], track: NO_TRACK, trackName: '' });

/** At least one of the two stays selected. */
export const pressOn = (job: ButtonJob, press: 'isClick' | 'isLongClick'): ButtonJob =>
  ({ ...job, [press]: job[press === 'isClick' ? 'isLongClick' : 'isClick'] ? !job[press] : true });

// what is sent

const MOST_TARGETS = 16;
const MOST_OWN_VALUES = 8;
const WHOLE = 65535;

/** Why the job can't be stored. */
export function faultOf({ func, targets, sceneId }: ButtonJob, hasScenes: boolean): MessageKey | undefined {
  if (runsScene(func)) return sceneId !== NO_SCENE && !isSceneGone(sceneId) ? undefined : hasScenes ? 'toast25' : 'toast22';
  if (!needsTargets(func)) return undefined;
  if (!targets.length) return 'toast24';
  if (func === BTN_FUNC_CUSTOM) return targets.length > MOST_OWN_VALUES ? 'choose_device_over_tips2' : undefined;
  return targets.length > MOST_TARGETS ? 'choose_device_over_tips1' : undefined;
}

/** The function's single parameter. `loops`: the loops that its lamps support. */
export function parameterOf(job: ButtonJob, loops: readonly { key: number }[]): number {
  const { func, sceneId, percent, loop, track } = job;
  if (!needsTargets(func)) return sceneId;
  if (hasPercent(func)) return Math.trunc((WHOLE * percent) / 100);
  if (controllerOf(job)) return track;
  return loops.some(({ key }) => key === loop) ? loop : NO_LOOP;
}

export const isGatewayScene = (sceneId: number): boolean => sceneId >= AdvanceSceneConstants.ADVANCE_SCENE_STATIC_ID_START;

/** Whether the button only reports to the gateway that it was pressed, and does nothing itself. */
export const reportsToGateway = ({ func, sceneId }: ButtonJob): boolean => func === BTN_FUNC_NO_USE || (runsScene(func) && isGatewayScene(sceneId));
