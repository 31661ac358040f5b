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

test.each([
  ['another continent', -60, 300],
  ['another continent, at a home on Greenwich time', 0, -480],
])('from %s the home keeps its place, its clock and the times of its sun', async (_, athome, away) => {
  storeHome('home', {});
  Object.assign(AppGlobals, { UUID: 'home', LONGITUDE: 8, LATITUDE: 50, JOIN_MESH: 1 });
  takeRoad('bluetooth');
  zone.mockReturnValue(athome);
  read.mockResolvedValue({ longitude: 8, latitude: 50 });
  await findPosition();
  const atHome = sunTimesOfYear();

  zone.mockReturnValue(away);
  read.mockResolvedValue({ longitude: -74, latitude: 40 });
  // The phone wakes up where no network leads to the home yet.
  AppGlobals.JOIN_MESH = 0;
  await findPosition();
  takeRoad('cloud');
  expect([await findPosition(), sunTimesOfYear()]).toEqual([{ longitude: 8, latitude: 50 }, atHome]);
  expect(Math.round((homeTime().getTime() - Date.now()) / 60_000)).toBe(away - athome);
  // A timer for eight in the evening runs when it is eight there.
  const minutesEarlier = (BleUtil.getTimeStamp(20, 0) - nextAtHome(20, 0)) / 60;
  expect((minutesEarlier + 1440) % 1440).toBe((away - athome + 1440) % 1440);

  // Summer time has begun since.
  zone.mockReturnValue(athome - 60);
  expect(sunTimesOfYear()[0]).toBe(atHome[0] + 60);
});
