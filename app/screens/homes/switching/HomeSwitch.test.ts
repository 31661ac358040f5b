import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { feedback, hideToast } from '../../../core/feedback';
import { Screen } from '../../../core/Screen';
import { storeHome, storeKeys } from '../../../core/store.fixture';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { network } from '../../../platform/network';
import { recordingNavigator } from '../../screen.fixture';
import { HomeSwitch } from './HomeSwitch';
import { isHost } from './isHost';

class Page extends Screen<object> {
  state = {};
}

const mesh = (meshId: string) => ({ homeUid: 'new', meshId, pwd: '1234', name: `Area ${meshId}`, uid: `uid-${meshId}` });
const near = ['2001', '2002'].map(meshId => ({ ...mesh(meshId), meshName: `Area ${meshId}`, uuid: 'new', name: 'New' }));
const place = () => [AppGlobals.UUID, AppGlobals.MESH_ID, AppGlobals.MESH_PWD, ConfigStore.getValue('homeUid'), ConfigStore.getValue('using')];
const before = ['old', '1001', '4711', 'old', '1001'];

let bridge: RecordingBridge;
let page: Page;
let homeSwitch: HomeSwitch;
const arrived = jest.fn();
const meshList = jest.spyOn(HomeMeshService, 'getHomeMeshList');
const networkState = jest.spyOn(network, 'state');

beforeEach(() => {
  jest.useFakeTimers();
  hideToast();
  arrived.mockClear();
  globalThis.fetch = () => new Promise(() => {});
  bridge = RecordingBridge.install();
  storeKeys({ homeUid: 'old', using: '1001', customer: 'serviceProvider' });
  Object.assign(AppGlobals, {
    UUID: 'old', MESH_ID: '1001', MESH_PWD: '4711', USING_NAME: 'Old', AUTHORITY: 'serviceProvider', LOGIN_STATUS: 2, MESH_DEMO: 0, JOIN_MESH: 1,
    HOME_LIST: [], HOME_MESH_LIST: [{ meshId: '1001', pwd: '4711', name: 'Area', uid: 'uid' }],
  });
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
  meshList.mockResolvedValue({ meshs: [mesh('2001'), mesh('2002')] });
  networkState.mockResolvedValue({ type: 'WIFI', isConnected: true });
  page = new Page({}, recordingNavigator());
  page.mount();
  homeSwitch = new HomeSwitch(page, arrived);
  homeSwitch.listen();
});
afterEach(() => {
  page.unmount();
  jest.useRealTimers();
});

const start = async () => {
  await homeSwitch.start({ uuid: 'new', name: 'New' }, near);
  return homeSwitch.state.get().question;
};

test.each<[string, () => void, string | undefined, string | undefined]>([
  ['the new home can\'t be read', () => meshList.mockResolvedValue({ error: 'home is closed' }), undefined, 'home is closed'],
  ['the phone has no Wi-Fi', () => networkState.mockResolvedValue({ type: 'CELLULAR', isConnected: true }), 'noWifi', undefined],
  ['the gateway of the new home is unknown', () => {}, 'noGateway', undefined],
])('the user stays in the old home if %s and they cancel', async (_, arrange, question, toast) => {
  arrange();
  expect([await start(), feedback.get().toast?.text]).toEqual([question, toast]);
  homeSwitch.ask('areas');
  homeSwitch.cancel();
  jest.runOnlyPendingTimers();
  expect(place()).toEqual(before);
  expect(bridge.sent().map(([name]) => name)).not.toContain('exitNet');
});

test('a failed switch returns to the old home', async () => {
  await start();
  homeSwitch.byAddress('10.0.0.');
  expect([place(), feedback.get().toast?.text]).toEqual([before, 'Please enter IP address']);
  homeSwitch.byAddress('10.0.0.9');
  // From the previous home.
  bridge.report('onMeshStatus', 4);
  expect(place()).toEqual(['new', '2001', '1234', 'new', '2001']);
  jest.advanceTimersByTime(6000);
  expect(homeSwitch.state.get().question).toBe('failed');
  homeSwitch.cancel();
  jest.advanceTimersByTime(600);
  expect([place(), AppGlobals.AUTHORITY]).toEqual([before, 'serviceProvider']);
  expect(bridge.sent()).toContainEqual(['switchNet', '1001', '4711', 'Old', true]);
});

test.each<[string, () => void, string | undefined]>([
  ['the phone\'s back key', () => page.unmount(), undefined],
  ['a wrong password', () => bridge.report('onMeshStatus', 9), 'Wrong password'],
  ['a join that fails', () => bridge.report('onMeshStatus', 4), 'Please try again'],
])('%s returns to the old home', async (_, leave, toast) => {
  await start();
  homeSwitch.byBluetooth(near[0]);
  jest.advanceTimersByTime(600);
  expect(place()[0]).toBe('new');
  leave();
  expect([place(), feedback.get().toast?.text]).toEqual([before, toast]);
  expect(arrived).not.toHaveBeenCalled();
});

test('there is nothing to join in a home without devices: it opens at once', async () => {
  storeHome('new', { homeDevice: { devices: [] } });
  meshList.mockResolvedValue({ meshs: [mesh('2001')] });
  await start();
  storeHome('new', { homeDevice: '0' });
  expect([place()[0], arrived.mock.calls.length]).toEqual(['new', 1]);
  page.unmount();
  expect(place()[0]).toBe('new');
});

test.each([1, 4])('a chosen area opens once the phone has joined it, whatever the previous area reports late (%i)', async late => {
  await start();
  homeSwitch.byBluetooth(near[1]);
  bridge.report('onMeshStatus', late);
  jest.advanceTimersByTime(600);
  expect(place()).toEqual(['new', '2002', '1234', 'new', '2002']);
  expect(arrived).not.toHaveBeenCalled();
  bridge.report('onMeshStatus', 1);
  expect([arrived.mock.calls.length, (page.navigation as ReturnType<typeof recordingNavigator>).visited]).toEqual([1, ['Main']]);
});

test.each([
  ['192.168.1.20', true], ['gateway.local', true], ['gateway', true], ['', false], ['192.168.1', false], ['192.168.1.300', false], ['10.0.0.1/x', false], ['-a.local', false],
])('"%s" is an address: %s', (text, isAddress) => expect(isHost(text)).toBe(isAddress));
