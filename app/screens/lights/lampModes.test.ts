import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { LAMP, LAMP_BYTES, unit as unitOf } from '../../mesh/control/fakeMesh';
import { putUnits } from '../../mesh/devices/units';
import { recordingNavigator } from '../screen.fixture';
import { openSetting } from '../setting.fixture';
import { MemberColorControl } from './MemberColorControl';
import { SelectSceneMode } from './SelectSceneMode';
import { TesmireMode } from './TesmireMode';

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

const cid = 32771;
const unit = { isGroup: false, controlId: LAMP };
const group = { isGroup: true, controlId: 33 };

test.each<[string, object, chosen: number | undefined, names: number | undefined, frames: unknown[], result: number]>([
  ['a lamp', { ...unit, pid: 81, mode: 0 }, 2, 3, [[51, 2]], 2],
  ['a group, once for all', { ...group, pid: 151, mode: 1 }, 3, 4, [[87, 3]], 3],
  ['a mode that the app does not know, unchanged', { ...unit, pid: 81, mode: '7' }, undefined, 3, [[51, 7]], 7],
  ['a lamp without programmes (none)', { ...unit, pid: 69, mode: 1 }, undefined, undefined, [], 1],
])('the programme page sends the right command for %s', async (_, params, chosen, names, sent, result) => {
  const callback = jest.fn();
  const { page, frames } = await openSetting(TesmireMode, { index: 0, cid, callback, ...params } as never);
  if (chosen !== undefined) page.setState({ chosen });
  expect([page.modes?.names.length, frames()]).toEqual([names, []]);
  page.done();
  page.unmount();
  expect([frames(), callback.mock.calls]).toEqual([sent, [[result]]]);
});

test.each([['3', 3], [17, 0]])('a scene that had %s gets %d', (mode, result) => {
  const callback = jest.fn();
  new SelectSceneMode({ title: '', type: 'korrantSceneMode', mode, callback }, recordingNavigator()).done();
  expect(callback.mock.calls).toEqual([[result]]);
});

test('a lamp is asked for its programme until it answers', async () => {
  const { page, pass, frames } = await openSetting(MemberColorControl, { item: { index: 0 }, name: '', isHsl: false, isCtl: true, callback() {} });
  putUnits([unitOf({ pid: 81, cid })]);
  await pass(5000);
  expect(frames()).toEqual([[50], [50]]);
  events.emit('tesmire_mode_status', { opcode: 0, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: [52, -2, 2] });
  await pass(20_000);
  expect([page.mode.current.get(), frames()]).toEqual([2, []]);
});
