import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { forgetMesh } from '../../core/lifetimes';
import type { BridgeDevice, DeviceUnitRecord } from '../../core/types/mesh';
import { hexStringToBytesInv } from '../../mesh/BleUtil/addresses';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { isOnCloud, setTransport } from '../../mesh/transport/transport';
import { files } from '../../platform/files';
import { hub } from '../hub/hub.fixture';
import { ReplaceUtil } from '../transports/ReplaceUtil';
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
  ['adding the new device times out', async () => { await start(); await pass(30_000); }, CONNECTION, [NEW]],
  ['the new device is never listed', async () => { await start(); added(NEW); await pass(30_000); }, FAILED, [NEW]],
  ['its profile is too old, and there is no newer firmware', async () => {
    globalThis.fetch = async () => new Response('{"result":true,"body":[{"appId":1,"versionMajor":1,"versionMinor":0}]}');
    await start();
    added(NEW);
    report('allDevices', [device(NEW, 2)]);
    await pass(0);
  }, 'Device not supported and cannot be replaced', [NEW]],
  ['its profile is still too old after an upgrade', async () => {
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
  ['it rejects its new address', async () => { await move(); report('onTouchStatus', { status: 0 }); }, FAILED, BOTH],
  ['the link never opens', async () => { await move(); report('onTouchStatus', { status: 1 }); await pass(60_000); }, FAILED, BOTH],
  ['the link is lost for good while the settings are written', async () => {
    await move();
    report('onTouchStatus', { status: 1 });
    link(READY, OLD);
    await pass(0);
    link(LOST, OLD);
    await pass(60_000);
  }, FAILED, BOTH],
  ['the settings are not confirmed', async () => { await write(); await pass(60_000); }, FAILED, BOTH],
])('when %s, the user sees why, the new device is reset and the phone joins the home', async (_, happens, message, reset) => {
  await happens();
  expect([hub.toast(), hub.overlay()]).toEqual([message, 'Please wait']);
  expect(hub.bridge.sent().filter(([name]) => name === 'resetDevice').map(([, address]) => address)).toEqual(reset.map(address => hexStringToBytesInv(address)));
  await pass(4500);
  expect(hub.bridge.sent()).toContainEqual(['switchNet', '1001', '4711', AppGlobals.USING_NAME, true]);
  expect([replacing.isRunning, ReplaceUtil.IS_REPLACE, ReplaceUtil.isAway, AppGlobals.REPLACE_BTADDR]).toEqual([false, false, false, '']);
});

test.each<[when: string, fields: Partial<typeof AppGlobals>, toast: string, dialog: string | undefined]>([
  ['for a user who may not change the home', { AUTHORITY: AppGlobals.USER }, 'Joined successful', 'noPermission'],
  ['while the old device answers', { ALL_DEVICES_UNITS: [{ controlId: OLD }] as DeviceUnitRecord[] }, 'Online', undefined],
])('nothing is replaced %s', async (_, fields, toast, dialog) => {
  Object.assign(AppGlobals, fields);
  await start();
  expect([hub.toast(), hub.page.state.dialog, replacing.isRunning]).toEqual([toast, dialog, false]);
});

test.each<[what: string, read: Replacement['read'], afterMs: number, message: string]>([
  ['can\'t be loaded', async () => ({ error: 'no such home' }), 0, 'no such home'],
  ['aren\'t returned in time', () => new Promise(() => {}), 20_000, 'Please check the network!'],
])('the phone stays in the home if the settings of the old device %s', async (_, read, afterMs, message) => {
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

test('a slow firmware download continues as long as it makes progress', async () => {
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

test('if adding the device is rejected, the phone returns to the home at once', async () => {
  await start();
  added(NEW, 1);
  await pass(500);
  report('onMeshStatus', 1);
  expect([hub.toast(), hub.calls('resetDevice', 'switchNet')]).toEqual(['Add failed, please try again', ['switchNet']]);
});

test('switching to another area ends the replacement, and later answers change nothing', async () => {
  await write();
  hub.bridge.sent();
  forgetMesh();
  expect(hub.toast()).toBe(FAILED);
  report('onReconfigKeepSettingStatus', { srcType: 2, addr: hexStringToBytesInv(OLD)! });
  await pass(100_000);
  expect(hub.calls('switchNet', 'exitDevice')).toEqual([]);
  expect(ReplaceUtil.isAway).toBe(false);
});

test('switching Bluetooth off ends the replacement, and the phone then stays on the cloud', async () => {
  await move();
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  report('bluetoothState', 'off');
  expect([hub.toast(), hub.overlay(), ReplaceUtil.isAway]).toEqual([FAILED, undefined, false]);
  expect(hub.bridge.sent()).toContainEqual(['API_set_mesh_info', '1001', '4711', AppGlobals.USING_NAME, true]);
  setTransport('cloud');
  await pass(100_000);
  expect([isOnCloud(), hub.calls('switchNet')]).toEqual([true, []]);
  RemoteUtil.BLE_MANAGER_STATE = 'on';
});

test('a restarted bridge ends the replacement and joins the home without resetting a device', async () => {
  await move();
  report('onServiceConnected', undefined as never);
  await pass(5000);
  expect([hub.toast(), replacing.isRunning, ReplaceUtil.isAway, hub.calls('resetDevice')]).toEqual([undefined, false, false, []]);
});

test.each([MeshState.JOINING, MeshState.JOIN_FAILED, MeshState.WRONG_PASSWORD, MeshState.LOST])('status %s of the temporary mesh isn\'t shown as a status of the home', async status => {
  await start();
  report('onMeshStatus', status);
  await pass(25_000);
  expect([hub.page.state.dialog, hub.overlay(), hub.toast(), hub.calls('API_clear_list')]).toEqual([undefined, 'Please wait', undefined, ['API_clear_list']]);
});

test('groups that the new device doesn\'t have yet aren\'t removed from the records of the old one', async () => {
  await move();
  const request = jest.fn(async () => new Response('{}'));
  globalThis.fetch = request;
  AppGlobals.ALL_DEVICES_UNITS = [{ controlId: OLD, index: 0, group: [0, 3], apperanceType: 'light', ...LAMP }] as unknown as DeviceUnitRecord[];
  report('allDevicesGroup', { [OLD]: [{ unit: 0, groups: [0] }] });
  expect(request).not.toHaveBeenCalled();
});

test('settings are written again when the link is back, and only the old address can confirm them', async () => {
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

test('a packet that the link doesn\'t accept at once is sent again, and the order is kept', async () => {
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

test('a device linked under its own address is disconnected after the last packet, and reached as the old one', async () => {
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

test('a link that the device has closed itself isn\'t disconnected again', async () => {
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

test.each([[true, undefined], [false, '不支持V3+']])('a switch with a load must answer a request before it gets its new address (answered: %s)', async (isAnswered, message) => {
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

test('a switch with a load gets its settings over the link, even if the mesh lists it meanwhile', async () => {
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

test.each([0, 1000])('a switch with a load that is too old to answer gets newer firmware, even if listed %d ms later', async laterMs => {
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
