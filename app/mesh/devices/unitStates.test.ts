import { AppGlobals } from '../../core/AppGlobals';
import { forgetMesh } from '../../core/lifetimes';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { curtainGroupStop, curtainStop } from '../control/curtains';
import { bridge, joinMesh, unit } from '../control/fakeMesh';
import { setDevice } from '../control/shownState';
import { askGroup, askUnit, atLevel, groupNow, replaceUnits, reportUnits, slatsNow, unitNow } from './unitStates';

const GROUP = 160;
const ANSWER_MS = 5000;

/** State of a lamp: its level, or off. */
type Level = number | 'off';

const lamp = (controlId: string, level: Level, own: Partial<DeviceUnitRecord> = {}) =>
  unit({ controlId, group: [0, GROUP], isLevel: true, onOff: level !== 'off', level: level === 'off' ? 30 : level, ...own });
const says = (controlId: string, level: Level) => reportUnits({
  [controlId]: [{ unit: 0, onoff: level === 'off' ? 0 : 1, level: level === 'off' ? 0 : 655 * level, temperature: 0, hue: 0, saturation: 0, functionId: 3 }],
});
const levelOf = ({ onOff, level }: { onOff: boolean; level: number }): Level => (onOff ? level : 'off');
const stands = (controlId: string) => levelOf(unitNow({ controlId, index: 0, group: [GROUP] }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  forgetMesh();
  jest.useRealTimers();
});

/** An event for lamp A, and the state shown afterwards. */
type Step = [happens: string, shown: Level];

const happens: Record<string, () => void> = {
  'tap on': () => askUnit('A', 0, { onOff: true }),
  'tap off': () => askUnit('A', 0, { onOff: false }),
  'let go at 80': () => askUnit('A', 0, atLevel(80)),
  'let go at 30': () => askUnit('A', 0, atLevel(30)),
  'group on': () => askGroup(GROUP, { onOff: true }),
  'B says 50': () => says('B', 50),
  'says off': () => says('A', 'off'),
  ...Object.fromEntries([30, 40, 60, 80].map(level => [`says ${level}`, () => says('A', level)])),
  'list: off': () => replaceUnits([lamp('A', 'off'), lamp('B', 'off')]),
  'list: 40': () => replaceUnits([lamp('A', 40), lamp('B', 'off')]),
  leaves: () => replaceUnits([lamp('B', 'off')]),
  'stays silent': () => void jest.advanceTimersByTime(ANSWER_MS),
};

test.each<[what: string, before: Level, ...Step[]]>([
  ['shows what its device reports', 'off', ['says 40', 40], ['says 60', 60], ['says off', 'off']],
  ['shows a tap at once with its last level, and then the reported one', 'off', ['tap on', 30], ['says 40', 40], ['says off', 'off']],
  ['ignores reports and lists from before the tap', 40, ['tap off', 'off'], ['says 40', 'off'], ['list: 40', 'off'], ['says off', 'off'], ['says 40', 40]],
  ['does not flicker while it answers three taps', 'off', ['tap on', 30], ['tap off', 'off'], ['tap on', 30], ['says 30', 30], ['says off', 30], ['says 30', 30], ['says off', 'off']],
  ['keeps the level of the released slider while it fades', 40, ['let go at 80', 80], ['says 60', 80], ['says 80', 80], ['says 60', 60]],
  ['keeps the level of the release, even if the slider returned to where it began', 30, ['let go at 30', 30], ['says 80', 30], ['says 30', 30], ['says 80', 80]],
  ['returns to the last requested level, even if that was never confirmed', 30, ['let go at 80', 80], ['tap off', 'off'], ['tap on', 80], ['says 80', 80]],
  ['shows its old state again if it rejects the request', 40, ['tap off', 'off'], ['says 40', 'off'], ['stays silent', 'off'], ['says 40', 40]],
  ['shows the level that it reached, if that differs from the requested one', 40, ['let go at 80', 80], ['says 60', 80], ['stays silent', 80], ['says 60', 60]],
  ['follows a command to its group', 'off', ['group on', 30], ['B says 50', 30], ['says 60', 60]],
  ['that already has the requested state isn\'t expected to answer', 40, ['group on', 40], ['says off', 'off']],
  ['that leaves the mesh is shown as off, and a pending tap is forgotten', 'off', ['tap on', 30], ['leaves', 'off'], ['list: off', 'off']],
  ['that the mesh hasn\'t reported yet still shows a tap', 'off', ['leaves', 'off'], ['tap on', 0], ['list: 40', 40], ['says off', 'off']],
  ['that the mesh hasn\'t reported yet follows its group', 'off', ['leaves', 'off'], ['group on', 0], ['tap off', 'off'], ['group on', 0], ['list: off', 'off']],
])('a lamp %s', (_, before, ...steps) => {
  joinMesh([lamp('A', before), lamp('B', 'off')]);
  expect(steps.map(([step]) => {
    happens[step]();
    return [step, stands('A')];
  })).toEqual(steps);
});

test('a group keeps the requested state while its members answer one by one', () => {
  joinMesh([lamp('A', 'off'), lamp('B', 'off'), lamp('P', 'off', { apperanceType: 'switch' })]);
  const group = () => levelOf(groupNow(GROUP));
  askGroup(GROUP, { onOff: true });
  says('A', 40);
  expect([group(), stands('A'), stands('B')]).toEqual([40, 40, 30]);
  askGroup(GROUP, { onOff: false });
  says('A', 'off');
  expect([group(), stands('B')]).toEqual(['off', 'off']);
  says('B', 50);
  expect(group()).toBe('off');
  says('B', 'off');
  says('B', 60);
  expect(group()).toBe(60);
});

test('units that don\'t answer cause one status request, and the next report counts', () => {
  joinMesh([lamp('A', 'off'), lamp('B', 'off')]);
  askGroup(GROUP, { onOff: true });
  says('A', 40);
  jest.advanceTimersByTime(ANSWER_MS - 1);
  expect(bridge.sent()).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(bridge.sent()).toEqual([['allDevicesStatus']]);
  reportUnits({});
  expect([stands('A'), stands('B')]).toEqual([40, 'off']);

  askGroup(GROUP, { onOff: false });
  says('A', 'off');
  jest.advanceTimersByTime(ANSWER_MS);
  expect(bridge.sent()).toEqual([]);
});

test('a curtain shows its target position until it arrives or is stopped', () => {
  joinMesh([lamp('A', 'off', { apperanceType: 'curtain', level: 40 }), lamp('B', 'off')]);
  const all = () => bridge.sent().filter(([call]) => call === 'allDevicesStatus').length;
  askGroup(GROUP, { onOff: true });
  jest.advanceTimersByTime(15_000);
  says('B', 50);
  expect([stands('A'), stands('B'), all()]).toEqual([100, 50, 1]);
  // Motors stop slightly off the requested position.
  says('A', 99);
  expect(stands('A')).toBe(99);

  askUnit('A', 0, atLevel(20));
  curtainStop('A');
  expect(stands('A')).toBe(20);
  says('A', 60);
  expect(stands('A')).toBe(60);
  askGroup(GROUP, { onOff: false });
  curtainGroupStop(GROUP);
  reportUnits({});
  expect([stands('A'), stands('B')]).toEqual([60, 'off']);

  askUnit('A', 0, atLevel(20));
  jest.advanceTimersByTime(60_000);
  reportUnits({});
  expect(stands('A')).toBe(60);
});

test('slats show their target angle until they arrive or are stopped', () => {
  const motor = (level: number, angle: number) => unit({ controlId: 'A', apperanceType: 'curtain', isLevel: true, onOff: true, level, angle });
  const slats = (level: number, angle: number) => {
    replaceUnits([motor(level, angle), lamp('B', 'off')]);
    return slatsNow(AppGlobals.ALL_DEVICES_UNITS[0]);
  };
  joinMesh([motor(40, 0)]);
  askUnit('A', 1, atLevel(80));
  jest.advanceTimersByTime(15_000);
  expect([slats(60, 0), slats(60, 79)]).toEqual([80, 79]);

  askUnit('A', 1, atLevel(20));
  curtainStop('A');
  expect(slats(60, 79)).toBe(79);
});

test('a recalled scene overrides an earlier command to the group', () => {
  joinMesh([lamp('A', 40), lamp('B', 40)]);
  askGroup(GROUP, { onOff: false });
  setDevice(false, false, true, 'A', 0, 60 * 655, 0, 0, 0, 1);
  says('A', 60);
  expect([stands('A'), stands('B')]).toEqual([60, 'off']);
});

test('pending requests are dropped when the phone leaves the mesh', () => {
  joinMesh([]);
  askGroup(GROUP, { onOff: true });
  expect(groupNow(GROUP).onOff).toBe(true);
  forgetMesh();
  expect(groupNow(GROUP).onOff).toBe(false);
  jest.advanceTimersByTime(ANSWER_MS);
  expect(bridge.sent()).toEqual([]);
});
