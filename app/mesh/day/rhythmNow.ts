import { AppGlobals } from '../../core/AppGlobals';
import type { RhythmPoint } from '../../core/types/cloud';
import { BleUtil } from '../BleUtil';
import { type RhythmValues, VendorLumeno } from './sunAndRhythm';

/** Where a daylight rhythm stands at a moment of the day. */

export type RhythmNode = Pick<RhythmPoint, 'key' | 'level' | 'temp' | 'time'>;

/** The sun's times need the home's position. */
export const hasPosition = (): boolean => AppGlobals.LATITUDE !== 0 && AppGlobals.LONGITUDE !== 0;

/** Hours east of UTC; some zones have a half. */
export const zoneHours = (now = new Date()): number => -now.getTimezoneOffset() / 60;

/** Minutes after midnight of "H:MM", or undefined for a node that follows the sun. */
export function minuteOfDay(time: string | number | undefined): number | undefined {
  const [hour, minute] = String(time || '').split(':').map(Number);
  return Number.isInteger(hour) && Number.isInteger(minute) ? 60 * hour + minute : undefined;
}

const rawLevel = (percent: number): number => BleUtil.percent2Level(Math.trunc(percent)) & 0xffff;

/** What a lamp with these nodes shows now; a rhythm needs all six of them. */
export function rhythmNow(longitude: number, latitude: number, nodes: readonly RhythmNode[]): RhythmValues | undefined {
  if (nodes.length < 6) return undefined;
  const now = new Date();
  const sorted = [...nodes].sort(BleUtil.dataKeySort);
  // The curve is calculated two minutes ahead of the nodes.
  const minutes = Array.from({ length: 6 }, (_, i) => {
    const minute = minuteOfDay(sorted[i]?.time);
    return minute === undefined ? 0 : minute + 2;
  });
  const values = sorted.map(({ level, temp }) => ({ lightness: rawLevel(level), temperature: rawLevel(temp) }));
  const sun = VendorLumeno.lumenoSunRiseSet(longitude, latitude, zoneHours(now), now.getMonth() + 1, now.getDate());
  return VendorLumeno.lumenoCaclDynamic(minutes, values, 3600 * now.getHours() + 60 * now.getMinutes(), sun);
}
