import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import type { AdvancedSceneAction, AdvancedSceneEntry } from '../../core/types/gateway';
import { BleUtil } from '../../mesh/BleUtil';

/** The patterns of dynamic scenes, and how to read the settings back from a stored scene. */

export const {
  ADVANCE_MODEL_ID1: CUSTOMIZE, ADVANCE_MODEL_ID2: SWITCH_RACE_ONE_WAY, ADVANCE_MODEL_ID3: LEVEL_RACE_ONE_WAY, ADVANCE_MODEL_ID4: WHITE_RACE,
  ADVANCE_MODEL_ID5: SWITCH_RACE, ADVANCE_MODEL_ID6: LEVEL_RACE, ADVANCE_MODEL_ID7: LEVEL_BREATH, ADVANCE_MODEL_ID8: WHITE_BREATH,
  ADVANCE_MODEL_ID9: WHITE_GRADIENT, ADVANCE_MODEL_ID10: CHASE, ADVANCE_MODEL_ID11: COLOUR_CHANGE, ADVANCE_MODEL_ID12: LEVEL_SHOW,
  ADVANCE_MODEL_ID13: WHITE_SHOW, ADVANCE_MODEL_ID14: FUSION, ADVANCE_MODEL_ID15: PLAIN_RACE, ADVANCE_MODEL_ID16: PLAIN_BREATH,
  ADVANCE_MODEL_ID17: PLAIN_SHOW, ADVANCE_MODEL_ID18: RHYTHM_DEMO,
} = AdvanceSceneConstants;

export interface ModelSettings {
  /** In milliseconds: from one lamp to the next, or the time that a lamp takes to change. */
  time: number;
  /** In percent. */
  level: number;
  isWarm: boolean;
  /** Index in `colourLoops`. */
  colours: number;
  /** Number of repetitions; 0 repeats until stopped. */
  cycles: number;
}

export type Pass = Pick<AdvancedSceneEntry, 'actionRoundEndTime'> & { actions: AdvancedSceneAction[] };

/** Colour loops that run in the lamp itself, and the number of changes until the first colour returns. */
export const colourLoops = [{ name: 'cct', changes: 2 }, { name: 'rgb', changes: 3 }, { name: 'rgbcw', changes: 6 }] as const;

/** The gateway's value for "forever", for repetitions and for the length of a pass. */
export const ENDLESS = 2147483647;

const FADE_MS = 1000;
const RHYTHM_DEMO_MS = 30_000;
const WARM = 0;
const COOL = 65535;

const fadesInTime: readonly number[] = [LEVEL_BREATH, WHITE_BREATH, WHITE_GRADIENT, CHASE, COLOUR_CHANGE, PLAIN_BREATH];

type Value = [action: string, ...parameter: number[]];

const ON: Value = ['onoff', 1];
const OFF: Value = ['onoff', 0];

/** What the gateway does in one pass. `places` are the lamps and groups, in order. */
export function passOf(model: number, places: readonly Pick<AdvancedSceneAction, 'type' | 'target'>[], { time, level, isWarm, colours, cycles }: ModelSettings): Pass {
  const transitionTime = fadesInTime.includes(model) ? time : FADE_MS;
  const at = (ms: number, { type, target }: (typeof places)[number], [action, ...parameter]: Value): AdvancedSceneAction =>
    ({ time: ms, type, target, action, parameter, transitionTime });
  const all = (ms: number, value: Value) => places.map(place => at(ms, place, value));
  const forth = (valueOf: (k: number) => Value) => places.map((place, k) => at(k * time, place, valueOf(k)));
  const back = (value: Value) => places.map((place, k) => at((2 * places.length - 1 - k) * time, place, value)).reverse();
  const pass = (actionRoundEndTime: number, ...parts: AdvancedSceneAction[][]): Pass => ({ actions: parts.flat(), actionRoundEndTime });

  const there = (places.length - 1) * time;
  const thereAndBack = (2 * places.length - 1) * time;
  const chosen = BleUtil.qxPercent2Level(level);
  const white = (temperature: number, raw = chosen): Value => ['ctl', raw, temperature, 0];
  const grey = (raw = chosen): Value => ['level', raw, 0];
  const tone = isWarm ? WARM : COOL;
  /** Level of the k-th lamp, rising evenly along the row; `from` is in percent. */
  const share = (k: number, from: number) => BleUtil.qxPercent2Level(k ? Math.trunc(from + k * (90 / (places.length - 1))) : from);
  const oneWay = (valueOf: (k: number) => Value) => pass(there + 4000, forth(valueOf), all(there + 2000, OFF));

  switch (model) {
    case SWITCH_RACE_ONE_WAY: return oneWay(() => ON);
    case LEVEL_RACE_ONE_WAY: return oneWay(() => white(tone));
    case LEVEL_SHOW: return oneWay(k => white(tone, share(k, 10)));
    case WHITE_SHOW: return oneWay(k => white(share(k, 0)));
    case PLAIN_SHOW: return oneWay(k => grey(share(k, 10)));
    case WHITE_RACE: return pass(thereAndBack + 4000, forth(() => white(COOL)), back(white(WARM)), all(thereAndBack + 2000, OFF));
    case SWITCH_RACE: return pass(thereAndBack + 2000, forth(() => ON), back(OFF));
    case LEVEL_RACE: return pass(thereAndBack + 3000, forth(() => white(tone)), back(OFF));
    case PLAIN_RACE: return pass(thereAndBack + 2000, forth(() => grey()), back(grey()), all(thereAndBack, OFF));
    case LEVEL_BREATH: return pass(2 * time, all(0, white(tone)), all(time, OFF));
    case WHITE_BREATH: return pass(4 * time, all(0, white(WARM)), all(time, OFF), all(2 * time, white(COOL)), all(3 * time, OFF));
    case PLAIN_BREATH: return pass(4 * time, all(0, grey()), all(time, OFF), all(2 * time, grey()), all(3 * time, OFF));
    case WHITE_GRADIENT: return pass(3 * time + 1000, all(0, white(WARM)), all(time, white(COOL)), all(2 * time, OFF));
    case CHASE: return pass((places.length + 1) * time + 2000, places.flatMap((place, k) => [
      at((k + 1) * time, place, white(k % 2 ? COOL : WARM)), at((k + 2) * time, place, OFF),
    ]));
    case COLOUR_CHANGE: {
      const end = colourLoops[colours].changes * time * cycles;
      return pass(cycles ? end + time : ENDLESS, places.flatMap(place => [at(0, place, ['loopLumeno', colours]), ...(cycles ? [at(end, place, OFF)] : [])]));
    }
    case RHYTHM_DEMO: return pass(RHYTHM_DEMO_MS + 3 * FADE_MS, all(0, ['dynamicFast']), all(RHYTHM_DEMO_MS + FADE_MS, OFF));
    default: return pass(0);
  }
}

/** Actions that the user has timed individually. */
export function customPass(actions: AdvancedSceneAction[]): Pass {
  const end = Math.max(0, ...actions.map(({ time, transitionTime }) => time + transitionTime));
  return { actions, actionRoundEndTime: end < 1000 ? 1000 : end + 1000 };
}

/** Number of actions per lamp, for patterns where only the first one holds the settings. */
const actionsEach: Partial<Record<number, number>> = {
  [SWITCH_RACE_ONE_WAY]: 2, [LEVEL_RACE_ONE_WAY]: 2, [WHITE_RACE]: 3, [SWITCH_RACE]: 2, [LEVEL_RACE]: 2, [LEVEL_BREATH]: 2, [WHITE_BREATH]: 4,
  [WHITE_GRADIENT]: 3, [LEVEL_SHOW]: 2, [WHITE_SHOW]: 2, [PLAIN_RACE]: 3, [PLAIN_BREATH]: 4, [PLAIN_SHOW]: 2, [RHYTHM_DEMO]: 2,
};

/** The first action of each lamp, in order, and the settings that all lamps share. */
export function readPass({ appMode = CUSTOMIZE, appTime = 0, appTemperature, actionLoopCounter, actions }: AdvancedSceneEntry): ModelSettings & { firsts: AdvancedSceneAction[] } {
  const all = actions ?? [];
  const firsts = all.slice(0, Math.trunc(all.length / (actionsEach[appMode] ?? 1))).filter(({ action }) => (
    appMode === CHASE ? action === 'ctl' : appMode !== COLOUR_CHANGE || action === 'loopLumeno'
  ));
  const lit = firsts.findLast(({ action }) => ['level', 'ctl', 'hsl'].includes(action));
  const loop = firsts.find(({ action }) => action === 'loopLumeno');
  return {
    firsts, time: appTime, isWarm: appTemperature === 1, cycles: actionLoopCounter < 100 ? actionLoopCounter : 0,
    level: lit ? BleUtil.qxLevel2Percent(lit.parameter[0] & 0xffff) : 100,
    colours: loop && colourLoops[loop.parameter[0]] ? loop.parameter[0] : 0,
  };
}
