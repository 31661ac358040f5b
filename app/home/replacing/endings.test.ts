import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { forgetMesh } from '../../core/lifetimes';
import type { BridgeDevice, DeviceUnitRecord } from '../../core/types/mesh';
import { hexStringToBytesInv } from '../../mesh/BleUtil/addresses';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { isOnCloud, takeRoad } from '../../mesh/road/road';
import { files } from '../../platform/files';
import { hub } from '../hub/hub.fixture';
import { ReplaceUtil } from '../roads/ReplaceUtil';
import { replacing } from './Replacing';
import type { Replacement } from './Replacement';

const OLD = 'AA:00:00:00:00:01';
const NEW = 'BB:00:00:00:00:02';
const LAMP = { pid: 37, cid: 32771 };
const SWITCH_WITH_LOAD = { pid: 23, cid: 32771 };

const written = jest.fn();
const device = (btAddrStr: string, profileVer = 27) => ({ btAddrStr, profileVer, appId: 1, versionMajor: 1, versionMinor: 0, unitInfoList: [], vendorList: [] }) as unknown as BridgeDevice;

async function start(change: Partial<Replacement> = {}): Promise<void> {
  hub.open();
  AppGlobals.MESH_PWD = '4711';
  replacing.start({ btAddr: OLD, found: { btAddr: NEW, level: 1, ...LAMP }, read: async () => ({ writes: [written, written], isPlaced: () => true }), ...change });
  await pass(0);
}

const report: typeof hub.bridge.report = (name, payload) => hub.bridge.report(name, payload);
const added = (addr: string, status = 0) => report('onDeviceAddStatus', { status, addr });
const link = (status: number, addr: string) => report('onDeviceStatusChanged', { status, addr, vBtAddr: addr });
const READY = 2;
const LOST = 1;
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** Runs a replacement until the device has been sent its new address. */
async function move(change?: Partial<Replacement>): Promise<void> {
  await start(change);
  added(NEW);
  report('allDevices', [device(NEW)]);
  await pass(0);
}

async function write(): Promise<void> {
  await move();
  report('onTouchStatus', { status: 1 });
  link(READY, OLD);
  await pass(200);
}

beforeEach(() => written.mockClear());

const CONNECTION = 'The connection times out, exit the APP, try to turn on and off the Bluetooth of the phone, and try again';
const FAILED = 'Operation failed';

const BOTH = [NEW, OLD];

test.each<[what: string, happens: () => Promise<unknown>, message: string, reset: string[]]>([
  ['nobody answers the add', async () => { await start(); await pass(30_000); }, CONNECTION, [NEW]],
  ['the new device is never listed', async () => { await start(); added(NEW); await pass(30_000); }, FAILED, [NEW]],
  ['its profile is too old, and there is no newer firmware', async () => {
    globalThis.fetch = async () => new Response('{"result":true,"body":[{"appId":1,"versionMajor":1,"versionMinor":0}]}');
    await start();
    added(NEW);
    report('allDevices', [device(NEW, 2)]);
    await pass(0);
  }, 'Device not supported and cannot be replaced', [NEW]],
  ['it is as old as before with the newest firmware', async () => {
    globalThis.fetch = async () => new Response('{"result":true,"body":[{"appId":1,"versionMajor":2,"versionMinor":0,"uri":"https://catalogue/1"}]}');
    await start();
    added(NEW);
    report('allDevices', [device(NEW, 2)]);
    await pass(0);
    events.emit('ota_progress', { status: AppGlobals.OTA_STATUS_OK, percent: 100 });
    report('onDiscoverableDeviceFound', { btAddr: NEW, companyId: 1, productId: 1, level: 1, rssi: -50 });
    added(NEW);
    report('allDevices', [device(NEW, 2)]);
  }, 'Device not supported and cannot be replaced', [NEW]],
  ['it refuses the address', async () => { await move(); report('onTouchStatus', { status: 0 }); }, FAILED, BOTH],
  ['the link never opens', async () => { await move(); report('onTouchStatus', { status: 1 }); await pass(60_000); }, FAILED, BOTH],
  ['the link is lost for good among the settings', async () => {
    await move();
    report('onTouchStatus', { status: 1 });
    link(READY, OLD);
    await pass(0);
    link(LOST, OLD);
    await pass(60_000);
  }, FAILED, BOTH],
  ['the settings are not confirmed', async () => { await write(); await pass(60_000); }, FAILED, BOTH],
])('when %s, the person reads why, the new device is reset and the phone joins the home', async (_, happens, message, reset) => {
  await happens();
  expect([hub.toast(), hub.overlay()]).toEqual([message, 'Please wait']);
  expect(hub.bridge.sent().filter(([name]) => name === 'resetDevice').map(([, address]) => address)).toEqual(reset.map(address => hexStringToBytesInv(address)));
  await pass(4500);
  expect(hub.bridge.sent()).toContainEqual(['switchNet', '1001', '4711', AppGlobals.USING_NAME, true]);
  expect([replacing.isRunning, ReplaceUtil.IS_REPLACE, ReplaceUtil.isAway, AppGlobals.REPLACE_BTADDR]).toEqual([false, false, false, '']);
});

test.each<[when: string, fields: Partial<typeof AppGlobals>, toast: string, dialog: string | undefined]>([
  ['for somebody who may not change the home', { AUTHORITY: AppGlobals.USER }, 'Joined successful', 'noPermission'],
  ['while the old device answers', { ALL_DEVICES_UNITS: [{ controlId: OLD }] as DeviceUnitRecord[] }, 'Online', undefined],
])('nothing is replaced %s', async (_, fields, toast, dialog) => {
  Object.assign(AppGlobals, fields);
  await start();
  expect([hub.toast(), hub.page.state.dialog, replacing.isRunning]).toEqual([toast, dialog, false]);
});

test.each<[what: string, read: Replacement['read'], afterMs: number, message: string]>([
  ['cannot be read', async () => ({ error: 'no such home' }), 0, 'no such home'],
  ['are not answered', () => new Promise(() => {}), 20_000, 'Please check the network!'],
])('while the old device\'s settings %s, the phone stays at home', async (_, read, afterMs, message) => {
  await start({ read });
  await pass(afterMs);
  expect([hub.toast(), hub.overlay(), replacing.isRunning]).toEqual([message, undefined, false]);
  expect(hub.calls('exitNet', 'API_set_mesh_info', 'addSingleDevice')).toEqual([]);
});

test('the time in which a device must be added begins when the cloud has answered', async () => {
  const read = async () => {
    await new Promise(resolve => setTimeout(resolve, 15_000));
    return { writes: [], isPlaced: () => true };
  };
  await start({ read, isWithoutLink: true, loading: LoadingKind.ADD_DEVICE });
  await pass(15_000);
  expect(hub.calls('addSingleDevice', 'switchNet')).toEqual(['addSingleDevice']);
  await pass(10_000);
  expect(hub.toast()).toBe('Add out time, please try again');
  await pass(1000);
  expect([hub.calls('switchNet'), ReplaceUtil.isAway]).toEqual([['switchNet'], false]);
});

test('firmware that comes slowly has the time that it needs', async () => {
  globalThis.fetch = async () => new Response('{"result":true,"body":[{"appId":1,"versionMajor":2,"versionMinor":0,"uri":"https://catalogue/1"}]}');
  let progress: ((percent: number) => void) | undefined;
  jest.spyOn(files, 'download').mockImplementationOnce((_uri, _path, onProgress) => {
    progress = onProgress;
    return new Promise(() => {});
  });
  await start();
  added(NEW);
  report('allDevices', [device(NEW, 2)]);
  await pass(3000);
  for (const percent of [20, 40, 60]) {
    await pass(50_000);
    progress!(percent);
  }
  expect([replacing.isRunning, hub.toast(), hub.overlay() === undefined]).toEqual([true, undefined, false]);
  await pass(60_000);
  expect(hub.toast()).toBe(FAILED);
});

test('a refused add leads home at once', async () => {
  await start();
  added(NEW, 1);
  await pass(500);
  expect([hub.toast(), hub.calls('resetDevice', 'switchNet')]).toEqual(['Add failed, please try again', ['switchNet']]);
});

test('whoever goes to another area meanwhile is not taken back, and later answers change nothing', async () => {
  await write();
  hub.bridge.sent();
  forgetMesh();
  expect(hub.toast()).toBe(FAILED);
  report('onReconfigKeepSettingStatus', { srcType: 2, addr: hexStringToBytesInv(OLD)! });
  await pass(100_000);
  expect(hub.calls('switchNet', 'exitDevice')).toEqual([]);
  expect(ReplaceUtil.isAway).toBe(false);
});

test('whoever switches Bluetooth off reaches the home by its gateway, and is not taken off that road', async () => {
  await move();
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  report('bluetoothState', 'off');
  expect([hub.toast(), hub.overlay(), ReplaceUtil.isAway]).toEqual([FAILED, undefined, false]);
  expect(hub.bridge.sent()).toContainEqual(['API_set_mesh_info', '1001', '4711', AppGlobals.USING_NAME, true]);
  takeRoad('cloud');
  await pass(100_000);
  expect([isOnCloud(), hub.calls('switchNet')]).toEqual([true, []]);
  RemoteUtil.BLE_MANAGER_STATE = 'on';
});

test('a bridge that starts anew joins the home by itself, where no device is reset', async () => {
  await move();
  report('onServiceConnected', undefined as never);
  await pass(5000);
  expect([hub.toast(), replacing.isRunning, ReplaceUtil.isAway, hub.calls('resetDevice')]).toEqual([undefined, false, false, []]);
});

test.each([MeshState.JOINING, MeshState.JOIN_FAILED, MeshState.WRONG_PASSWORD, MeshState.LOST])('what happens to the temporary mesh is no news of the home (%s)', async status => {
  await start();
  report('onMeshStatus', status);
  await pass(25_000);
  expect([hub.page.state.dialog, hub.overlay(), hub.toast(), hub.calls('API_clear_list')]).toEqual([undefined, 'Please wait', undefined, ['API_clear_list']]);
});

test('groups that a new device does not have yet are not taken from the old one\'s records', async () => {
  await move();
  const request = jest.fn(async () => new Response('{}'));
  globalThis.fetch = request;
  AppGlobals.ALL_DEVICES_UNITS = [{ controlId: OLD, index: 0, group: [0, 3], apperanceType: 'light', ...LAMP }] as unknown as DeviceUnitRecord[];
  report('allDevicesGroup', { [OLD]: [{ unit: 0, groups: [0] }] });
  expect(request).not.toHaveBeenCalled();
});

test('settings begin anew when the link comes back, and only the old address may confirm them', async () => {
  await move();
  report('onTouchStatus', { status: 1 });
  link(READY, OLD);
  await pass(0);
  link(LOST, OLD);
  // The mesh may still list the device, but no longer reaches it.
  report('allDevices', [device(OLD)]);
  await pass(1100);
  expect([written.mock.calls.length, hub.calls('connect')]).toEqual([1, ['connect', 'connect']]);
  link(READY, OLD);
  link(LOST, NEW);
  await pass(200);
  expect(written).toHaveBeenCalledTimes(3);
  hub.bridge.sent();
  report('onReconfigKeepSettingStatus', { srcType: 2, addr: hexStringToBytesInv(NEW)! });
  expect(hub.calls('exitDevice')).toEqual([]);
  report('onReconfigKeepSettingStatus', { srcType: 2, addr: hexStringToBytesInv(OLD)! });
  expect(hub.calls('exitDevice', 'API_set_mesh_info')).toEqual(['exitDevice', 'API_set_mesh_info']);
  for (let i = 0; i < 2; i++) report('onDiscoverableDeviceFound', { btAddr: OLD, companyId: 1, productId: 1, level: 2, rssi: -50 });
  expect(hub.bridge.sent().filter(([name]) => name === 'addSingleDeviceLevel')).toEqual([['addSingleDeviceLevel', OLD, 2]]);
  globalThis.fetch = async () => new Response('{}');
  added(OLD);
  // A late report about the new device's mesh, which the phone has left by now.
  report('onMeshStatus', MeshState.JOINED);
  await pass(500);
  expect(hub.toast()).not.toBe('Successful operation');
  for (const status of [MeshState.JOINING, MeshState.JOINED]) report('onMeshStatus', status);
  await pass(0);
  expect([hub.toast(), hub.overlay()]).toEqual(['Successful operation', undefined]);
});

test('a packet that the link does not take at once follows, and those behind it keep their order', async () => {
  await move();
  report('onTouchStatus', { status: 1 });
  link(READY, OLD);
  hub.bridge.sent();
  let isBusy = true;
  hub.bridge.answer('sendPacket', () => (isBusy ? 1 : 0));
  for (const byte of [1, 2]) report('onDataGenerated', { uuid: '', data: [0, 0, 0, 0, 0, 32, ...Array<number>(10).fill(byte)] });
  await pass(100);
  isBusy = false;
  hub.bridge.sent();
  await pass(50);
  expect(hub.bridge.sent().filter(([name]) => name === 'sendPacket').map(([, packet]) => (packet as number[]).at(-1))).toEqual([1, 2]);
});

test('a device that is linked to under its own address is left once it has everything, and found under the old one', async () => {
  await start();
  added(NEW);
  link(READY, 'CC:00:00:00:00:03');
  expect(hub.calls('set3rdBtaddr')).toEqual([]);
  link(READY, NEW);
  for (let packet = 0; packet < 4; packet++) {
    report('onDataGenerated', { uuid: '', data: Array<number>(40).fill(32) });
    await pass(300);
  }
  expect(hub.calls('sendPacket', 'disconnect')).toEqual(['sendPacket', 'sendPacket', 'sendPacket', 'sendPacket']);
  await pass(700);
  expect(hub.calls('disconnect')).toEqual(['disconnect']);
  link(LOST, NEW);
  await pass(1100);
  // iPhones connect to the address that they know.
  expect(hub.bridge.sent()).toEqual(expect.arrayContaining([['connect', NEW, 'zorvikkin'], ['setTouchAddr', OLD]]));
});

test('a link that the device ends by itself is not left once more, when the next one may stand already', async () => {
  await start();
  added(NEW);
  link(READY, NEW);
  report('onDataGenerated', { uuid: '', data: Array<number>(40).fill(32) });
  link(LOST, NEW);
  report('onTouchStatus', { status: 1 });
  link(READY, OLD);
  await pass(2000);
  expect(hub.calls('disconnect')).toEqual([]);
});

test.each([[true, undefined], [false, '不支持V3+']])('a switch with a load has to answer a question first; it does: %s', async (isAnswered, message) => {
  loadProducts(AppGlobals.APPERANCE);
  const found = { btAddr: NEW, level: 1, ...SWITCH_WITH_LOAD, appId: 0 };
  await start({ found });
  added(NEW);
  link(READY, NEW);
  // Its firmware tells how many loads it has.
  expect(hub.bridge.sent()).toContainEqual(['readChar', AppGlobals.UUID_QUELLIN_SERVICE, AppGlobals.UUID_QUELLIN_UPGRADE_FW_INFO]);
  report('onCharRead', { uuid: AppGlobals.UUID_QUELLIN_UPGRADE_FW_INFO, data: [0xf1, 0xf1, 2, 4] });
  expect(found.appId).toBe(61937);
  await pass(500);
  if (isAnswered) report('onDataReceived', { uuid: '', data: [1] });
  await pass(600);
  expect(hub.calls('set3rdBtaddr')).toEqual(isAnswered ? ['set3rdBtaddr'] : []);
  if (message) expect(hub.toast()).toBe(message);
});

test('a switch with a load that the mesh lists while it is being asked gets its settings over the link, which loses none', async () => {
  loadProducts(AppGlobals.APPERANCE);
  await move({ found: { btAddr: NEW, level: 1, ...SWITCH_WITH_LOAD } });
  report('onTouchStatus', { status: 1 });
  link(READY, OLD);
  report('onDataReceived', { uuid: '', data: [1] });
  report('allDevices', [device(OLD)]);
  await pass(1000);
  expect(written).not.toHaveBeenCalled();
  hub.bridge.sent();
  await pass(200);
  expect([written.mock.calls.length, hub.bridge.sent()[0]]).toEqual([2, ['setDataTransmitByBLE', false]]);
});

test.each([0, 1000])('a switch with a load that is too old for that question gets newer firmware, also when it is listed %d ms later', async laterMs => {
  loadProducts(AppGlobals.APPERANCE);
  globalThis.fetch = async () => new Response('{"result":true,"body":[{"appId":1,"versionMajor":2,"versionMinor":0,"uri":"https://catalogue/1"}]}');
  await start({ found: { btAddr: NEW, level: 1, ...SWITCH_WITH_LOAD } });
  added(NEW);
  link(READY, NEW);
  await pass(laterMs);
  // The device is added again after the request has timed out.
  added(NEW);
  report('allDevices', [device(NEW, 2)]);
  await pass(5000);
  expect([hub.calls('connect', 'resetDevice'), replacing.isRunning]).toEqual([['connect'], true]);
});
