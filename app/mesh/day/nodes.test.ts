import { AppGlobals } from '../../core/AppGlobals';
import { type DayNode, lightNode, moveNode, recordedNodes, reportedNodes } from './nodes';
import { astroPoints } from './rhythm';

const points = (nodes: readonly DayNode[]) => astroPoints(nodes).map(text => JSON.parse(text) as { offsetMinute: number; funcPara: number[] });
const times = (nodes: readonly DayNode[]) => nodes.map(({ time }) => time);
const lights = (nodes: readonly DayNode[]) => nodes.map(({ level, temp }) => [level, temp]);
/** Fixed times, so that the tests don't depend on the clock or the location. */
const usual = () => recordedNodes().map(node => ({ ...node, time: ['06:30', '12:00', '18:00', '22:00', '22:02', '06:28'][node.key] }));

beforeEach(() => void Object.assign(AppGlobals, { LONGITUDE: 0, LATITUDE: 0 }));

test('a rhythm goes to a device and comes back the same', () => {
  const nodes = usual().map((node, key) => ({ ...node, level: [0, 100, 50, 30, 5, 1][key], temp: [100, 0, 99, 1, 7, 50][key] }));
  expect(points(nodes).slice(0, 4)).toEqual([
    { index: 0, offsetMinute: 390, funcId: 4, funcPara: [0, 0, 255, 255, 0, 0] },
    { index: 1, offsetMinute: 720, funcId: 4, funcPara: [255, 255, 0, 0, 0, 0] },
    { index: 2, offsetMinute: 1080, funcId: 4, funcPara: [238, 127, 77, 253, 0, 0] },
    { index: 3, offsetMinute: 1320, funcId: 4, funcPara: [194, 76, 143, 2, 0, 0] },
  ]);
  expect(reportedNodes(points(nodes))).toEqual(nodes);
});

test.each<[string, number, number, string[], number[]]>([
  ['moving sunrise also moves the end of the night light', 0, 360, ['06:00', '12:00', '18:00', '22:00', '22:02', '05:58'], [360, 720, 1080, 1320, 1322, 358]],
  ['moving bedtime also moves the start of the night light', 3, 90, ['06:30', '12:00', '18:00', '01:30', '01:32', '06:28'], [390, 720, 1080, 90, 92, 388]],
  ['a bedtime moved to midnight from the evening is 24:00', 3, 1440, ['06:30', '12:00', '18:00', '24:00', '24:02', '06:28'], [390, 720, 1080, 1440, 1442, 388]],
  ['a bedtime moved to midnight from the morning is 00:00', 3, 0, ['06:30', '12:00', '18:00', '00:00', '00:02', '06:28'], [390, 720, 1080, 0, 2, 388]],
])('%s', (_, key, minute, expected, sent) => {
  const moved = moveNode(usual(), key, minute);
  expect([times(moved), points(moved).map(({ offsetMinute }) => offsetMinute)]).toEqual([expected, sent]);
  // Devices can't distinguish midnight from no time; the records can.
  expect(times(reportedNodes(points(moved), moved))).toEqual(expected);
});

test('both nodes of the night light change together, all other nodes separately', () => {
  const light = { level: 10, temp: 20 };
  expect(lights(lightNode(usual(), 4, light))).toEqual([[50, 0], [100, 100], [50, 0], [30, 0], [10, 20], [10, 20]]);
  expect(lights(lightNode(usual(), 0, light))).toEqual([[10, 20], [100, 100], [50, 0], [30, 0], [5, 0], [5, 0]]);
});

test('nodes without a time follow the sun, where the home\'s place is known', () => {
  expect(times(recordedNodes())).toEqual(['06:30', '12:00', '18:00', '22:00', '22:02', '06:28']);
  // On the equator, about two hours east of the middle of the time zone. The longitude avoids a value that is rounded differently from day to day.
  Object.assign(AppGlobals, { LONGITUDE: 29.9 - new Date().getTimezoneOffset() / 4, LATITUDE: 0.001 });
  const [sunrise, noon, sunset, , , end] = times(recordedNodes([{ key: 0, level: 1, temp: 1, time: '', flag: true }]));
  expect([sunrise, noon, sunset, end]).toEqual(['04:00', '12:00', '16:00', '03:58']);
});

test('a device that was never given a rhythm leaves the records as they are', () => {
  const records = moveNode(usual(), 0, 300);
  const nothing = Array.from({ length: 6 }, () => ({ offsetMinute: 0, funcPara: [0, 0, 0, 0, 0, 0] }));
  expect([reportedNodes([], records), reportedNodes(nothing, records)]).toEqual([records, records]);
});
