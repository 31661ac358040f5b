import { percent2Level, qxLevel2Percent } from '../BleUtil/levels';

/** Sun times and daylight rhythms, calculated as the devices do it, so that the app shows the same values. */

/** Minutes after local midnight. */
export interface SunTimes {
  sunRiseTime: number;
  sunSetTime: number;
}

/** Mesh levels, -1 meaning full. */
export interface RhythmValues {
  lightness: number;
  temperature: number;
}

/** The devices use this value; a more precise one gives different minutes. */
const PI = 3.1415926;
const MONTH_LENGTHS = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];
const MAX_DECLINATION = 23.26;
const JUNE_SOLSTICE = 173;
const DECEMBER_SOLSTICE = 356;
/** In minutes. */
const DAY = 24 * 60;
const LAST_MINUTE = DAY - 1;

const radians = (degrees: number) => (degrees * PI) / 180;

export const VendorLumeno = { qx_days, angel_of_sun, sunRiseSetTime, getOffsetSunRiseSetTime, lumenoSunRiseSet, lumenoCaclDynamic };

/** Day of the year, always counted as in a leap year. */
function qx_days(month: number, day: number): number {
  return MONTH_LENGTHS.slice(0, month - 1).reduce((sum, length) => sum + length, day);
}

/** The sun's declination in degrees, interpolated linearly between equinoxes and solstices. */
function angel_of_sun(day: number): number {
  if (day <= 81) return (-MAX_DECLINATION * (81 - day)) / 91;
  if (day <= JUNE_SOLSTICE) return (MAX_DECLINATION * (day - 81)) / 92;
  if (day <= 266) return (MAX_DECLINATION * (266 - day)) / 93;
  if (day <= DECEMBER_SOLSTICE) return (-MAX_DECLINATION * (day - 266)) / 90;
  return (-MAX_DECLINATION * (91 - (day - DECEMBER_SOLSTICE))) / 91;
}

function wholeMinutes(hours: number): number {
  const minutes = 60 * Math.trunc(hours) + Math.trunc((((100 * hours) % 100) * 60) / 100);
  return Math.min(Math.max(minutes, 0), LAST_MINUTE);
}

/** East and north are positive; `zone` is hours east of UTC. */
function sunRiseSetTime(longitude: number, latitude: number, zone: number, month: number, day: number): SunTimes {
  const slope = Math.tan(radians(latitude)) * Math.tan(radians(angel_of_sun(qx_days(month, day))));
  // Beyond 1 the sun stays up, or down, all day.
  const halfNight = (180 * Math.acos(Math.min(Math.max(slope, -1), 1))) / PI;
  const dayHours = ((360 - 2 * halfNight) / 360) * 24;
  const offset = (15 * zone - longitude) / 15;
  const noon = 12 + offset - (Math.abs(offset) > 12 ? Math.sign(offset) * 24 : 0);
  return { sunRiseTime: wholeMinutes(noon - dayHours / 2), sunSetTime: wholeMinutes(noon + dayHours / 2) };
}

function getOffsetSunRiseSetTime(from: SunTimes, to: SunTimes, step: number, steps: number): SunTimes {
  const between = (start: number, end: number) => start + ((end - start) * step) / steps;
  return { sunRiseTime: between(from.sunRiseTime, to.sunRiseTime), sunSetTime: between(from.sunSetTime, to.sunSetTime) };
}

/** Interpolates between the three dates whose sun times the devices receive. */
function lumenoSunRiseSet(longitude: number, latitude: number, zone: number, month: number, day: number): SunTimes {
  const at = (referenceMonth: number, referenceDay: number) => sunRiseSetTime(longitude, latitude, zone, referenceMonth, referenceDay);
  const [january, june, december] = [at(1, 1), at(6, 21), at(12, 21)];
  const today = qx_days(month, day);
  if (today < JUNE_SOLSTICE) return getOffsetSunRiseSetTime(january, june, today - 1, 172);
  if (today < DECEMBER_SOLSTICE) return getOffsetSunRiseSetTime(june, december, today - JUNE_SOLSTICE, 183);
  return getOffsetSunRiseSetTime(december, january, today - DECEMBER_SOLSTICE, 10);
}

/**
 * What a lamp with six nodes shows at a given second of the day. Node 5 lies before dawn. A first node at
 * minute 0 means that the rhythm follows the sun.
 */
function lumenoCaclDynamic(nodeMinutes: readonly number[], nodes: readonly RhythmValues[], second: number, sun: SunTimes): RhythmValues {
  const rise = Math.trunc(sun.sunRiseTime);
  const minutes = nodeMinutes[0] === 0
    ? [rise, 720, Math.trunc(sun.sunSetTime), nodeMinutes[3] - 2, nodeMinutes[3], rise - 2]
    : nodeMinutes;
  if (minutes[4] < minutes[5]) {
    // The night light begins after midnight: shift the times so that the nodes are in order again.
    const first = minutes[4] + 1;
    return lumenoCaclDynamic(minutes.map(minute => (minute - first + DAY) % DAY), nodes, (second - 60 * first + 60 * DAY) % (60 * DAY), sun);
  }
  const start = currentNode(minutes, second);
  const isNight = start === 4;
  const end = start === 5 ? 0 : start + 1;
  const length = 60 * (isNight ? DAY - minutes[4] + minutes[5] : minutes[end] - minutes[start]);
  const isAfterMidnight = isNight && second < 60 * minutes[4];
  const elapsed = Math.max(second - 60 * minutes[start] + (isAfterMidnight ? 60 * DAY : 0), 0);

  const percent = (node: number, value: keyof RhythmValues) => qxLevel2Percent(nodes[node][value]);
  const change = (value: keyof RhythmValues) => (length > 0 ? ((percent(end, value) - percent(start, value)) * Math.min(elapsed, length)) / length : 0);
  // As in the devices, the change of lightness is truncated, but the sum of temperature.
  return {
    lightness: percent2Level(percent(start, 'lightness') + Math.trunc(change('lightness'))),
    temperature: percent2Level(Math.trunc(percent(start, 'temperature') + change('temperature'))),
  };
}

function currentNode(minutes: readonly number[], second: number): number {
  if (second >= 60 * minutes[4] || second <= 60 * minutes[5]) return 4;
  if (second <= 60 * minutes[0]) return 5;
  const found = [0, 1, 2, 3].findIndex(node => 60 * minutes[node] <= second && second <= 60 * minutes[node + 1]);
  return Math.max(found, 0);
}
