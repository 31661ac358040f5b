import { frame, list, u16 } from '../../core/frame';

/** Light modes: effects built into a lamp. */

export const lightModeIds = {
  /** Get up in the morning. */
  LIGHT_MODE_ID1: 64,
  /** Good night. */
  LIGHT_MODE_ID2: 65,
  /** Warm and cold breathing. */
  LIGHT_MODE_ID3: 66,
  /** Cool and warm gradient. */
  LIGHT_MODE_ID4: 67,
  /** Cool breath. */
  LIGHT_MODE_ID5: 68,
  /** Warm breath. */
  LIGHT_MODE_ID6: 69,
  /** Colours jump. */
  LIGHT_MODE_ID7: 70,
  /** Colours fade into each other. */
  LIGHT_MODE_ID8: 71,
  /** Night light. */
  LIGHT_MODE_ID9: 72,
  /** Romantic. */
  LIGHT_MODE_ID10: 73,
} as const;

/** The light mode with which buttons demonstrate the daylight rhythm. */
export const RHYTHM_DEMONSTRATION = lightModeIds.LIGHT_MODE_ID9;

/** One step of a programme that the app stores in a lamp. */
export interface LightModeStep {
  func: number;
  value: number[];
  transitionTime: number;
  waitTime: number;
}

/** Numbers of the stored configurations that make up a programme. */
export const lightModeMix = frame([], { configurations: list(u16) });
