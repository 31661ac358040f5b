import { AppState, type AppStateStatus } from 'react-native';
import { MqttClientUtil } from '../../../cloud/MqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, homeKey, readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { HomeKitModel } from '../../../core/homeKitModel';
import { session } from '../../../core/session';
import { storeHome, storeKeys } from '../../../core/store.fixture';
import type { AppKey } from '../../../core/storedKeys';
import type { BridgeDevice } from '../../../core/types/mesh';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { leaveAccount } from '../../../home/transports/leaveAccount';
import { zonesOfYear } from '../../../mesh/day/rhythmNow';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { isOnCloud, setTransport } from '../../../mesh/transport/transport';
import { discovery, type LanService } from '../../../platform/discovery';
import { network } from '../../../platform/network';
import { recordingNavigator } from '../../screen.fixture';
import { Welcome } from './Welcome';

jest.mock('../../../cloud/MqttClientUtil/operations', () => ({
  checkCloudConnection: jest.fn(),
  mqttStart: jest.fn(), mqttClose: jest.fn(), mqttSubscribe: jest.fn(), mqttUnsubscribe: jest.fn(), mqttPublic: jest.fn(async () => true),
}));

const bridge = RecordingBridge.install();
let page: Welcome;
let visited: string[];
let announce: (service: LanService) => void;
let turnTo: (state: AppStateStatus) => void;
/** The cloud's replies by a part of the URL. Without an entry, it doesn't answer. */
let replies: Record<string, object> = {};

function start(stored: Partial<Record<AppKey, string>> = {}): void {
  const unset = { phone: '0', token: '0', customer: '0', homeUid: '0', using: '0', firstUsing: '0', updateApk: '0', fingerPrint: '0', homeList: '0' };
  storeKeys({ ...unset, ...stored });
  Object.assign(AppGlobals, { AUTHORITY: stored.customer ?? 0, MESH_DEMO: 0, USING_PWD: '', ALL_DEVICES_NUM: 0, ADD_ALL_ROOM_ID: -1, HOMEKIT_BTADDR: '', WIFI_GATE_WAY_BTADDR: '' });
  setTransport('bluetooth');
  RemoteUtil.BLE_MANAGER_STATE = 'on';
  Object.assign(PingUtil, { IS_FIRST_JOIN_MESH: false, IS_PING_SINGLE: false });
  const navigator = recordingNavigator();
  ({ visited } = navigator);
  page = new Welcome({}, navigator);
  page.mount();
  page.focus();
  bridge.sent();
}

const sent = () => bridge.sent().map(([name]) => name);

beforeEach(() => {
  jest.useFakeTimers();
  replies = {};
  jest.spyOn(globalThis, 'fetch').mockImplementation(url => {
    const reply = Object.entries(replies).find(([part]) => String(url).includes(part))?.[1];
    return reply ? Promise.resolve(new Response(JSON.stringify(reply))) : new Promise(() => {});
  });
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    turnTo = listener as typeof turnTo;
    return { remove() {} } as ReturnType<typeof AppState.addEventListener>;
  });
  jest.spyOn(network, 'onChange').mockReturnValue(() => {});
  jest.spyOn(discovery, 'search').mockImplementation(found => {
    announce = found;
    return () => {};
  });
});

afterEach(() => {
  page.unmount();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('without an account the splash ends after 3 s and nothing opens', () => {
  start({ firstUsing: '1' });
  expect([AppGlobals.UUID, AppGlobals.MESH_ID]).toEqual(['', '']);
  jest.advanceTimersByTime(2900);
  expect(page.state.isSplash).toBe(true);
  jest.advanceTimersByTime(200);
  expect([page.state.isSplash, visited]).toEqual([false, []]);
});

test('with an account the main page opens after 3 s without the cloud; providers get their own page', () => {
  start({ firstUsing: '1', phone: 'a@b.c', token: 't', customer: 'user' });
  jest.advanceTimersByTime(3100);
  // The splash stays beside the next screen while that one slides in.
  expect([visited, page.state.isLeaving]).toEqual([['Main'], true]);
  jest.advanceTimersByTime(1000);
  expect(page.state.isLeaving).toBe(false);
  page.unmount();
  start({ firstUsing: '1', phone: 'a@b.c', token: 't', customer: 'dealer', homeUid: 'h', using: '1' });
  expect(AppGlobals.UUID).toBe('');
  jest.advanceTimersByTime(3100);
  expect([visited, ConfigStore.getValue('using')]).toEqual([['LoginNoHome'], '0']);
});

const homes = [{ uuid: 'h', name: 'Home', homes: [{ meshId: '5', password: '1111', name: 'One' }, { meshId: '6', password: '2222', name: 'Two' }] }];
const atHome = { firstUsing: '1', phone: 'a@b.c', token: 't', homeUid: 'h', using: '6', homeList: JSON.stringify(homes) };

test('offline the remembered home opens at once, and its data are read anew as soon as the cloud is back', async () => {
  start({ ...atHome, customer: 'manage' });
  events.emit('network_error', 1);
  await jest.advanceTimersByTimeAsync(600);
  expect([visited, AppGlobals.LOGIN_STATUS]).toEqual([['Main'], 2]);
  expect(bridge.sent()).toContainEqual(['switchNet', '6', '2222', 'Home', true]);
  page.blur();
  await jest.advanceTimersByTimeAsync(10_000);
  replies = { 'api/home/v1': { result: true, body: homes } };
  await jest.advanceTimersByTimeAsync(10_000);
  const asked = jest.mocked(fetch).mock.calls.map(([url]) => new URL(String(url)).pathname);
  expect(asked).toEqual(expect.arrayContaining(['devices', 'scenes', 'groups', 'rhythms', 'meshs'].map(name => expect.stringMatching(`/h/.*${name}$`) as string)));
  expect([AppGlobals.LOGIN_STATUS, page.isPending('repeatLogin')]).toEqual([2, false]);
});

test('on a slow network, the stored home is joined before the list of homes arrives, and not again afterwards', async () => {
  const [{ uuid, name, homes: [, mesh] }] = homes;
  const list = [{ uuid, name, homes: [mesh] }];
  jest.mocked(fetch).mockImplementation(async url => {
    await new Promise(resolve => setTimeout(resolve, 2000));
    return new Response(JSON.stringify(String(url).includes('api/home/v1') ? { result: true, body: list } : {}));
  });
  start({ ...atHome, customer: 'owner', homeList: JSON.stringify(list) });
  const joinsIn = async (ms: number) => {
    await jest.advanceTimersByTimeAsync(ms);
    return sent().filter(call => call === 'switchNet').length;
  };
  expect([await joinsIn(1100), await joinsIn(2000), visited]).toEqual([1, 0, ['Main']]);
});

test('offline the cloud is asked for the homes once every ten seconds', async () => {
  start({ ...atHome, customer: 'manage' });
  jest.mocked(fetch).mockImplementation(url => (String(url).includes('api/home/v1') ? Promise.reject(new TypeError()) : new Promise(() => {})));
  events.emit('network_error', 1);
  await jest.advanceTimersByTimeAsync(600);
  page.blur();
  jest.mocked(fetch).mockClear();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(jest.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('api/home/v1'))).toHaveLength(6);
});

test('the list of firmware functions is requested until the service answers', async () => {
  replies = { deviceFunction: { error: 'busy' } };
  start({ firstUsing: '1' });
  const asksIn = async (minutes: number) => {
    jest.mocked(fetch).mockClear();
    await jest.advanceTimersByTimeAsync(60_000 * minutes);
    return jest.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('deviceFunction')).length;
  };
  expect(await asksIn(12)).toBe(2);
  replies = { deviceFunction: { deviceFunctionS: [] } };
  expect([await asksIn(12), await asksIn(12)]).toEqual([1, 0]);
});

test.each(['broker_lost', 'network_error'] as const)('%s, again and again, ends no session and does not keep the app from asking the cloud', async event => {
  start({ ...atHome, customer: 'manage' });
  page.blur();
  jest.mocked(fetch).mockClear();
  for (let second = 0; second < 15; second += 5) {
    events.emit(event, 1);
    expect(AppGlobals.LOGIN_STATUS).toBe(2);
    await jest.advanceTimersByTimeAsync(5000);
  }
  expect(jest.mocked(fetch).mock.calls.map(([url]) => String(url))).toContainEqual(expect.stringContaining('api/home/v1'));
});

test.each([
  ['user', 'Main', 'h', [['switchNet', '6', '2222', 'Home', true]]], ['dealer', 'LoginNoHome', '0', []],
])('if the cloud doesn\'t list the homes of a %s, the stored ones are used; only a provider has to choose', (customer, screen, home, joined) => {
  start({ ...atHome, customer });
  jest.advanceTimersByTime(3600);
  expect([visited, AppGlobals.HOME_LIST, ConfigStore.getValue('homeUid'), bridge.sent().filter(([name]) => name === 'switchNet')]).toEqual([[screen], homes, home, joined]);
});

test('a user who logs out before the type of the account is known stays logged out', async () => {
  AppGlobals.SKYFERN_ID = 't';
  jest.mocked(fetch).mockImplementation(async () => {
    await new Promise(answered => setTimeout(answered, 8000));
    return new Response(JSON.stringify({ result: true, body: { customerType: 'dealer' } }));
  });
  start({ ...atHome, customer: 'visiter', homeUid: '0', using: '0' });
  await jest.advanceTimersByTimeAsync(6500);
  leaveAccount();
  await jest.advanceTimersByTimeAsync(9000);
  expect([ConfigStore.getValue('customer'), visited]).toEqual(['0', ['Main']]);
});

test('a session that ends leads to the log-in once, and again after the next log-in', () => {
  start({ firstUsing: '1', phone: 'a@b.c', token: 't', customer: 'manage' });
  visited.length = 0;
  events.emit('token_out_time', 0);
  events.emit('network_error', 1);
  events.emit('network_error', 0);
  events.emit('token_out_time', 0);
  expect([visited, AppGlobals.LOGIN_STATUS, page.isPending('repeatLogin')]).toEqual([['top', 'Login'], 0, false]);
  expect(MqttClientUtil.mqttClose).toHaveBeenCalled();
  session.begin();
  events.emit('token_out_time', 0);
  expect(visited).toEqual(['top', 'Login', 'top', 'Login']);
});

test('a session that ends during the virtual experience opens the log-in only afterwards', () => {
  start({ firstUsing: '1', phone: 'a@b.c', token: 't', customer: 'manage' });
  AppGlobals.MESH_DEMO = 1;
  events.emit('token_out_time', 0);
  events.emit('network_error', 1);
  expect([visited, page.isPending('repeatLogin')]).toEqual([[], false]);
  AppGlobals.MESH_DEMO = 0;
  events.emit('token_out_time', 0);
  expect(visited).toEqual(['top', 'Login']);
});

test('going back from an interrupted log-in still opens the page for the role of the account', async () => {
  start({ firstUsing: '1' });
  page.open('Login');
  page.blur();
  storeKeys({ phone: 'x', token: 'x' });
  AppGlobals.LOGIN_STATUS = 2;
  replies = { 'customer/v1/detail': { result: true, body: { customerType: 'dealer' } }, 'api/home/v1': { result: true, body: [] } };
  page.focus();
  await jest.advanceTimersByTimeAsync(3100);
  expect([visited, AppGlobals.AUTHORITY]).toEqual([['Login', 'LoginNoHome'], 'dealer']);
});

test('after a visit to Apple Home, the account returns to its last home', async () => {
  const home = { uuid: 'home', name: 'Lakeside', homes: [{ meshId: '5', password: 'pwd', name: 'Lakeside' }] };
  start({ firstUsing: '1' });
  page.open('Light');
  page.blur();
  storeKeys({ phone: 'x', token: 'x', customer: 'owner', homeUid: 'home', using: '5', homeRoles: '{"home":"manage"}' });
  Object.assign(AppGlobals, { LOGIN_STATUS: 2, AUTHORITY: 0, UUID: '', MESH_ID: '123' });
  replies = { 'api/home/v1': { result: true, body: [home] } };
  HomeKitModel.IS_HOME_KIT_MODEL = true;
  turnTo('background');
  turnTo('active');
  await jest.advanceTimersByTimeAsync(100);
  expect([AppGlobals.UUID, AppGlobals.MESH_ID]).toEqual(['', '123']);
  HomeKitModel.IS_HOME_KIT_MODEL = false;
  page.focus();
  await jest.advanceTimersByTimeAsync(100);
  expect([AppGlobals.UUID, AppGlobals.MESH_ID, AppGlobals.AUTHORITY]).toEqual(['home', '5', 'manage']);
});

test('away from home the cloud connection is used, even if the gateway becomes known late', async () => {
  replies = {
    'api/home/v1': { result: true, body: [{ uuid: 'home', name: 'Lakeside', homes: [{ meshId: '5', password: 'pwd', name: 'Lakeside' }] }] },
    '/gateway?': { homeGateways: [{ bdAddr: 'AA:00:00:00:00:01' }] },
    gwBdAddr: { exist: true },
  };
  const answer = jest.mocked(fetch).getMockImplementation()!;
  jest.mocked(fetch).mockImplementation(async (url, ...rest) => {
    if (String(url).includes('/gateway?')) await new Promise(resolve => setTimeout(resolve, 3500));
    return answer(url, ...rest);
  });
  start({ firstUsing: '1', phone: 'x', token: 'x', customer: 'owner', homeUid: 'home', using: '5' });
  await jest.advanceTimersByTimeAsync(3400);
  expect([visited, isOnCloud()]).toEqual([['Main'], false]);
  await jest.advanceTimersByTimeAsync(6000);
  expect(isOnCloud()).toBe(true);
  expect(jest.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('/gateway?'))).toHaveLength(1);
});

test.each(['bluetooth', 'cloud'] as const)('the clocks of the mesh are set on joining by %s, once a day, and when summer time begins', transport => {
  start({ firstUsing: '1' });
  jest.setSystemTime(new Date(2027, 0, 1, 20));
  const beAtHome = () => ConfigStore.putValue(homeKey(AppGlobals.UUID, 'zone'), zonesOfYear());
  beAtHome();
  setTransport(transport);
  if (transport === 'cloud') events.emit('mesh_status', 1);
  else bridge.report('onMeshStatus', 1);
  expect(sent()).toContain('timeSet');
  // The time isn't sent again each time that the phone reports its presence.
  const timesSetIn = (hours: number) => {
    jest.advanceTimersByTime(hours * 3_600_000);
    const later = sent();
    expect(later).toContain('phoneInMesh');
    return later.filter(name => name === 'timeSet').length;
  };
  expect([timesSetIn(3), timesSetIn(3), timesSetIn(3)]).toEqual([0, 1, 0]);
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(new Date().getTimezoneOffset() - 60);
  beAtHome();
  expect(timesSetIn(3)).toBe(1);
});

test('the mesh is pinged as a whole only when something has changed', () => {
  start({ firstUsing: '1', fingerPrint: 'same' });
  bridge.report('deviceNum', 5);
  expect(sent()).toContain('pingDelay');
  bridge.report('onFingerPrintStatus', 'same');
  // The phone comes near while the cloud's ping still runs.
  bridge.report('deviceNum', 5);
  expect(sent()).toEqual(['apiGetFingerPrint']);
  bridge.report('onFingerPrintStatus', 'same');
  expect(sent()).toContain('pingDelay');
  AppGlobals.ALL_DEVICES = Array<BridgeDevice>(5);
  bridge.report('deviceNum', 5);
  sent();
  bridge.report('onFingerPrintStatus', 'same');
  AppGlobals.ALL_DEVICES = [];
  expect([PingUtil.PING_STATUS, sent()]).toEqual([PingUtil.PING_FINISH, []]);
  bridge.report('deviceNum', 5);
  sent();
  bridge.report('onFingerPrintStatus', 'other');
  expect(sent()).toContain('pingDelay');
});

test('the pings for a newly added device end after a while, and start afresh for the next one', () => {
  start({ firstUsing: '1' });
  const pings = (address: string) => {
    Object.assign(PingUtil, { IS_PING_SINGLE: true });
    AppGlobals.ADD_SINGLE_BTADDR = address;
    bridge.report('onMeshStatus', 1);
    sent();
    jest.advanceTimersByTime(5000);
    const early = sent().filter(name => name === 'pingDelay').length;
    jest.advanceTimersByTime(60_000);
    return [early, PingUtil.IS_PING_SINGLE];
  };
  expect(pings('AA:BB:CC:DD:EE:01')).toEqual([2, false]);
  expect(pings('AA:BB:CC:DD:EE:02')).toEqual([2, false]);
  AppGlobals.ADD_SINGLE_BTADDR = '';
});

test('a lost mesh is reached through the cloud after 10 s, if the gateway is online and the phone isn\'t back', async () => {
  start({ firstUsing: '1', phone: 'a@b.c', customer: 'owner', homeUid: 'h', using: '1' });
  replies = { gwBdAddr: { exist: true } };
  AppGlobals.HOMEKIT_BTADDR = 'AA:00:00:00:00:01';
  bridge.report('onMeshStatus', 1);
  bridge.report('onMeshStatus', 3);
  await jest.advanceTimersByTimeAsync(11_000);
  expect(RemoteUtil.SET_DATA_TRANSMIT_BY_BLE).toBe(true);
  bridge.report('onMeshStatus', 0);
  await jest.advanceTimersByTimeAsync(9000);
  expect(RemoteUtil.SET_DATA_TRANSMIT_BY_BLE).toBe(true);
  await jest.advanceTimersByTimeAsync(1500);
  expect(RemoteUtil.SET_DATA_TRANSMIT_BY_BLE).toBe(false);
  bridge.report('onMeshStatus', 1);
  expect(RemoteUtil.SET_DATA_TRANSMIT_BY_BLE).toBe(true);

  bridge.report('onMeshStatus', 0);
  await jest.advanceTimersByTimeAsync(5000);
  bridge.report('onMeshStatus', 1);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(RemoteUtil.SET_DATA_TRANSMIT_BY_BLE).toBe(true);

  bridge.report('onMeshStatus', 0);
  await jest.advanceTimersByTimeAsync(5000);
  AppGlobals.UUID = 'another';
  await jest.advanceTimersByTimeAsync(20_000);
  expect(RemoteUtil.SET_DATA_TRANSMIT_BY_BLE).toBe(true);
});

test.each([
  ['owner', ['Main']],
  ['dealer', ['Main', 'top', 'LoginNoHome']],
])('on a slow network, an account that last visited another home (%s) still gets its own', async (customerType, screens) => {
  const answers: Record<string, object> = { 'customer/v1/detail': { customerType }, 'api/home/v1': homes };
  jest.mocked(fetch).mockImplementation(async url => {
    await new Promise(answered => setTimeout(answered, 4000));
    return new Response(JSON.stringify({ result: true, body: Object.entries(answers).find(([part]) => String(url).includes(part))?.[1] }));
  });
  start({ ...atHome, customer: 'visiter', homeUid: 'visited', using: '77' });
  await jest.advanceTimersByTimeAsync(9000);
  expect([visited, AppGlobals.UUID, ConfigStore.getValue('homeUid'), ConfigStore.getValue('customer')]).toEqual([screens, '', '0', customerType]);
});

test('of a home that was removed elsewhere nothing is left when the app comes back; the virtual home stays', async () => {
  start({ firstUsing: '1', phone: 'a@b.c', token: 't', customer: 'owner', homeUid: 'h', using: '1', homeList: JSON.stringify([{ uuid: 'h', name: 'H', homes: [] }]) });
  storeHome('h', { homeGroup: { groups: [] }, latitude: '47' });
  bridge.report('onMeshStatus', 1);
  replies = { 'api/home/v1': { result: true, body: [] } };
  const comeBack = async () => {
    turnTo('background');
    turnTo('active');
    await jest.advanceTimersByTimeAsync(10);
    return [AppGlobals.UUID, ConfigStore.getValue('homeUid'), ConfigStore.getValue(homeKey('h', 'homeGroup')), ConfigStore.getValue(homeKey('h', 'latitude')), readJson('homeList')];
  };
  AppGlobals.MESH_DEMO = 1;
  expect((await comeBack()).slice(0, 2)).toEqual(['h', 'h']);
  AppGlobals.MESH_DEMO = 0;
  // Before the answer arrives, the user has become a visitor.
  const visiting = comeBack();
  AppGlobals.AUTHORITY = AppGlobals.VISITER;
  expect((await visiting).slice(0, 2)).toEqual(['h', 'h']);
  AppGlobals.AUTHORITY = 'owner';
  bridge.sent();
  const removed = jest.fn();
  const off = events.on('using_home_delete', removed);
  expect(await comeBack()).toEqual(['', '0', '0', '0', []]);
  off();
  expect([removed.mock.calls, sent().includes('exitNet')]).toEqual([[[1]], true]);
});

test.each([false, true])('the name of a home removed while the app was closed is kept for a message; main page already open: %s', async isOpen => {
  replies = { 'api/home/v1': { result: true, body: [{ uuid: 'other', name: 'Other', homes: [] }] } };
  start({ ...atHome, customer: 'manage' });
  if (isOpen) page.leave();
  await jest.advanceTimersByTimeAsync(10);
  expect([AppGlobals.UUID, ConfigStore.getValue('homeUid'), AppGlobals.LOST_HOME]).toEqual(['', '0', 'Home']);
});

test.each<[string, () => void]>([
  ['the start', () => {
    page.login.restart();
    page.leave();
  }],
  ['a return to the app', () => {
    turnTo('background');
    turnTo('active');
  }],
  ['a cloud that is back', () => {
    page.login.repeat();
    jest.advanceTimersByTime(10_000);
  }],
])('a home that was made while the list of homes was on its way stays: %s', async (_, ask) => {
  start({ ...atHome, customer: 'manage' });
  page.leave();
  replies = { 'api/home/v1': { result: true, body: homes } };
  ask();
  AppGlobals.UUID = 'new';
  ConfigStore.putValue('homeUid', 'new');
  await jest.advanceTimersByTimeAsync(10);
  expect(AppGlobals.UUID).toBe('new');
});

test('a gateway that comes back at another address is remembered there', () => {
  start({ firstUsing: '1', homeUid: 'h', using: '1' });
  const ask = jest.spyOn(HomeMeshService, 'getMeshNum').mockResolvedValue();
  announce({ name: 'h', hostName: '10.0.0.2', port: 1883 });
  announce({ name: 'h', hostName: 'fe80::1', port: 1883 });
  expect(ask).not.toHaveBeenCalled();
  announce({ name: 'h', hostName: '10.0.0.9', port: 1884 });
  expect(ask.mock.calls).toEqual([['10.0.0.9', '1884']]);
  expect(GatewayAppProtocol.SCAN_GATEWAY_IPS).toEqual([{ name: 'h', hostName: '10.0.0.9', port: 1884 }]);
});

test('with Bluetooth off the home\'s gateway on the LAN is asked at once, whether or not the cloud answers', () => {
  start({ firstUsing: '1', homeUid: 'h', using: '1' });
  const ask = jest.spyOn(HomeMeshService, 'getMeshNum').mockResolvedValue();
  page.adapterState('off');
  announce({ name: 'h', hostName: '10.0.0.2', port: 1883 });
  expect(ask.mock.calls).toEqual([['10.0.0.2', '1883']]);
});

test('an optional upgrade is offered once for each version, a forced one always, and the start goes on afterwards', async () => {
  const isOffered = async (force: boolean, known: string) => {
    start({ firstUsing: '1', updateApk: known });
    replies = { appUpgrade: { exists: true, downloadUrl: 'u', force, major: 2, minor: 0, revision: 1, contents: [{ lang: 'en', contents: 'a\\nb' }] } };
    bridge.report('version', '1.0.0');
    await jest.advanceTimersByTimeAsync(10);
    const isShown = page.state.isUpdate;
    if (isShown) page.upgrade.close();
    const known2 = String(ConfigStore.getValue('updateApk'));
    expect([page.state.isUpdate, isShown && page.state.isSplash]).toEqual([false, false]);
    page.unmount();
    return [isShown, known2] as const;
  };
  const [first, known] = await isOffered(false, '0');
  expect([first, (await isOffered(false, known))[0], (await isOffered(true, known))[0]]).toEqual([true, false, true]);
});

test('after an offered upgrade, a user with an account gets to the main page even without the cloud', () => {
  start({ firstUsing: '1', phone: 'a@b.c', token: 't', customer: 'user' });
  page.setState({ isUpdate: true });
  jest.advanceTimersByTime(6000);
  expect(visited).toEqual([]);
  page.upgrade.close();
  // Until then the log-in options stay hidden.
  expect(page.state).toMatchObject({ isUpdate: false, isSplash: false, isLeaving: true });
  jest.advanceTimersByTime(3100);
  expect(visited).toEqual(['Main']);
});
