import { AppGlobals } from '../../core/AppGlobals';

/**
 * Whether a slider or colour wheel that is still moving may send now: not with its first movement,
 * then once in every `DELAY_SEND_DATA`. Whoever ends the gesture sets `LAST_TOUCH_TIME` back to 0.
 */
export function isSend(): boolean {
  const now = Date.now();
  const isArmed = AppGlobals.LAST_TOUCH_TIME > 0;
  if (isArmed && now - AppGlobals.LAST_TOUCH_TIME <= AppGlobals.DELAY_SEND_DATA) return false;
  AppGlobals.LAST_TOUCH_TIME = now;
  return isArmed;
}
