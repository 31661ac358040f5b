import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { savePanel } from '../../../home/panels/savePanel';
import { bridge, LAMP as PANEL, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { putUnits } from '../../../mesh/devices/units';
import { backlightHours, panelBacklight } from '../../../mesh/frames/panels';
import { network } from '../../../platform/network';
import { openHome } from '../../lights/tiles/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { type PanelParams, SwitchSetting } from './SwitchSetting';

jest.mock('../../../home/panels/savePanel', () => ({ savePanel: jest.fn(), visitPanel: jest.fn(), letSleep: jest.fn() }));

const cid = 32771;
const REMOTE = { pid: 11 };
const ELEVEN_KEYS = { pid: 123 };
const SWITCH_OR_SENSOR = { pid: 26 };
const SENSOR = { pid: 68 };
const known = { group: [0, 2], deviceFunction: [] };
const NOBODY = [1, 2, 3, 4, 5, 6];

const navigator = recordingNavigator();
const opened: unknown[] = [];
let page: SwitchSetting;

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const from = (addr: number[]) => ({ addr, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC });
const keys = (config: number[], addr = LAMP_BYTES) => events.emit('get_button_config', { ...from(addr), config });
const calls = (name: string) => bridge.sent().filter(([call]) => call === name).length;
const answer = (data: number[], addr = LAMP_BYTES) => {
  bridge.report('onVendorDataReceived', { opcode: 5 - 0x8000, ...from(addr), data });
  return pass();
};
const saved = () => jest.mocked(savePanel).mock.lastCall?.[0];

async function open(params: Partial<PanelParams> = {}): Promise<void> {
  page = new SwitchSetting({ btAddr: PANEL, name: 'Door', appId: 1, isLine: 1, version: '1 2.4', pid: 27, cid, ...params }, navigator);
  page.mount();
  await pass();
}

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  jest.useFakeTimers();
  openHome([unit({ ...known, name: 'Load' }), unit({ ...known, index: 1, apperanceType: 'switch', name: 'Door' })]);
  AppGlobals.AUTHORITY = 'owner';
  jest.spyOn(navigator, 'navigate').mockImplementation((...route: unknown[]) => void opened.push(route));
  hideToast();
});
afterEach(() => {
  page.unmount();
  AppGlobals.MESH_DEMO = 0;
  opened.length = navigator.visited.length = 0;
  jest.useRealTimers();
});

test('a battery panel is asked until somebody presses a key, then kept awake for a while', async () => {
  await open({ ...REMOTE, isLine: 0, version: '' });
  page.openKey(1);
  expect([page.battery!.isWanted.get(), feedback.get().toast?.text]).toEqual([true, 'Device is offline']);
  bridge.sent();
  await pass(3000);
  expect(calls('vendorSend')).toBe(3);
  keys([0, 255], NOBODY);
  expect([page.battery!.isWanted.get(), page.state.isOnline]).toEqual([true, false]);

  keys([0, 255]);
  expect([page.battery!.isWanted.get(), page.state.isOnline]).toEqual([false, true]);
  await pass(200_000);
  // The user has just set a key.
  events.emit('button_setting_status', { ...from(LAMP_BYTES), status: 0, isOwn: true });
  bridge.sent();
  await pass(249_000);
  expect([calls('pingLowPower'), page.battery!.isWanted.get()]).toEqual([9, false]);
  await pass(60_000);
  expect([calls('pingLowPower'), page.battery!.isWanted.get()]).toEqual([0, true]);
  page.battery!.wake();
  expect([page.battery!.isWanted.get(), calls('vendorSend')]).toEqual([false, 1]);
});

test.each<[string, Partial<PanelParams>, number, number | undefined]>([
  ['a key', {}, 3, 3],
  ['the first of five keys that have other numbers', ELEVEN_KEYS, 1, 5],
  ['the last of five keys with other numbers', ELEVEN_KEYS, 5, 11],
  ['a key of a panel that is a sensor now', SENSOR, 1, undefined],
  ['a key of a panel that is offline', { isLine: 0 }, 1, undefined],
  ['a key of a remote that has not reported its firmware', { ...REMOTE, version: '' }, 1, undefined],
])('tapping a key opens its page only if the key can be set: %s', async (_, params, key, button) => {
  await open(params);
  page.openKey(key);
  expect(opened).toEqual(button ? [['SwitchButtonSetting', expect.objectContaining({ buttonChoose: button, name: 'Door', roomId: 2 })]] : []);
});

test('a panel without loads that is back, or that another has replaced, can be set at once', async () => {
  await open({ isLine: 0, version: '', pid: 27 });
  expect(page.canBeReplaced).toBe(true);
  putUnits([unit({ ...known, apperanceType: 'switch', pid: 82, version: '1 2.4' })]);
  events.emit('devices_change', 1);
  expect([page.canBeReplaced, page.pid, page.state.version]).toEqual([false, 82, '1 2.4']);
});

test('sensor settings show as soon as a switch is changed into a sensor, and not for a switch', async () => {
  await open(SWITCH_OR_SENSOR);
  expect(page.sensors).toEqual([]);
  page.setState({ model: SENSOR.pid });
  page.hide(3, true);
  expect(page.sensors.map(({ isHidden }) => isHidden)).toEqual([false, true]);
  page.setState({ model: SWITCH_OR_SENSOR.pid });
  expect(page.sensors).toEqual([]);
});

test.each<[string, () => void, object]>([
  ['nothing that was not changed', () => {}, { name: 'Door', isRenamed: false, roomId: undefined, level: undefined, hours: undefined, hidden: {}, isBlank: false }],
  ['what was chosen', () => { page.rename('Hall'); page.hide(0, true); page.setState({ roomId: 0 }); }, { name: 'Hall', isRenamed: true, roomId: 0, hidden: { 0: true } }],
  ['no chosen room that another phone has deleted', () => { page.setState({ roomId: 9 }); events.emit('home_group', {}); }, { roomId: undefined }],
  ['that no key has a function', () => keys([255, -1]), { isBlank: true }],
  ['nothing that another panel reports', () => keys([255, 255], NOBODY), { isBlank: false }],
  ['no empty keys after one was set', () => { keys([255, 255]); events.emit('button_setting_status', { ...from(LAMP_BYTES), status: 0, isOwn: true }); }, { isBlank: false }],
])('saves %s', async (_, act, expected) => {
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  await open();
  act();
  await page.save();
  expect([saved(), navigator.visited]).toEqual([expect.objectContaining(expected), ['back']]);
});

test('a new level applies at once, and leaving the page restores the panel\'s own hours', async () => {
  await open();
  const level = (backlight: number) => panelBacklight.answer({ backlight, secondBacklight: 0, vibration: 0, motionDuration: 0 });
  const hours = { startHour: 20, startMinute: 0, endHour: 7, endMinute: 0 };
  await answer(level(100 * 655), NOBODY);
  expect(page.backlight.settings.values.get().level).toBeUndefined();
  await answer(level(30 * 655));
  await answer(backlightHours.answer(hours));
  page.backlight.setLevel(50);
  await pass();
  await answer(level(50 * 655));
  page.setState({ hours: { ...hours, startHour: 3 } });
  bridge.sent();
  page.unmount();
  expect(bridge.sent().map(call => call.at(-1))).toEqual([backlightHours.set(hours)]);
});

test('the virtual home stores the settings of its panel', async () => {
  AppGlobals.MESH_DEMO = 1;
  AppGlobals.UUID = '1111';
  writeDemoHome();
  const panel = { btAddr: '11:11:22:22:33:33', pid: 16, version: '0.2' };
  await open(panel);
  expect([page.room?.roomId, page.loads.length]).toEqual([1, 2]);
  const hours = { startHour: 22, startMinute: 0, endHour: 6, endMinute: 0 };
  page.rename('Mine');
  page.hide(1, true);
  page.setState({ roomId: 2, hours });
  page.backlight.setLevel(40);
  await page.save();
  page.unmount();
  bridge.sent();
  await open(panel);
  expect([page.name, page.room?.roomId, page.loads.map(({ isHidden }) => isHidden), page.hours, page.backlight.settings.values.get().level]).toEqual(
    ['Mine', 2, [false, true], hours, { percent: 40 }]);
  expect(bridge.sent()).toEqual([]);
});
