import { f32, frame, list, u8, u16 } from '../../core/frame';
import { statusSetting } from './fields';

/** Settings of other makers' lamps and panels, on the maker's own vendor operation 5. */

/** Auto, day, night. */
export const tesmireMode = statusSetting([50, 51, 52], { mode: u8 });
/** How a lamp's colour temperature follows the day. */
export const rhythmicMode = statusSetting([86, 87, 88], { mode: u8 });

/** The light that a desk lamp measures. It is set without a value. */
export const korrantLux = statusSetting([93, 94, 95], { unused: u16, lux: u16 }, {});
export const korrantSceneMode = frame([92], { mode: u8 });

/** One byte for each key: 0 while it follows automatic control. */
export const kestovaKeys = statusSetting([145, 146, 147], { keys: list(u8) });

export const panelRestart = frame([54], {});
/** In degrees. */
export const panelLocation = frame([84], { longitude: f32, latitude: f32 });
