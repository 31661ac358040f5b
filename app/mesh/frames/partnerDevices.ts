import { f32, frame, list, u8, u16 } from '../../core/frame';
import * as Op from './lampOperations';
import { statusSetting } from './setting';

/** Settings of other makers' lamps and panels, on the maker's own vendor operation 5. */

/** `mode`: auto, day or night. */
export const tesmireMode = statusSetting([Op.TESMIRE_MODE_GET, Op.TESMIRE_MODE_SET, Op.TESMIRE_MODE_STATUS], { mode: u8 });
/** How a lamp's colour temperature follows the day. */
export const rhythmicMode = statusSetting([Op.RHYTHMIC_MODE_GET, Op.RHYTHMIC_MODE_SET, Op.RHYTHMIC_MODE_RET], { mode: u8 });

/** Illuminance that a desk lamp measures. The write carries no value. */
export const korrantLux = statusSetting([Op.KORRANT_LUX_GET, Op.KORRANT_LUX_SET, Op.KORRANT_LUX_RET], { unused: u16, lux: u16 }, {});
export const korrantSceneMode = frame([Op.KORRANT_SCENE_MODE_SET], { mode: u8 });

/** One byte per key: 0 while it follows automatic control. */
export const kestovaKeys = statusSetting([Op.KESTOVA_KEY_GET, Op.KESTOVA_KEY_SET, Op.KESTOVA_KEY_RET], { keys: list(u8) });

export const panelRestart = frame([Op.FNPK_RESET_PANEL], {});
/** In degrees. */
export const panelLocation = frame([Op.FENNICK_LOCATION], { longitude: f32, latitude: f32 });
