import { MessageCatalog } from '../../../core/MessageCatalog';
import { ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import type { LoopChoice } from '../Loop/Loop';

/** Codes that a scene stores in place of a fade time in milliseconds to start a colour loop. */
export const sceneLoops = {
  TRANSITION_TIME_LOOP_CCT: -2,
  TRANSITION_TIME_LOOP_RGB: -3,
  TRANSITION_TIME_LOOP_RGBCW: -4,
  // newer firmware has them as themes
  TRANSITION_TIME_LOOP67: -189,
  TRANSITION_TIME_LOOP70: -186,
  TRANSITION_TIME_LOOP71: -185,
} as const;

const { TRANSITION_TIME_LOOP_CCT, TRANSITION_TIME_LOOP_RGB, TRANSITION_TIME_LOOP_RGBCW, TRANSITION_TIME_LOOP67, TRANSITION_TIME_LOOP70, TRANSITION_TIME_LOOP71 } = sceneLoops;

/** For choice 1 and up: the code for older firmware, and the code of the theme. */
const codes = [
  [TRANSITION_TIME_LOOP_CCT, TRANSITION_TIME_LOOP67],
  [TRANSITION_TIME_LOOP_RGB, TRANSITION_TIME_LOOP70],
  [TRANSITION_TIME_LOOP_RGBCW, TRANSITION_TIME_LOOP71],
] as const;

/** The loop choice of a stored code, 0 if it is a real time. The cloud may return the codes as unsigned numbers. */
export const loopOf = (time: number): number => 1 + codes.findIndex(forms => (forms as readonly number[]).includes(time | 0));

export function loopChoices(chosen: number, version: number): (LoopChoice & { time: number })[] {
  const form = version > ProfileVerUtil.THEME_MODE_PROFILE_VERSION ? 1 : 0;
  const names = [MessageCatalog.t('nothing'), 'CCT', 'RGB', 'RGBCW'];
  return names.map((name, key) => ({ key, name, time: key ? codes[key - 1][form] : 0, isChecked: key === chosen }));
}
