import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import { BleUtil } from '../../mesh/BleUtil';
import { homeTime, nextAtHome } from '../../mesh/day/rhythmNow';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { takeRoad } from '../../mesh/road/road';
import { position } from '../../platform/position';
import { findPosition } from './findPosition';

const zone = jest.spyOn(Date.prototype, 'getTimezoneOffset');
const read = jest.spyOn(position, 'read');

afterAll(() => {
  takeRoad('bluetooth');
  jest.restoreAllMocks();
});

/** Minutes west of Greenwich, in winter and in summer. */
const places = { Berlin: [-60, -120], Lagos: [-60, -60], London: [0, -60], 'Los Angeles': [480, 420], 'New York': [300, 240] };

test.each([
  ['Berlin', 'New York'], ['London', 'Los Angeles'], ['Berlin', 'London'], ['Berlin', 'Lagos'],
] as const)('a home in %s keeps its place, its clock and the times of its sun while the phone is in %s', async (home, away) => {
  let place: keyof typeof places = home;
  zone.mockImplementation(function (this: Date) {
    return places[place][this.getMonth() === 6 ? 1 : 0];
  });
  jest.useFakeTimers({ now: new Date(2026, 0, 15, 9) });
  storeHome('home', {});
  Object.assign(AppGlobals, { UUID: 'home', LONGITUDE: 8, LATITUDE: 50, JOIN_MESH: 1 });
  takeRoad('bluetooth');
  read.mockResolvedValue({ longitude: 8, latitude: 50 });
  await findPosition();
  const atHome = sunTimesOfYear();

  place = away;
  read.mockResolvedValue({ longitude: -74, latitude: 40 });
  // The phone wakes up where no network leads to the home yet.
  AppGlobals.JOIN_MESH = 0;
  await findPosition();
  takeRoad('cloud');
  expect([await findPosition(), sunTimesOfYear()]).toEqual([{ longitude: 8, latitude: 50 }, atHome]);
  for (const season of [0, 1]) {
    jest.setSystemTime(new Date(2026, 6 * season, 15, 9));
    const ahead = places[away][season] - places[home][season];
    expect((homeTime().getTime() - Date.now()) / 60_000).toBe(ahead);
    // A timer for eight in the evening runs when it is eight there.
    const minutesEarlier = (BleUtil.getTimeStamp(20, 0) - nextAtHome(20, 0)) / 60;
    expect((minutesEarlier + 1440) % 1440).toBe((ahead + 1440) % 1440);
  }
  expect(sunTimesOfYear()[0]).toBe(atHome[0] + 60);
  jest.useRealTimers();
});
