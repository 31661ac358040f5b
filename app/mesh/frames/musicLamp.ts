import { frame, u8, u16 } from '../../core/frame';
import { VENDOR_OP_WELMORA } from './operations';
import { on, statusSetting } from './setting';

/** The music lamp, which has a vendor operation of its own. */

export const FAST_LED_GET = 0;
export const FAST_LED_SET = 1;
export const FAST_LED_RET = 2;
export const VOLUME_GET = 3;
export const VOLUME_SET = 4;
export const VOLUME_RET = 5;

export const builtInScene = frame([FAST_LED_SET], { scene: u8, unused: u16 });
/** 0 to 100. */
export const lampVolume = on(VENDOR_OP_WELMORA, statusSetting([VOLUME_GET, VOLUME_SET, VOLUME_RET], { volume: u8 }));
