import { COMPANY, models } from '../../../../sim/data/models';
import { MeshUpgrade } from '../../../commands/firmware/MeshUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { forgetMesh } from '../../../core/lifetimes';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { setTransport, type Transport } from '../../../mesh/transport/transport';
import { files } from '../../../platform/files';
import * as os from '../../../platform/os';
import { recordingNavigator } from '../../screen.fixture';
import { FirmwareUpgrade } from './FirmwareUpgrade';
import type { FirmwareUpgradeParams } from './UpgradeMethod';

const PROGRESS = 16;
const panel = { pid: models.batteryPanel.pid };
const mcu = { isMcu: true };

let page: FirmwareUpgrade;
let visited: string[];

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(files, 'download').mockResolvedValue();
  jest.spyOn(files, 'read').mockResolvedValue(new Uint8Array(100));
});
afterEach(() => {
  if (page.isMounted) page.unmount();
  MeshUpgrade.current?.lose();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const calls = () => bridge.sent().map(([name, ...values]) => (name === 'connect' ? `connect ${String(values[0])}` : name));
const shown = () => `${page.state.phase} ${page.state.percent}`;

async function start(params: Partial<FirmwareUpgradeParams> = {}, transport: Transport = 'bluetooth'): Promise<void> {
  joinMesh([unit({})]);
  loadProducts(AppGlobals.APPERANCE);
  setTransport(transport);
  bridge.sent();
  const navigator = recordingNavigator();
  ({ visited } = navigator);
  page = new FirmwareUpgrade({
    appId: 61904, currentVersion: '61904 2.4', newVersion: '61904 2.6', versionMajor: 2, versionMinor: 6,
    uri: 'https://catalogue/image', uris: [], descriptions: '', btAddr: LAMP, pid: models.dimmer.pid, cid: COMPANY, ...params,
  }, navigator);
  page.mount();
  page.start();
  await pass();
}

const lost = () => bridge.report('onMeshStatus', MeshState.LOST);
const exited = (addr = LAMP_BYTES) => bridge.report('onDeviceExited', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr });
const found = () => bridge.report('onMeshDeviceFound', [{ btAddr: LAMP, homeid: '1', meshNum: 1, rssi: 0, name: '', linkDownFlag: 0, rebootFlag: 0, uuid: 'its-name' }]);

describe('an upgrade over a direct link', () => {
  test.each<[string, Partial<FirmwareUpgradeParams>, Transport, steps: (() => unknown)[], string[], isIos?: boolean]>([
    ['a device that leaves the mesh for it', panel, 'bluetooth', [() => exited([1, 2, 3, 4, 5, 6]), exited, lost], ['exitDevice', 'exitNet', `connect ${LAMP}`]],
    ['a sleeping device', panel, 'bluetooth', [() => pass(3000), lost], ['exitDevice', 'exitNet', `connect ${LAMP}`]],
    ['a device whose mesh the phone has already lost', panel, 'bluetooth', [exited, () => pass(3000)], ['exitDevice', 'exitNet', `connect ${LAMP}`]],
    ['a device behind a gateway', panel, 'lan', [exited], ['exitDevice', `connect ${LAMP}`]],
    ['a controller', mcu, 'bluetooth', [lost], ['exitNet', `connect ${LAMP}`]],
    ['a controller behind a gateway', mcu, 'lan', [], [`connect ${LAMP}`]],
    ['a controller, from an iPhone', mcu, 'lan', [found, found], ['getVirtualAddr', 'scanMeshDevies', 'scanMeshDevies', 'connect its-name'], true],
  ])('connects only once to %s, and then restores the phone\'s old connection', async (_, params, transport, steps, expected, isIos = false) => {
    jest.replaceProperty(os, 'isIos', isIos as never);
    bridge.answer('getVirtualAddr', () => []);
    await start(params, transport);
    for (const step of steps) await step();
    expect(calls()).toEqual(expected);
    events.emit('ota_progress', { status: PROGRESS, percent: 37 });
    expect(shown()).toBe('running 37');
    await pass(70_000);
    // The device may reject an image that it has received completely.
    events.emit('ota_progress', { status: PROGRESS, percent: 100 });
    events.emit('ota_progress', { status: 12, percent: 100 });
    expect([shown(), calls()]).toEqual(['failed 100', ['disconnect', ...(transport === 'lan' ? [] : ['joinNet'])]]);
  });

  test('the pages close soon after the device has accepted', async () => {
    await start(mcu);
    lost();
    events.emit('ota_progress', { status: 0, percent: 100 });
    expect([shown(), calls().slice(-2), visited]).toEqual(['completed 100', ['disconnect', 'joinNet'], []]);
    await pass(1000);
    expect(visited).toEqual(['back 2']);
  });

  test.each<[string, () => unknown]>([
    ['no link is established', () => pass(60_000)],
    ['the user leaves', () => page.unmount()],
  ])('returns the phone to the mesh and stops waiting for the device if %s', async (_, end) => {
    await start(panel);
    exited();
    await end();
    expect([calls().slice(-2), PingUtil.IS_OTAING, PingUtil.IS_POWER_OTA]).toEqual([['disconnect', 'joinNet'], false, false]);
    await pass(60_000);
    expect(calls()).toEqual([]);
  });
});

test('the phone doesn\'t return to the mesh of a home that the user has lost meanwhile', async () => {
  await start(panel);
  exited();
  calls();
  forgetMesh();
  page.unmount();
  expect(calls()).toEqual(['disconnect']);
});

describe('an upgrade over the mesh', () => {
  const report = (status: number, percent: number) => bridge.report('onOtaStatus', { status, percent });

  test('the last tenth is the restart, and the pages close once all devices are back', async () => {
    await start();
    expect(calls()).toEqual(['otaUpdate']);
    report(PROGRESS, 50);
    expect([shown(), PingUtil.IS_OTAING]).toEqual(['running 45', true]);
    report(PROGRESS, 100);
    report(0, 100);
    events.emit('ping_load', 1);
    expect([shown(), PingUtil.IS_OTAING]).toEqual(['running 90', false]);
    await pass(3000);
    expect(shown()).toBe('running 93');
    events.emit('ping_load', 1);
    await pass(10_000);
    events.emit('ping_load', 0);
    await pass(10_000);
    events.emit('ping_load', 1);
    expect([shown(), visited]).toEqual(['completed 100', []]);
    await pass(15_000);
    expect(visited).toEqual(['back 2']);
  });

  test('devices that come back unnoticed are looked for', async () => {
    await start();
    report(0, 100);
    await pass(11_000);
    expect([shown(), calls()]).toEqual(['running 100', ['otaUpdate', 'API_clear_list', 'pingDelay', 'apiGetFingerPrint']]);
    // The phone itself may have lost the mesh.
    await pass(120_000);
    expect([shown(), PingUtil.IS_POWER_OTA]).toEqual(['failed 100', false]);
    page.start();
    events.emit('ping_load', 1);
    expect(shown()).toBe('running 0');
  });

  test.each([[50, 20], [100, 30], [101, 50]])('gives a mesh of %i devices behind a gateway the period %i', async (meshNum, period) => {
    GatewayAppProtocol.MESH_NUMBER = [{ meshId: '1', meshNum, num: 0 }, { meshId: '2', meshNum: 3, num: 0 }];
    await start({}, 'lan');
    const [, [, , , , frame], update] = bridge.sent();
    expect([frame, update.slice(2)]).toEqual([[76, period], ['61904_2_6.bin', meshNum]]);
  });

  test('goes on after the user has left, and shows again on returning', async () => {
    await start();
    report(PROGRESS, 20);
    const { params, navigation } = page;
    page.unmount();
    report(PROGRESS, 40);
    page = new FirmwareUpgrade(params, navigation);
    page.mount();
    expect(shown()).toBe('running 36');
    // The bridge may have lost the mesh without reporting it.
    await pass(300_000);
    expect(shown()).toBe('failed 36');
  });

  test('what is still being sent is not cut off by the next upgrade', async () => {
    await start();
    const { params, navigation } = page;
    page.unmount();
    calls();
    page = new FirmwareUpgrade({ ...params, ...panel, appId: 61725 }, navigation);
    page.mount();
    page.start();
    await pass();
    expect([shown(), calls()]).toEqual(['offered 0', []]);
    report(0, 100);
    page.start();
    await pass();
    expect(calls()).toEqual(['exitDevice']);
  });
});

test('no upgrade starts without an image, or over the cloud', async () => {
  jest.mocked(files.download).mockRejectedValueOnce(new Error('404'));
  await start();
  expect([shown(), calls()]).toEqual(['failed 0', []]);
  await start({}, 'cloud');
  expect([shown(), calls()]).toEqual(['offered 0', []]);
});
