import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { feedback, hideToast } from '../../core/feedback';
import type { Screen } from '../../core/Screen';
import type { FoundDevice } from '../../home/adding/DeviceScan';
import { bridge, joinMesh, LAMP, LAMP_BYTES } from '../../mesh/control/fakeMesh';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { requestPermissions } from '../../platform/permissions';
import { recordingNavigator } from '../screen.fixture';
import { MeshScan } from './MeshScan/MeshScan';
import { ResetDeviceByQR } from './ResetDeviceByQR/ResetDeviceByQR';
import { ScanDeviceByQR } from './ScanDeviceByQR/ScanDeviceByQR';

const system = { isIos: false };
jest.mock('../../platform/os', () => ({
  get isIos() {
    return system.isIos;
  },
  get isAndroid() {
    return !system.isIos;
  },
}));
jest.mock('../../platform/permissions', () => ({ requestPermissions: jest.fn(), systemVersion: 33 }));
const ask = jest.mocked(requestPermissions);

const LIGHT = 1984;
const CURTAIN = 1860;
const AIR_PANEL = 1536;
const scanned = (text: string) => bridge.report('onScanData', text);
const found = (apperance = LIGHT, btAddr = LAMP) => events.emit('scan_data', { btAddr, apperance, pid: 8, cid: 32771, level: 1, rssi: -50 });
const toast = () => feedback.get().toast?.text;
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

async function open<Page extends Screen<object>, Params>(Subject: new (params: Params, navigation: ReturnType<typeof recordingNavigator>) => Page, params: Params) {
  const navigation = recordingNavigator();
  const page = new Subject(params, navigation);
  page.mount();
  await pass(0);
  return { page, visited: navigation.visited };
}

beforeEach(() => {
  jest.useFakeTimers();
  joinMesh([]);
  hideToast();
  system.isIos = false;
  ask.mockImplementation(async names => new Set(names));
  ConfigStore.putValue('cameraPermissions', '1');
});
afterEach(() => jest.useRealTimers());

test('on Android the scanner waits for the camera permission, and later starts at once', async () => {
  ConfigStore.putValue('cameraPermissions', '');
  ask.mockResolvedValueOnce(new Set()).mockReturnValueOnce(new Promise(() => {}));
  const { page } = await open(ScanDeviceByQR, {});
  const steps = [];
  for (let second = 0; second < 5; second++) {
    steps.push([page.code.camera.isGiven.get(), bridge.sent().length]);
    await pass(1000);
  }
  expect(steps).toEqual([[false, 0], [false, 0], [false, 0], [true, 1], [true, 0]]);
  expect(PingUtil.SCAN_QR_BY_BACK).toBe(true);
  page.unmount();
  expect(PingUtil.SCAN_QR_BY_BACK).toBe(false);
  bridge.sent();
  const { page: again } = await open(ScanDeviceByQR, {});
  expect(bridge.sent()).toEqual([['startDefaultScanMode']]);
  again.unmount();
});

test.each([['aa:bb:cc:dd:ee', 'The QR code is incorrect'], ['AABBCCDDEEFG', 'The QR code is incorrect'], ['stopScan', undefined]])('"%s" is no address: nothing is reset, and the page closes', async (text, refusal) => {
  for (const Subject of [ScanDeviceByQR, ResetDeviceByQR]) {
    const { page, visited } = await open<ScanDeviceByQR | ResetDeviceByQR, object>(Subject, {});
    scanned(text);
    expect([visited, toast()]).toEqual([['back'], refusal]);
    await pass(10_000);
    page.unmount();
    expect(bridge.sent().some(([name]) => name === 'resetDevice')).toBe(false);
  }
});

test('a scanned device is reset, and searched for once the reset call has ended', async () => {
  const { page } = await open(ScanDeviceByQR, { tag: 'Page2' });
  scanned('112233445566');
  await pass(3000);
  bridge.sent();
  // The second code restarts the steps, while the phone still stops advertising the first reset.
  scanned('aabbccddeeff');
  const sent = [];
  for (let second = 0; second < 7; second++) {
    sent.push(bridge.sent());
    await pass(1000);
  }
  expect(sent).toEqual([[['API_scan_discoverable_dev', false]], [['stopAdvertise']], [['resetDevice', LAMP_BYTES]], [], [['stopAdvertise']], [], [['scanDevice']]]);
  expect(feedback.get().busy).toBe('Searching for devices. . .');
  page.unmount();
  expect([feedback.get().busy, AppGlobals.IS_SCAN_DEVICE, bridge.sent()]).toEqual([undefined, false, [['scanStopDevice']]]);
});

test.each<[string | undefined, number, string | undefined]>([
  ['Page2', LIGHT, undefined], ['Page2', CURTAIN, 'scan_device_by_qr_tips2'], ['Page3', LIGHT, 'scan_device_by_qr_tips1'], ['Page4', 1280, 'scan_device_by_qr_tips4'],
  ['Page4', AIR_PANEL, undefined], ['Light', 1218, undefined], ['Light', AIR_PANEL, 'scan_device_by_qr_tips5'], [undefined, LIGHT, 'scan_device_by_qr_tips1'],
])('opened from %s, a device of kind %i is accepted, or refused with a hint: %s', async (tag, apperance, refusal) => {
  const given: (FoundDevice | undefined)[] = [];
  const { page, visited } = await open(ScanDeviceByQR, { tag, callback: (device?: FoundDevice) => void given.push(device) });
  found(apperance);
  scanned('aabbccddeeff');
  found(apperance, '11:22:33:44:55:66');
  expect([visited, feedback.get().busy]).toEqual([[], 'Searching for devices. . .']);
  for (let time = 0; time < 2; time++) found(apperance);
  expect([page.state.refusal, visited, feedback.get().busy]).toEqual([refusal, refusal ? [] : ['back'], undefined]);
  page.unmount();
  await pass(20_000);
  expect([given.map(device => device?.btAddr), toast()]).toEqual([[refusal ? undefined : LAMP], undefined]);
});

test('a device that nobody hears is given up after 15 s, counted from the first code', async () => {
  const { page, visited } = await open(ScanDeviceByQR, { tag: 'Page2' });
  scanned('112233445566');
  await pass(10_000);
  scanned('aabbccddeeff');
  await pass(4999);
  expect(visited).toEqual([]);
  await pass(1);
  expect([visited, toast(), feedback.get().busy]).toEqual([['back'], 'Add failed, please try again', undefined]);
  page.unmount();
});

test('iOS, whose scanner has no way out, is offered one until a code is read', async () => {
  system.isIos = true;
  const { page } = await open(ScanDeviceByQR, { tag: 'Page2' });
  await pass(2000);
  expect(page.state.isAsking).toBe(true);
  page.goOn();
  await pass(2000);
  expect([page.state.isAsking, bridge.sent()]).toEqual([true, [['startDefaultScanMode'], ['startDefaultScanMode']]]);
  scanned('aabbccddeeff');
  await pass(2000);
  expect(page.state.isAsking).toBe(false);
  page.unmount();
});

test('after a reset by code, the opener learns that the phone has left the mesh', async () => {
  const told = jest.fn();
  const { page: cancelled } = await open(ResetDeviceByQR, { isExitNet: false, callback: told });
  scanned(LAMP);
  cancelled.unmount();
  const { page, visited } = await open(ResetDeviceByQR, { isExitNet: false, callback: told });
  bridge.sent();
  scanned('aabbccddeeff');
  page.reset(page.state.btAddr!);
  page.unmount();
  await pass(2000);
  expect([told.mock.calls, visited, bridge.sent()]).toEqual([[[false], [true]], ['back'], [['exitNet'], ['resetDevice', LAMP_BYTES], ['stopAdvertise']]]);
});

test('nearby nodes are listed down to a signal strength, and a reset ends even after the page has closed', async () => {
  const node = (rssi: number, homeid = '1001') => ({ btAddr: `AA:BB:CC:DD:EE:${-rssi}`, homeid, meshNum: 3, rssi, name: '', linkDownFlag: 0, rebootFlag: 0 });
  const { page } = await open(MeshScan, {});
  const heard = () => {
    bridge.report('onMeshDeviceFound', [node(-40), node(-41), node(-99, ''), node(-100), node(-101)]);
    return page.state.nodes.map(({ rssi }) => rssi);
  };
  expect(heard()).toEqual([-40, -41, -100]);
  const before = page.state.nodes;
  heard();
  expect(page.state.nodes).toBe(before);
  await pass(2000);
  page.limit(-40);
  expect(heard()).toEqual([-40]);
  page.reset(LAMP);
  page.unmount();
  await pass(2000);
  expect(bridge.sent()).toEqual([
    ['scanMeshDevies', 1], ['scanMeshDevies', 0], ['scanMeshDevies', 1], ['resetDevice', LAMP_BYTES], ['scanMeshDevies', 0], ['stopAdvertise'],
  ]);
});
