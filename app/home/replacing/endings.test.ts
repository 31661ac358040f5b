import { AppGlobals } from '../../core/AppGlobals';
import { forgetMesh } from '../../core/lifetimes';
import type { BridgeDevice } from '../../core/types/mesh';
import { hexStringToBytesInv } from '../../mesh/BleUtil/addresses';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { hub } from '../hub/hub.fixture';
import { ReplaceUtil } from '../roads/ReplaceUtil';
import { replacing, type Replacement } from './Replacing';

const OLD = 'AA:00:00:00:00:01';
const NEW = 'BB:00:00:00:00:02';
const LAMP = { pid: 37, cid: 32771 };
const SWITCH_WITH_LOAD = { pid: 23, cid: 32771 };

const written = jest.fn();
const device = (btAddrStr: string, profileVer = 27) => ({ btAddrStr, profileVer, appId: 1, versionMajor: 1, versionMinor: 0, unitInfoList: [], vendorList: [] }) as unknown as BridgeDevice;

function start(change: Partial<Replacement> = {}, product = LAMP): void {
  hub.open();
  AppGlobals.MESH_PWD = '4711';
  replacing.start({ btAddr: OLD, found: { btAddr: NEW, level: 1, ...product }, read: async () => ({ writes: [written, written] }), ...change });
}

const report: typeof hub.bridge.report = (name, payload) => hub.bridge.report(name, payload);
const added = (addr: string, status = 0) => report('onDeviceAddStatus', { status, addr });
const link = (status: number, addr: string) => report('onDeviceStatusChanged', { status, addr, vBtAddr: addr });
const READY = 2;
const LOST = 1;
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** Up to where the device has been told its new address. */
async function move(change?: Partial<Replacement>): Promise<void> {
  start(change);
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

test.each<[what: string, happens: () => Promise<unknown>, message: string]>([
  ['nobody answers the add', async () => { start(); await pass(30_000); }, CONNECTION],
  ['the new device is never listed', async () => { start(); added(NEW); await pass(30_000); }, FAILED],
  ['its profile is too old, and there is no newer firmware', async () => {
    globalThis.fetch = async () => new Response('{"result":true,"body":[{"appId":1,"versionMajor":1,"versionMinor":0}]}');
    start();
    added(NEW);
    report('allDevices', [device(NEW, 2)]);
    await pass(0);
  }, 'Device not supported and cannot be replaced'],
  ['it refuses the address', async () => { await move(); report('onTouchStatus', { status: 0 }); }, FAILED],
  ['the link never opens', async () => { await move(); report('onTouchStatus', { status: 1 }); await pass(60_000); }, FAILED],
  ['the home\'s records cannot be read', async () => {
    await move({ read: async () => ({ error: 'no such home' }) });
    report('onTouchStatus', { status: 1 });
    link(READY, OLD);
    await pass(0);
  }, 'no such home'],
  ['the link is lost for good among the settings', async () => {
    await move();
    report('onTouchStatus', { status: 1 });
    link(READY, OLD);
    await pass(0);
    link(LOST, OLD);
    await pass(60_000);
  }, FAILED],
  ['the settings are not confirmed', async () => { await write(); await pass(60_000); }, FAILED],
])('when %s, the person reads why, both devices are reset and the phone joins the home', async (_, happens, message) => {
  await happens();
  expect([hub.toast(), hub.overlay()]).toEqual([message, undefined]);
  expect(hub.bridge.sent().filter(([name]) => name === 'resetDevice').map(([, address]) => address)).toEqual([hexStringToBytesInv(NEW), hexStringToBytesInv(OLD)]);
  await pass(4500);
  expect(hub.bridge.sent()).toContainEqual(['switchNet', '1001', '4711', AppGlobals.USING_NAME, true]);
  expect([replacing.isRunning, ReplaceUtil.IS_REPLACE, ReplaceUtil.isAway, AppGlobals.REPLACE_BTADDR]).toEqual([false, false, false, '']);
});

test('a refused add leads home at once', async () => {
  start();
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

test('settings begin anew when the link comes back, and only the old address may confirm them', async () => {
  await move();
  report('onTouchStatus', { status: 1 });
  link(READY, OLD);
  await pass(0);
  link(LOST, OLD);
  await pass(1100);
  expect([written.mock.calls.length, hub.calls('connect')]).toEqual([1, ['connect', 'connect']]);
  link(READY, OLD);
  await pass(200);
  expect(written).toHaveBeenCalledTimes(3);
  hub.bridge.sent();
  report('onReconfigKeepSettingStatus', { srcType: 2, addr: hexStringToBytesInv(NEW)! });
  expect(hub.calls('exitDevice')).toEqual([]);
  report('onReconfigKeepSettingStatus', { srcType: 2, addr: hexStringToBytesInv(OLD)! });
  expect(hub.calls('exitDevice', 'API_set_mesh_info')).toEqual(['exitDevice', 'API_set_mesh_info']);
  report('onDiscoverableDeviceFound', { btAddr: OLD, companyId: 1, productId: 1, level: 2, rssi: -50 });
  expect(hub.bridge.sent()).toContainEqual(['addSingleDeviceLevel', OLD, 2]);
  added(OLD);
  await pass(500);
  report('onMeshStatus', MeshState.JOINED);
  expect([hub.toast(), hub.overlay()]).toEqual(['Successful operation', undefined]);
});

test('a device that is linked to under its own address is left once it has everything, and found under the old one', async () => {
  start();
  added(NEW);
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
  // As an iPhone does it, which keeps the address that it knows.
  expect(hub.bridge.sent()).toEqual(expect.arrayContaining([['connect', NEW, 'zorvikkin'], ['setTouchAddr', OLD]]));
});

test.each([[true, undefined], [false, '不支持V3+']])('a switch with a load has to answer a question first; it does: %s', async (isAnswered, message) => {
  loadProducts(AppGlobals.APPERANCE);
  start({}, SWITCH_WITH_LOAD);
  added(NEW);
  link(READY, NEW);
  await pass(500);
  if (isAnswered) report('onDataReceived', { uuid: '', data: [1] });
  await pass(600);
  expect(hub.calls('set3rdBtaddr')).toEqual(isAnswered ? ['set3rdBtaddr'] : []);
  if (message) expect(hub.toast()).toBe(message);
});
