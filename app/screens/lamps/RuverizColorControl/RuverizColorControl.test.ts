import { AppGlobals } from '../../../core/AppGlobals';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { recordingNavigator } from '../../screen.fixture';
import { RuverizColorControl } from './RuverizColorControl';

const cid = 32771;
const ALL = AppGlobals.UNIT_MASK_ALL;

beforeEach(() => void jest.useFakeTimers());
afterEach(() => jest.clearAllTimers());

function open(pid: number) {
  const part = (index: number, level: number) => unit({ pid, cid, index, level, onOff: level > 0, isLevel: true, isCtl: true, temperature: 1092 * index });
  joinMesh([part(0, 0), part(1, 60)]);
  const page = new RuverizColorControl({ controlId: LAMP, name: 'Desk', router: 'Page2', item: { index: ALL, pid, cid } }, recordingNavigator());
  page.mount();
  bridge.sent();
  return page;
}

test.each([
  [159, ALL, ['Full control', 'Up light', 'Down light'], true],
  [197, 0, ['CW', 'RGB'], false],
  [198, 0, ['RGB', 'Luminescence', 'Warm light'], false],
  [199, 0, ['Up the light', 'Under the light', 'Ambient lighting'], false],
])('the page of lamp %i lists its parts', (pid, chosen, names, canSense) => {
  const page = open(pid);
  expect([page.state.lamp.target, page.parts.map(({ name }) => name), page.canSense]).toEqual([expect.objectContaining({ index: chosen }), names, canSense]);
});

test('full control shows the brightest part of a lamp, and sets all parts together', () => {
  const page = open(191);
  const { lamp } = page.state;
  expect(lamp.light.get()).toMatchObject({ onOff: true, level: 60, temperature: 1092 });
  lamp.setTemperature(61, 1);
  expect(bridge.sent()[0]).toEqual(['ctlSet', expect.anything(), ALL, expect.any(Number), 65535, 0, expect.any(Number), expect.any(Number), expect.any(Number)]);
  page.choose(0);
  expect(page.state.lamp.light.get()).toMatchObject({ onOff: false, level: 0, temperature: 0 });
});
