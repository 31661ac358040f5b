import { frame, u16 } from '../../core/frame';

/** What a lamp shows at one point of its daylight rhythm. */
export const astroPoint = frame([], { level: u16, temperature: u16, unused: u16 });
