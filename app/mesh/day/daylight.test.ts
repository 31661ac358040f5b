import { BleUtil } from '../BleUtil';
import { daylightBetween, levelOfWhite, placeInDay, timeOfPlace } from './daylight';

const day = daylightBetween(6 * 60 + 5, 18 * 60 + 47);

test('the white of the day gets cooler until noon and warmer again until sunset', () => {
  const at = (hour: number, minute = 0) => day.kelvin[hour * 6 + minute / 10 - day.first];
  expect([day.first, day.kelvin.length]).toEqual([30, 88]);
  expect([at(5), at(6), at(6, 10), at(7), at(8), at(8, 10), at(10), at(12), at(12, 10), at(14), at(14, 10), at(16, 40), at(17, 40), at(18, 40), at(18, 50)])
    .toEqual([1800, 2000, 2166, 3000, 4000, 4083, 5000, 5500, 5459, 5000, 4938, 4000, 3000, 2000, 1800]);
});

test('a very long day in the far north stays between 00:00 and 24:00', () => {
  const long = daylightBetween(30, 23 * 60 + 30);
  expect([long.first, long.kelvin.length, timeOfPlace(long, long.kelvin.length - 1)]).toEqual([0, 144, '24:00']);
});

test('a lamp\'s white is found at the matching time of day that is nearest to the dial', () => {
  const [morning, afternoon] = [12, 76];
  expect([placeInDay(day, 3000, 0), placeInDay(day, 3000, 70), placeInDay(day, 4010, 5), placeInDay(day, 6400, 5)]).toEqual([morning, afternoon, 18, 42]);
  // Lamps round the value, so a slot in the afternoon may be one kelvin nearer.
  const shown = (white: number) => BleUtil.tem2K(levelOfWhite(white), 1800, 5500, 50);
  expect(day.kelvin.map((white, index) => placeInDay(day, shown(white), index))).toEqual(day.kelvin.map((_, index) => index));
  expect([timeOfPlace(day, morning), timeOfPlace(day, afternoon)]).toEqual(['07:10', '17:50']);
  expect([1800, 3000, 4000, 5500].map(levelOfWhite)).toEqual([0, 20960, 38645, 65535]);
});
