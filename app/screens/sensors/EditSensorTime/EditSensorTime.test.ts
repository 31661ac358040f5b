import { builtInCatalogue } from '../../../core/catalogue';
import { feedback, hideToast } from '../../../core/feedback';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { recordingNavigator } from '../../screen.fixture';
import { SensorTime } from '../pages';
import { EditSensorTime } from './EditSensorTime';

const cid = 32771;
const [PLAIN, OLDER, NEWER] = [163, 6, 164];
const LUX = 'Please enter the brightness value（lux)';
const SECONDS = 'Please enter time(s)';
const MINUTE = 'Please enter a time range greater than 60S';

beforeAll(() => void loadProducts(builtInCatalogue()));

function open(router: number, pid: number, time: number) {
  hideToast();
  const callback = jest.fn();
  const navigation = recordingNavigator();
  const page = new EditSensorTime({ router, time, pid, cid, callback }, navigation);
  page.mount();
  return { page, done: () => (page.done(), callback.mock.calls[0]?.[0] ?? feedback.get().toast?.text), navigation };
}

test.each<[string, number, number, number | string, number | string]>([
  ['an older sensor that never switches off', SensorTime.OFF, OLDER, 0, 0],
  ['an older sensor that switches off within a minute', SensorTime.OFF, OLDER, 30, MINUTE],
  ['a newer sensor that never switches off', SensorTime.OFF, NEWER, 0, MINUTE],
  ['a newer sensor that switches off after a minute', SensorTime.OFF, NEWER, 60, 60],
  ['another sensor that switches off at once', SensorTime.OFF, PLAIN, 0, 0],
  ['19 hours, which are too long for a frame', SensorTime.OFF, PLAIN, 68_400, SECONDS],
  ['the highest brightness limit', SensorTime.LUX_LIMIT, PLAIN, '1200', 1200],
  ['a brightness limit above the highest', SensorTime.LUX_LIMIT, PLAIN, '1201', LUX],
  ['a target of 0 lux', SensorTime.TARGET_LUX, PLAIN, '0', LUX],
  ['a target of 1 lux', SensorTime.TARGET_LUX, PLAIN, '1', 1],
  ['a target too high for a frame', SensorTime.TARGET_LUX, PLAIN, '65536', LUX],
  ['a number with its unit', SensorTime.TARGET_LUX, PLAIN, '300 lux', 300],
  ['a number after letters', SensorTime.TARGET_LUX, PLAIN, 'abc5', LUX],
  ['an emptied field', SensorTime.TARGET_LUX, PLAIN, '', LUX],
])('a sensor\'s time or brightness is accepted or rejected: %s', (_what, router, pid, entered, result) => {
  const { page, done, navigation } = open(router, pid, 10);
  if (typeof entered === 'string') page.type(entered);
  else page.choose(entered);
  expect(done()).toBe(result);
  expect(navigation.visited).toEqual(typeof result === 'number' ? ['back'] : []);
});

test('what was set before is handed back as it was', () => {
  expect([open(SensorTime.LUX_LIMIT, PLAIN, 150), open(SensorTime.OFF, OLDER, 3605)].map(({ page, done }) => [page.state.text, done()])).toEqual([['150', 150], ['', 3605]]);
});
