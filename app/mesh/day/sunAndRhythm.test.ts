import { BleUtil } from '../BleUtil';
import { VendorLumeno } from './sunAndRhythm';

test.each([
  ['the equator in March', 0, 0, 0, 3, 21, 360, 1079],
  ['New York', -74, 40.7, -5, 6, 21, 269, 1162],
  ['Madrid, west of Greenwich in an eastern zone', -3.7, 40.4, 2, 6, 21, 408, 1300],
  ['Apia, across the date line', -171.8, -13.8, 13, 6, 21, 411, 1082],
  ['a polar day', 15, 80, 1, 6, 21, 0, 1439],
  ['New York in February', -74, 40.7, -5, 2, 4, 397, 1034],
  ['New York in May', -74, 40.7, -5, 5, 6, 315, 1116],
  ['New York in August', -74, 40.7, -5, 8, 6, 314, 1117],
  ['New York in November', -74, 40.7, -5, 11, 6, 396, 1035],
  ['New York on 30 December', -74, 40.7, -5, 12, 30, 432, 999],
])('sunrise and sunset are right for %s', (_, longitude, latitude, zone, month, day, sunRiseTime, sunSetTime) => {
  expect(VendorLumeno.sunRiseSetTime(longitude, latitude, zone, month, day)).toEqual({ sunRiseTime, sunSetTime });
});

test('sun times match on the solstice and change evenly until the next one, and the last day of the year equals the first', () => {
  expect([[6, 21], [12, 21], [2, 29], [12, 31]].map(([month, day]) => VendorLumeno.qx_days(month, day))).toEqual([173, 356, 60, 366]);
  const on = (month: number, day: number) => VendorLumeno.lumenoSunRiseSet(10, 50, 1, month, day);
  expect(on(12, 31)).toEqual(on(1, 1));
  expect(on(6, 21)).toEqual(VendorLumeno.sunRiseSetTime(10, 50, 1, 6, 21));
  const minutesOn = (month: number, day: number) => Object.values(on(month, day)).map(Math.trunc);
  expect([minutesOn(3, 27), minutesOn(9, 20), minutesOn(12, 26)]).toEqual([[370, 1108], [378, 1100], [494, 985]]);
});

const raw = (percent: number) => BleUtil.percent2Level(percent) & 0xffff;
const nodes = (lightness: number[], temperature: number[]) => lightness.map((value, i) => ({ lightness: raw(value), temperature: raw(temperature[i]) }));
const byDay = nodes([50, 100, 50, 30, 5, 5], [0, 100, 0, 0, 0, 0]);
const byNight = nodes([50, 100, 50, 30, 50, 5], [0, 100, 0, 0, 50, 0]);
const clock = [420, 720, 1080, 1320, 1380, 360];
const lateClock = [420, 720, 1080, 90, 92, 232];
const sun = { sunRiseTime: 339.9, sunSetTime: 1095.1 };

test.each([
  ['between morning and noon', clock, byDay, 32400, 70, 40],
  ['at noon', clock, byDay, 43200, 100, 100],
  ['after midnight', clock, byNight, 10800, 25, 21],
  ['when it follows the sun', [0, 0, 0, 1322, 0, 0], byDay, 53790, 77, 52],
  ['at noon, with a bedtime after midnight', lateClock, byDay, 43200, 100, 100],
  ['before a bedtime after midnight', lateClock, byDay, 3600, 32, 0],
  ['after a bedtime after midnight', lateClock, byNight, 9720, 28, 25],
  ['with two nodes at the same time', [420, 420, 1080, 1320, 1380, 360], byDay, 25200, 50, 0],
])('a rhythm has the right level and colour temperature %s', (_, minutes, values, second, lightness, temperature) => {
  expect(VendorLumeno.lumenoCaclDynamic(minutes, values, second, sun)).toEqual({
    lightness: BleUtil.percent2Level(lightness), temperature: BleUtil.percent2Level(temperature),
  });
});
