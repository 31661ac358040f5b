import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { AppGlobals } from '../../core/AppGlobals';
import { events, type EventName } from '../../core/events';
import { feedback } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import { LoadingKind } from '../../core/LoadingKind';
import { storeKeys } from '../../core/store.fixture';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { putUnits } from '../../mesh/devices/units';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { HomeTab } from '../../screens/home/HomeTab/HomeTab';
import { type CloudHomeFixture, hear, openCloudHome, settled, store } from '../cloudHome.fixture';
import { refreshLists } from '../data/ServerUtil/lists';
import { until } from './home.fixture';

const GATEWAY = 'AA:BB:CC:00:00:0F';
const COMPANY = 32771;
const V5 = '/api-home/v5/homes/lakeside';

let at: CloudHomeFixture;
let bridge: RecordingBridge;
let page: HomeTab;

beforeEach(async () => {
  at = await openCloudHome();
  bridge = RecordingBridge.install();
  loadProducts([{ productId: 60, companyId: COMPANY, deviceType: '1280', functions: [], attributes: { gatewayType: 'homekit' } }]);
  for (const suffix of ['homeGroup', 'homeDeviceUnit', 'homeScene', 'homeAirSystem'] as const) store(suffix, undefined);
  storeKeys({ goToHomeApp: '1', homeUid: 'lakeside', using: '1001' });
  Object.assign(AppGlobals, { LOGIN_STATUS: 2, JOIN_MESH: 0, HOMEKIT_IP: '', HOMEKIT_BTADDR: '', HOME_LIST: [{ uuid: 'lakeside', name: 'Lakeside', homes: [] }] });
  page = new HomeTab({}, { navigate: () => {}, push: () => {}, goBack: () => {}, pop: () => {}, popToTop: () => {} });
  page.mount();
  await settled();
  at.arrived();
  bridge.sent();
});

afterEach(async () => {
  page.unmount();
  await at.close();
});

const requests = async () => {
  await settled();
  return at.arrived().map(what => what.replace(V5, '').replace(/\?.*/, ''));
};

describe('a change by another user', () => {
  test.each<[resourceType: string, action: string, read: string, event: EventName]>([
    ['Group', 'update', 'GET /groups', 'home_group'],
    ['homeScene', 'create', 'GET /scenes', 'home_scene'],
    ['DeviceUnitAttr', 'update', 'GET /meshs/devices/units', 'home_device_unit'],
    ['DeviceUnitGroup', 'update', 'GET /meshs/devices/units/groups', 'home_device_unit_group'],
    ['Mesh', 'update', 'GET /meshs', 'home_mesh'],
    ['AirSystem2', 'update', 'GET /airSystem2s', 'home_air_system'],
    ['AdvanceSceneDetail', 'update', 'GET /advanceSceneDetail', 'mesh_advance_scene_detail'],
  ])('of a %s (%s) is loaded and reported', async (resourceType, action, read, event) => {
    at.home.advanceSceneDetail = '{}';
    const heard = hear(event);
    events.emit('push_emitter', { resourceType, action });
    expect(await requests()).toContain(read);
    expect(heard.length).toBe(1);
  });

  test('is loaded again after half a minute if that fails, and changes nothing until then', async () => {
    const before = readHome('homeGroup');
    const heard = hear('home_group');
    const again = jest.spyOn(page, 'after');
    at.installation.faults.push({ route: `GET ${V5}/groups`, kind: 'error', times: 1 });
    events.emit('push_emitter', { resourceType: 'Group', action: 'update' });
    await requests();
    events.emit('push_emitter', { resourceType: 'Group', action: 'create' });
    expect([await requests(), heard, readHome('homeGroup')]).toEqual([[], [], before]);
    const [[, ms, step]] = again.mock.calls;
    step();
    expect([ms, await requests(), heard.length]).toEqual([30_000, ['GET /groups'], 1]);
  });

  test('of the members changes the user\'s role, or closes the home if the user was removed', async () => {
    AppGlobals.LOGIN_STATUS = 2;
    const [own] = at.home.members;
    own.authorities = ['user'];
    events.emit('push_emitter', { resourceType: 'Home', action: 'update' });
    await settled();
    expect([AppGlobals.AUTHORITY, AppGlobals.UUID]).toEqual(['user', 'lakeside']);
    at.home.members = at.home.members.filter(member => member !== own);
    events.emit('push_emitter', { resourceType: 'Home', action: 'update' });
    await settled();
    expect([AppGlobals.UUID, page.state]).toMatchObject(['', { lostHome: 'Lakeside' }]);
  });

  test('closes no home while the list of homes can\'t be loaded', async () => {
    AppGlobals.HOME_LIST = [];
    at.installation.faults.push({ route: 'GET /cloud/api/home/v1', kind: 'error' });
    events.emit('push_emitter', { resourceType: 'Home', action: 'update' });
    await settled();
    expect(AppGlobals.UUID).toBe('lakeside');
  });

  test('of several devices is loaded only once', async () => {
    const heard = hear('home_device');
    for (const bdAddr of ['1', '2', '3']) events.emit('push_emitter', { resourceType: 'Device', action: 'update', bdAddr });
    await new Promise(resolve => setTimeout(resolve, 150));
    expect([await requests(), heard]).toMatchObject([['GET /meshs/devices'], [{ bdAddr: '3' }]]);
  });

  test('that deletes a pinned device takes its tile off the home tab', async () => {
    const pinned = () => page.state.quickData.flatMap(tile => ('quickId' in tile && !tile.isGroup ? tile.quickId : []));
    page.showShortcuts([]);
    await until(() => pinned().length === 3);
    const [deleted, ...others] = pinned();
    at.home.units = at.home.units.filter(({ bdAddr }) => bdAddr !== deleted);
    events.emit('push_emitter', { resourceType: 'Device', action: 'delete', bdAddr: String(deleted) });
    await until(() => pinned().length < 3);
    expect(pinned()).toEqual(others);
  });

  test('of the air systems doesn\'t move any tiles', async () => {
    Object.assign(at.home, { airSystems: [], airSystem2s: [] });
    page.showShortcuts([]);
    const heard = hear('quick_data');
    await until(() => heard.length > 0);
    events.emit('push_emitter', { resourceType: 'AirSystem', action: 'update' });
    await until(() => heard.length > 1);
    await settled();
    expect(new Set(heard.map(tiles => JSON.stringify(tiles)))).toHaveProperty('size', 1);
  });

  test('that deletes a device removes it from all lists and closes its pages, even without a mesh report', async () => {
    const [deleted, left] = at.home.devices.map(({ bdAddr }) => bdAddr);
    store('homeDevice', structuredClone({ devices: at.home.devices }));
    putUnits([deleted, left].map(controlId => ({ controlId, index: 0 }) as DeviceUnitRecord));
    at.home.devices = at.home.devices.filter(({ bdAddr }) => bdAddr !== deleted);
    const [heard, closed] = [hear('home_device_unit_group'), hear('delete_device')];
    // One notification covers several devices. The one that it names was only changed.
    events.emit('push_emitter', { resourceType: 'Device', action: 'delete', bdAddr: left });
    await until(() => heard.length > 0);
    expect([AppGlobals.ALL_DEVICES_UNITS.map(({ controlId }) => controlId), closed]).toEqual([[left], [deleted]]);
  });

  test('that creates the records of a lamp again requests the mesh\'s devices, as the lamp never left the mesh', async () => {
    putUnits([]);
    events.emit('push_emitter', { resourceType: 'Device', action: 'create', bdAddr: at.home.devices[0].bdAddr });
    await until(() => bridge.sent().some(([name]) => name === 'allDevices'));
  });

  test('that deletes a device while the app is in the background is applied when it returns', async () => {
    const [deleted, remade] = at.home.devices.map(({ bdAddr }) => bdAddr);
    store('homeDevice', structuredClone({ devices: at.home.devices }));
    at.home.devices = at.home.devices.filter(({ bdAddr }) => bdAddr !== deleted && bdAddr !== remade);
    // This device is being changed to another product, and will get new records.
    PingUtil.CHANGE_PID_MAC = [{ btAddr: remade, pid: 1, isFlag: true, remaking: { name: 'Desk', group: [], places: [], isDeleted: true } }];
    const closed = hear('delete_device');
    await refreshLists();
    await settled();
    PingUtil.CHANGE_PID_MAC = [];
    expect(closed).toEqual([deleted]);
  });
});

test('joining a home without devices ends the busy overlay once its list has arrived', async () => {
  at.home.devices = [];
  store('homeDevice', undefined);
  events.emit('loading', LoadingKind.JOIN);
  bridge.report('onMeshStatus', MeshState.JOIN_FAILED);
  expect(feedback.get().busy).toBe('Please wait');
  await settled();
  expect(feedback.get().busy).toBeUndefined();
});

describe('an invitation to another home', () => {
  beforeEach(() => void at.cloud.data.invitations.push({
    uid: 'invitation', homeUid: 'cabin', homeUserName: 'Robin', userName: 'Robin', invitedUserName: 'demo@lumeno.example',
    authorities: ['user'], status: 'invite', createdAt: '2026-01-02T03:04:05',
  }));

  test('doesn\'t replace a dialog that the user has opened meanwhile', async () => {
    const visit = async (dialog?: 'homes') => {
      events.emit('custom_tab_bar', 1);
      if (dialog) page.showModal(dialog);
      await settled();
      return page.state.dialog;
    };
    expect(await visit('homes')).toBe('homes');
    page.onRequestClose();
    expect(await visit()).toBe('invitation');
  });

  test('isn\'t shown again by a late response after the user has answered it', async () => {
    page.onRequestClose();
    at.installation.faults.push({ route: '/cloud/api/homeUserInvite/v1/detail', kind: 'slow', value: 100, times: 1 });
    for (const tab of [5, 1]) events.emit('custom_tab_bar', tab);
    await until(() => page.state.dialog === 'invitation');
    await page.answers.invited('refuse');
    await settled();
    expect(page.state.dialog).toBeUndefined();
  });
});

describe('the home\'s gateway', () => {
  const list = (controlId = GATEWAY) => events.emit('gateWays', [{ controlId, pid: 60, cid: COMPANY } as DeviceUnitRecord]);
  const asked = () => bridge.sent().filter(([name]) => name === 'getIpInfo').length;

  test('is looked up on the server once, but again after a list that could not be read', async () => {
    at.home.gateways = [{ bdAddr: GATEWAY, ip: '', version: '', online: true }];
    at.installation.faults.push({ route: `GET ${V5}/gateway`, kind: 'error', times: 1 });
    const seen: string[][] = [];
    for (let i = 0; i < 3; i++) {
      list();
      seen.push(await requests());
    }
    expect(seen).toEqual([['GET /gateway'], ['GET /gateway'], []]);
  });

  test('is asked for its address once, and answers of other devices are ignored', async () => {
    const answer = (addr: number[]) => bridge.report('onIpCurrentGet', { srcType: 2, addr, ip: [192, 168, 1, -56] });
    answer([]);
    list();
    list();
    expect(asked()).toBe(1);
    answer([1, 0, 0, 0xcc, 0xbb, 0xaa]);
    expect(AppGlobals.HOMEKIT_IP).toBe('');
    answer([0x0f, 0, 0, 0xcc, 0xbb, 0xaa]);
    expect(AppGlobals.HOMEKIT_IP).toBe('192.168.1.200');
    events.emit('push_emitter', { resourceType: 'Gateway', action: 'offline' });
    expect(AppGlobals.HOMEKIT_IP).toBe('');
    list();
    expect(asked()).toBe(1);
    answer([0, 0, 0, 0, 0, 0]);
    expect(AppGlobals.HOMEKIT_IP).toBe('192.168.1.200');
    await settled();
  });

  test('is forgotten when it is deleted, but not when another one is', () => {
    list();
    for (const last of [200, 30]) bridge.report('onIpCurrentGet', { srcType: 2, addr: [], ip: [192, 168, 1, last] });
    const known = () => [AppGlobals.HOMEKIT_BTADDR, AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR, AppGlobals.HOMEKIT_IP];
    events.emit('delete_device', 'AA:BB:CC:00:00:10');
    expect(known()).toEqual([GATEWAY, GATEWAY, '192.168.1.200']);
    events.emit('delete_device', GATEWAY);
    expect(known()).toEqual(['', '', '']);
  });

  test('is asked until it reports its address', async () => {
    jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
    list();
    await jest.advanceTimersByTimeAsync(10_000);
    expect(asked()).toBe(3);
    bridge.report('onIpCurrentGet', { srcType: 2, addr: [], ip: [0, 0, 0, 0] });
    expect(AppGlobals.HOMEKIT_IP).toBe('');
    bridge.report('onIpCurrentGet', { srcType: 2, addr: [], ip: [192, 168, 1, 200] });
    await jest.advanceTimersByTimeAsync(60_000);
    expect([asked(), AppGlobals.HOMEKIT_IP]).toEqual([0, '192.168.1.200']);
    jest.useRealTimers();
  });
});
