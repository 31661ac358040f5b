import { AppGlobals } from '../core/AppGlobals';
import { events } from '../core/events';
import { MeshUtil } from '../home/MeshUtil';
import { bridge, LAMP } from '../mesh/control/fakeMesh';
import { LockSetting } from './panels/LockSetting';
import { openSetting } from './setting.fixture';

const OTHER = [1, 2, 3, 4, 5, 6];
const NIGHT = [70, 254, 22, 0, 6, 30];
const UNLOCKED = [70, 254, 0, 0, 0, 0];
const ACCEPTED = [73, 0];

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

test('a setting is requested until its own device answers; answers of other devices are ignored', async () => {
  const opened = jest.spyOn(LockSetting.prototype, 'mounted' as never);
  const { page, frames, answer, pass } = await openSetting(LockSetting, {});
  await answer(NIGHT, OTHER);
  await page.save();
  expect([page.state.value, frames()]).toEqual([undefined, [[68]]]);
  await pass(6000);
  await answer(NIGHT);
  await pass(60_000);
  expect([page.state.value?.period.startHour, frames(), opened.mock.calls.length]).toEqual([22, [[68]], 1]);
  page.unmount();
});

type Opened = Awaited<ReturnType<typeof openSetting<LockSetting, object>>>;

test.each<[string, (opened: Opened) => unknown, toast: string | undefined, visited: string[]]>([
  ['it accepts', async ({ answer }) => {
    await answer(ACCEPTED);
    await answer(UNLOCKED);
  }, 'Successful operation', ['back']],
  ['it rejects', ({ answer }) => answer([73, 5]), 'Operation failed', []],
  ['no answer', ({ pass }) => pass(5000), 'Operation failed', []],
  ['an answer to an earlier request', ({ answer }) => answer([73, 254, 0]), undefined, []],
  ['an answer of another device', ({ answer }) => answer(ACCEPTED, OTHER), undefined, []],
  ['it accepts after the user has left', ({ page, answer }) => (page.unmount(), answer(ACCEPTED)), undefined, []],
])('saving is confirmed and closes the page only if the device accepts: %s', async (_how, happens, toast, visited) => {
  const opened = await openSetting(LockSetting, {});
  await opened.answer(NIGHT);
  opened.page.change({ isOn: false });
  void opened.page.save();
  await happens(opened);
  expect([opened.toast(), opened.visited, opened.page.state.value?.isOn]).toEqual([toast, visited, false]);
  opened.page.unmount();
});

test.each([
  ['a member without rights', { AUTHORITY: 'user' }, undefined],
  ['an offline device', { ALL_DEVICES: [] }, 'Device is offline'],
])('nothing is sent for %s', async (_who, globals, text) => {
  const { page, frames, answer, toast } = await openSetting(LockSetting, {}, globals);
  await answer(NIGHT);
  frames();
  await page.save();
  expect([frames(), toast()]).toEqual([[], text]);
  page.unmount();
});

test('in the virtual experience a saved setting is kept without being sent', async () => {
  MeshUtil.saveDemo();
  const demo = { MESH_DEMO: 1, UUID: AppGlobals.UUID };
  const { page, visited } = await openSetting(LockSetting, {}, demo);
  page.change({ isOn: true });
  await page.save();
  const { page: later } = await openSetting(LockSetting, {}, demo);
  expect([visited, later.state.value?.isOn, bridge.sent()]).toEqual([['back'], true, []]);
});

test('the page closes when somebody deletes the device', async () => {
  const { page, visited } = await openSetting(LockSetting, {});
  page.focus();
  for (const address of ['AA:BB:CC:00:00:02', LAMP]) events.emit('delete_device', address);
  expect(visited).toEqual(['back 1']);
  page.unmount();
});
