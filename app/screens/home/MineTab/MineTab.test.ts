import { LogUtil } from '../../../cloud/MqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { storeHome, storeKeys } from '../../../core/store.fixture';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { hear } from '../../../home/cloudHome.fixture';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { entriesOf } from './entries';
import { MineTab } from './MineTab';

const LAMP = 'C8:2B:03:E9:00:02';
const navigate = jest.fn();
const popToTop = jest.fn();
let page: MineTab;
let bridge: RecordingBridge;

const opened = () => navigate.mock.calls.splice(0).map(([route]) => route);
const toast = () => {
  const text = feedback.get().toast?.text;
  hideToast();
  return text;
};
const device = (fields: Partial<DeviceUnitRecord>) => ({ controlId: LAMP, index: 0, name: 'mesh name', appId: 61901, group: [], ...fields }) as DeviceUnitRecord;

beforeEach(() => {
  jest.useFakeTimers();
  bridge = RecordingBridge.install();
  Object.assign(AppGlobals, { LOGIN_STATUS: 2, AUTHORITY: 'owner', MESH_DEMO: 0, JOIN_MESH: 1, UUID: 'lakeside', ALL_DEVICES_UNITS: [] });
  storeHome('lakeside', { homeDeviceUnit: { deviceUnits: [] }, homeDeviceUnitGroups: { deviceUnits: [] }, homeGroup: { groups: [] } });
  storeKeys({ using: '1001', phone: '13812345678' });
  page = new MineTab({}, { navigate, push: jest.fn(), pop: jest.fn(), popToTop, goBack: jest.fn() });
  page.mount();
  page.focus();
});
afterEach(() => {
  page.unmount();
  toast();
  opened();
  jest.useRealTimers();
});

test.each([
  ['an owner', {}, 10],
  ['a provider', { AUTHORITY: 'dealer' }, 10],
  ['a visitor', { AUTHORITY: 'visiter' }, 9],
  ['the virtual experience', { MESH_DEMO: 1 }, 9],
  ['a downloaded theme', { IS_THEME_IMAGE_LOCAL: false }, 7],
])('the menu has the right entries for %s', (_who, globals, count) => {
  Object.assign(AppGlobals, globals);
  const titles = entriesOf(page, page.state).flat().map(({ title }) => title);
  AppGlobals.IS_THEME_IMAGE_LOCAL = true;
  expect([titles.length, titles.includes('connect_other_platform')]).toEqual([count, count === 10]);
});

test('the account entry opens the account, or the log-in if the user is logged out', () => {
  expect(page.state.phone).toBe('138****5678');
  page.openAccount();
  AppGlobals.LOGIN_STATUS = 0;
  page.focus();
  page.openAccount();
  expect([page.state.phone, opened(), popToTop.mock.calls.length]).toEqual(['', ['Account', 'Login'], 1]);
});

test('automations need a joined mesh and a gateway', () => {
  page.openAutomation();
  expect(toast()).toMatch(/gateway/);
  AppGlobals.ALL_DEVICES_UNITS = [device({ pid: 36, cid: 32771 }), device({ pid: 48, cid: 32771, controlId: 'C8:01' })];
  AppGlobals.JOIN_MESH = 0;
  page.openAutomation();
  expect([toast(), opened()]).toEqual(['Please join the network first', []]);
  AppGlobals.JOIN_MESH = 1;
  page.openAutomation();
  expect(navigate).toHaveBeenLastCalledWith('AutoScene', { btAddr: 'C8:01' });
});

test.each([
  ['three taps in time', [0, 1500, 1900], true],
  ['three taps in time after a pause', [0, 2500, 500, 1000, 1000], true],
  ['a pause before the third tap', [0, 1500, 2000], false],
])('the log is sent to the manufacturer only after three quick taps: %s', (_what, pausesMs, isSent) => {
  jest.spyOn(Math, 'random').mockReturnValue(0.0427);
  for (const pauseMs of pausesMs) {
    expect(page.state.dialog).toBeUndefined();
    jest.advanceTimersByTime(pauseMs);
    page.tapTitle();
  }
  expect(page.state.dialog).toBe(isSent ? 'logNumber' : undefined);
  if (isSent) expect([AppGlobals.LOG_TOPIC, page.state.logNumber]).toEqual(['app2manager/debugLog/427', 427]);
  expect(bridge.sent().filter(([name]) => name === 'logLocal')).toEqual(isSent ? [['logLocal', false]] : []);
  LogUtil.setMqttUpdateLog(false);
});

test('a load fault alerts only on the visible page, up to four times per device, and leads to its room', () => {
  const fault = () => {
    page.closeDialog();
    events.emit('hard_fault', { opcode: 0, data: [64], srcType: 2, addr: [2, 0, 0xe9, 3, 0x2b, 0xc8] });
    return page.state.dialog;
  };
  expect(fault()).toBeUndefined();
  AppGlobals.ALL_DEVICES_UNITS = [device({ group: [0, 40, 2] })];
  storeHome('lakeside', { homeGroup: { groups: [{ groupId: 2, name: 'Kitchen', groupType: 'lightGroupType' }] } });
  events.emit('custom_tab_bar', 2);
  page.blur();
  page.focus();
  expect(fault()).toBeUndefined();
  events.emit('custom_tab_bar', 5);
  expect(fault()).toBe('loadFault');
  expect(page.state.fault).toEqual({ hardName: 'mesh name', hardRoomId: 2, hardRoomName: 'Kitchen' });

  const heard = hear('hard_fault_info');
  page.followFault();
  jest.advanceTimersByTime(100);
  expect(heard).toMatchObject([{ roomId: 2, roomName: 'Kitchen', data: [{ btAddr: LAMP, num: 0 }] }]);
  events.emit('custom_tab_bar', 5);
  expect([fault(), fault(), fault(), fault()]).toEqual(['loadFault', 'loadFault', 'loadFault', undefined]);
});
