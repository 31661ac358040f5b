import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import type { RhythmPoint } from '../../core/types/cloud';
import { BleUtil } from '../BleUtil';
import { isAtHome } from '../road/road';
import { type RhythmValues, VendorLumeno } from './sunAndRhythm';

/** Where a daylight rhythm stands at a moment of the day. */

export type RhythmNode = Pick<RhythmPoint, 'key' | 'level' | 'temp' | 'time'>;

/** The sun's times need the home's position. */
export const hasPosition = (): boolean => AppGlobals.LATITUDE !== 0 && AppGlobals.LONGITUDE !== 0;

/** Where the phone is, in hours east of UTC; some zones have a half. */
const phoneZone = (now = new Date()): number => -now.getTimezoneOffset() / 60;

/** In the middle of each month: places that agree in all of them have the same time all the year. */
export function zonesOfYear(): string {
  const year = new Date().getFullYear();
  return Array.from({ length: 12 }, (_, month) => phoneZone(new Date(year, month, 15))).join();
}

const homeZones = () => ConfigStore.getValue(homeKey(AppGlobals.UUID, 'zone'));

/** The phone's time is that of the home. In another zone nobody knows on which day summer time begins there. */
export const isInHomeZone = (): boolean => homeZones() === zonesOfYear();

/** Where the home is, by which its devices run. From afar it is what the phone had there. */
export function zoneHours(now = new Date()): number {
  const zones = isAtHome() || isInHomeZone() ? [] : String(homeZones()).split(',');
  // Earlier versions stored fewer, which say too little.
  return zones.length === 12 ? Number(zones[now.getMonth()]) : phoneZone(now);
}

/** How far the clocks of the home are ahead of the phone's. */
const aheadSeconds = (now: Date): number => (zoneHours(now) - phoneZone(now)) * 3600;

/** What the clocks of the home show. */
export function homeTime(): Date {
  const now = new Date();
  return new Date(now.getTime() + 1000 * aheadSeconds(now));
}

/** Seconds since the epoch of the next hh:mm at the home, by whose clock its gateway runs timers. */
export const nextAtHome = (hour: number, minute: number): number => BleUtil.getTimeStamp(hour, minute, homeTime()) - aheadSeconds(new Date());

/** Minutes after midnight of "H:MM", or undefined for a node that follows the sun. */
export function minuteOfDay(time: string | number | undefined): number | undefined {
  const [hour, minute] = String(time || '').split(':').map(Number);
  return Number.isInteger(hour) && Number.isInteger(minute) ? 60 * hour + minute : undefined;
}

const rawLevel = (percent: number): number => BleUtil.percent2Level(Math.trunc(percent)) & 0xffff;

/** What a lamp with these nodes shows now; a rhythm needs all six of them. */
export function rhythmNow(longitude: number, latitude: number, nodes: readonly RhythmNode[]): RhythmValues | undefined {
  if (nodes.length < 6) return undefined;
  const now = homeTime();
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
