import { AppGlobals } from '../core/AppGlobals';
import { feedback, hideToast } from '../core/feedback';
import { Screen } from '../core/Screen';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../mesh/control/fakeMesh';
import { childLock, panelVibration } from '../mesh/frames/panels';
import { LiveSettings, writableSetting } from './LiveSettings';
import { recordingNavigator } from './screen.fixture';

class More extends Screen<object> {
  state = {};
  readonly settings = new LiveSettings(this, LAMP, { lock: writableSetting(LAMP, childLock), vibration: writableSetting(LAMP, panelVibration) });

  protected override mounted(): void {
    this.settings.load();
  }
}

let page: More;
const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const frames = () => bridge.sent().map(call => call.at(-1));
const shown = () => page.settings.values.get();

async function answer(data: number[]): Promise<void> {
  bridge.report('onVendorDataReceived', { opcode: 5 - 0x8000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data });
  await pass();
}

beforeEach(async () => {
  jest.useFakeTimers();
  joinMesh([unit({})]);
  AppGlobals.AUTHORITY = 'owner';
  hideToast();
  page = new More({}, recordingNavigator());
  page.mount();
  await pass();
});

afterEach(() => {
  page.unmount();
  jest.useRealTimers();
});

const unlocked = childLock.answer({ value: 0 });

test('each setting is requested until the device reports it, and can\'t be changed before', async () => {
  expect(frames()).toEqual([childLock.get(), panelVibration.get()]);
  await answer(unlocked);
  expect([await page.settings.change('vibration', { vibration: 1 }), shown()]).toEqual([false, { lock: { value: 0 } }]);
  await pass(6000);
  expect(frames()).toEqual([panelVibration.get()]);
  page.unmount();
  await pass(20_000);
  expect(frames()).toEqual([]);
});

test('a change shows at once, and is reverted if the device rejects it or doesn\'t answer', async () => {
  await answer(unlocked);
  frames();
  for (const refuses of [() => answer(childLock.answerStatus(3)), () => pass(5000)]) {
    hideToast();
    const changing = page.settings.change('lock', { value: 1 });
    expect(shown().lock).toEqual({ value: 1 });
    await pass();
    await refuses();
    expect([await changing, shown().lock, feedback.get().toast?.text]).toEqual([false, { value: 0 }, 'Operation failed']);
  }
});

test('of several quick touches only the last is sent, after the answer to the one before', async () => {
  await answer(unlocked);
  frames();
  const changes = [1, 2, 3].map(value => page.settings.change('lock', { value }));
  await pass();
  expect(frames()).toEqual([childLock.set({ value: 3 })]);
  const later = page.settings.change('lock', { value: 4 });
  await pass();
  expect(frames()).toEqual([]);
  await answer(childLock.answerStatus(0));
  expect(frames()).toEqual([childLock.set({ value: 4 })]);
  await answer(childLock.answerStatus(0));
  expect([await Promise.all(changes), await later, shown().lock]).toEqual([[false, false, true], true, { value: 4 }]);
});
