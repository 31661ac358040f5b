import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import type { RhythmPoint } from '../../core/types/cloud';
import { BleUtil } from '../BleUtil';
import { isAtHome } from '../transport/transport';
import { type RhythmValues, VendorLumeno } from './sunAndRhythm';

/** The home's local time, and the state of a daylight rhythm at that time. */

export type RhythmNode = Pick<RhythmPoint, 'key' | 'level' | 'temp' | 'time'>;

/** Sun times need the home's position. */
export const hasPosition = (): boolean => AppGlobals.LATITUDE !== 0 && AppGlobals.LONGITUDE !== 0;

/** The phone's time zone in hours east of UTC; may be fractional. */
const phoneZone = (now = new Date()): number => -now.getTimezoneOffset() / 60;

/** UTC offset in the middle of each month. Zones that agree in all twelve have the same time all year. */
export function zonesOfYear(): string {
  const year = new Date().getFullYear();
  return Array.from({ length: 12 }, (_, month) => phoneZone(new Date(year, month, 15))).join();
}

const homeZones = () => ConfigStore.getValue(homeKey(AppGlobals.UUID, 'zone'));

/** Whether the phone is in the home's time zone. In another zone, the start of the home's daylight saving time is unknown. */
export const isInHomeZone = (): boolean => homeZones() === zonesOfYear();

/** The home's time zone, which its devices use. Away from home it is the zone that the phone had there. */
export function zoneHours(now = new Date()): number {
  const zones = isAtHome() || isInHomeZone() ? [] : String(homeZones()).split(',');
  // Earlier versions stored fewer months, which is not enough.
  return zones.length === 12 ? Number(zones[now.getMonth()]) : phoneZone(now);
}

/** How far the home's clocks are ahead of the phone's. */
const aheadSeconds = (now: Date): number => (zoneHours(now) - phoneZone(now)) * 3600;

/** The current time at the home. */
export function homeTime(): Date {
  const now = new Date();
  return new Date(now.getTime() + 1000 * aheadSeconds(now));
}

/** Next hh:mm at the home, in seconds since the epoch. Its gateway runs timers by the home's clock. */
export const nextAtHome = (hour: number, minute: number): number => BleUtil.getTimeStamp(hour, minute, homeTime()) - aheadSeconds(new Date());

/** Parses "H:MM" to minutes after midnight; undefined for a node that follows the sun. */
export function minuteOfDay(time: string | number | undefined): number | undefined {
  const [hour, minute] = String(time || '').split(':').map(Number);
  return Number.isInteger(hour) && Number.isInteger(minute) ? 60 * hour + minute : undefined;
}

const rawLevel = (percent: number): number => BleUtil.percent2Level(Math.trunc(percent)) & 0xffff;

/** What a lamp with these nodes shows now; undefined with fewer than six nodes. */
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
