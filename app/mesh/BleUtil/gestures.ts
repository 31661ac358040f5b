import { AppGlobals } from '../../core/AppGlobals';

/** 0 while the slider is still moving, 1 on release or for a single tap. */
export type Gesture = 0 | 1;

/**
 * Throttles a slider or colour wheel. While it moves, the first movement is skipped, then one send is allowed per
 * `DELAY_SEND_DATA`. A release is always sent and ends the gesture.
 */
export function isSend(type: Gesture = 0): boolean {
  if (type === 1) {
    AppGlobals.LAST_TOUCH_TIME = 0;
    return true;
  }
  const now = Date.now();
  const isArmed = AppGlobals.LAST_TOUCH_TIME > 0;
  if (isArmed && now - AppGlobals.LAST_TOUCH_TIME <= AppGlobals.DELAY_SEND_DATA) return false;
  AppGlobals.LAST_TOUCH_TIME = now;
  return isArmed;
}
