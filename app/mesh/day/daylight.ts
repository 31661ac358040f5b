import { BleUtil } from '../BleUtil';
import { zoneHours } from './rhythmNow';
import { VendorLumeno } from './sunAndRhythm';

/** Colour temperatures of today's daylight in ten-minute slots, from an hour before sunrise to an hour after sunset. */
export interface Daylight {
  /** Number of the first slot, counted from midnight. */
  first: number;
  kelvin: readonly number[];
}

const SLOTS_IN_HOUR = 6;
const LAST_SLOT = 24 * SLOTS_IN_HOUR;
const [TEN, NOON, TWO] = [10, 12, 14].map(hour => hour * SLOTS_IN_HOUR);
const NIGHT = 1800;
const BRIGHTEST = 5500;
/** Lamps show colour temperature in steps of this many kelvin. */
const STEP = 50;

/** Linear interpolation between two colour temperatures. */
const between = (from: number, to: number, step: number, steps: number): number => from + Math.trunc(((to - from) * step) / steps);

function whiteAt(slot: number, rise: number, set: number): number {
  if (slot < rise || slot > set) return NIGHT;
  if (slot === set) return 2000;
  const [sinceRise, untilSet] = [slot - rise, set - slot];
  if (sinceRise <= 6) return between(2000, 3000, sinceRise, 6);
  if (sinceRise <= 12) return between(3000, 4000, sinceRise - 6, 6);
  if (slot < TEN) return between(4000, 5000, sinceRise - 12, TEN - rise - 12);
  if (slot <= NOON) return between(5000, BRIGHTEST, slot - TEN, NOON - TEN);
  if (slot <= TWO) return between(BRIGHTEST, 5000, slot - NOON, TWO - NOON);
  if (untilSet <= 6) return between(3000, 2000, 6 - untilSet, 6);
  if (untilSet <= 12) return between(4000, 3000, 12 - untilSet, 6);
  return between(5000, 4000, slot - TWO, set - 12 - TWO);
}

export function daylightBetween(sunRiseTime: number, sunSetTime: number): Daylight {
  const [rise, set] = [sunRiseTime, sunSetTime].map(minutes => Math.trunc(minutes / 10));
  const first = Math.max(rise - SLOTS_IN_HOUR, 0);
  const end = Math.min(set + SLOTS_IN_HOUR, LAST_SLOT);
  return { first, kelvin: Array.from({ length: Math.max(end - first, 0) }, (_, i) => whiteAt(first + i, rise, set)) };
}

export function initSunRiseSet(longitude: number, latitude: number, now = new Date()): Daylight {
  const { sunRiseTime, sunSetTime } = VendorLumeno.lumenoSunRiseSet(longitude, latitude, zoneHours(now), now.getMonth() + 1, now.getDate());
  return daylightBetween(sunRiseTime, sunSetTime);
}

/** Index of the slot with the lamp's colour temperature. Each value occurs twice, in the morning and in the afternoon; the slot nearer to `present` wins. */
export function placeInDay({ kelvin }: Daylight, shown: number, present: number): number {
  const isNearer = (index: number, than: number) => {
    const [off, before] = [index, than].map(one => Math.max(Math.abs(kelvin[one] - shown), STEP));
    return off < before || (off === before && Math.abs(index - present) < Math.abs(than - present));
  };
  return kelvin.reduce((nearest, _, index) => (isNearer(index, nearest) ? index : nearest), 0);
}

/** Slot index for a time of day; may lie before the first or after the last slot. */
export const placeOfTime = ({ first }: Daylight, time: Date): number => Math.trunc((60 * time.getHours() + time.getMinutes()) / 10) - first;

/** End of the ten-minute slot: "07:10". */
export const timeOfPlace = ({ first }: Daylight, index: number): string => BleUtil.clockTime(10 * (first + index + 1));

/** The daylight lamp takes its colour temperature in whole percent. */
export const levelOfWhite = (kelvin: number): number => BleUtil.qxPercent2Level(Math.trunc((100 * (kelvin - NIGHT)) / (BRIGHTEST - NIGHT)));
