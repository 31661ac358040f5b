import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import { BleUtil } from '../../mesh/BleUtil';
import { homeTime, isInHomeZone, nextAtHome } from '../../mesh/day/rhythmNow';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { setTransport } from '../../mesh/transport/transport';
import { position } from '../../platform/position';
import { findPosition } from './findPosition';

const zone = jest.spyOn(Date.prototype, 'getTimezoneOffset');
const read = jest.spyOn(position, 'read');

afterAll(() => {
  setTransport('bluetooth');
  jest.restoreAllMocks();
});

/** Minutes west of Greenwich in the middle of each month: one hour less between these two. */
const summerTime = (minutes: number, first: number, last: number) => Array.from({ length: 12 }, (_, month) => minutes - (month >= first && month <= last ? 60 : 0));
const places = {
  Athens: summerTime(-120, 3, 9), Berlin: summerTime(-60, 3, 9), Cairo: summerTime(-120, 4, 9), Lagos: summerTime(-60, 12, 12), London: summerTime(0, 3, 9),
  'Los Angeles': summerTime(480, 2, 9), 'New York': summerTime(300, 2, 9), Sydney: summerTime(-600, 9, 11).map((minutes, month) => (month < 3 ? -660 : minutes)),
};

test.each([
  ['Berlin', 'New York'], ['London', 'Los Angeles'], ['Berlin', 'London'], ['Berlin', 'Lagos'], ['Athens', 'Cairo'], ['Sydney', 'Berlin'],
] as const)('a home in %s keeps its place, its clock and the times of its sun while the phone is in %s', async (home, away) => {
  let place: keyof typeof places = home;
  zone.mockImplementation(function (this: Date) {
    return places[place][this.getMonth()];
  });
  jest.useFakeTimers({ now: new Date(2026, 0, 15, 9) });
  storeHome('home', {});
  Object.assign(AppGlobals, { UUID: 'home', LONGITUDE: 8, LATITUDE: 50, JOIN_MESH: 1 });
  setTransport('bluetooth');
  read.mockResolvedValue({ longitude: 8, latitude: 50 });
  await findPosition();
  const atHome = sunTimesOfYear();

  place = away;
  read.mockResolvedValue({ longitude: -74, latitude: 40 });
  // The phone is started away from home, before it has a connection to the home.
  AppGlobals.JOIN_MESH = 0;
  await findPosition();
  setTransport('cloud');
  expect([await findPosition(), sunTimesOfYear()]).toEqual([{ longitude: 8, latitude: 50 }, atHome]);
  for (const month of [0, 3, 6, 9]) {
    jest.setSystemTime(new Date(2026, month, 15, 9));
    const ahead = places[away][month] - places[home][month];
    expect((homeTime().getTime() - Date.now()) / 60_000).toBe(ahead);
    // A timer for eight in the evening runs when it is eight there.
    const minutesEarlier = (BleUtil.getTimeStamp(20, 0) - nextAtHome(20, 0)) / 60;
    expect((minutesEarlier + 1440) % 1440).toBe((ahead + 1440) % 1440);
  }
  expect([sunTimesOfYear()[0], isInHomeZone()]).toEqual([atHome[0] + places[home][0] - places[home][9], false]);
  jest.useRealTimers();
});

test('with a home saved by an earlier version, the time of the phone counts as that of the home', () => {
  zone.mockReturnValue(-120);
  storeHome('home', { zone: '1,2' });
  Object.assign(AppGlobals, { UUID: 'home', JOIN_MESH: 1 });
  setTransport('cloud');
  expect(Math.abs(homeTime().getTime() - Date.now())).toBeLessThan(1000);
});

test('without a location, devices have daylight from 6:00 to 18:00 in every time zone', () => {
  zone.mockReturnValue(-480);
  Object.assign(AppGlobals, { LONGITUDE: 0, LATITUDE: 0 });
  expect(sunTimesOfYear()).toEqual([360, 1080, 360, 1080, 360, 1080]);
});
