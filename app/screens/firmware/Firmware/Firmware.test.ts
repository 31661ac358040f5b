import { gatewayUpgrade } from '../../../commands/gatewayUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { builtInCatalogue } from '../../../core/catalogue';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { putUnits } from '../../../mesh/devices/units';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { recordingNavigator } from '../../screen.fixture';
import { Firmware, type FirmwareParams } from './Firmware';

const cid = 32771;
const GATEWAY = 48;
const BRIDGE = 125;
const BATTERY_PANEL = 11;
const catalogueAddress = AppGlobals.GET_OTA;

let asked: string[];
let reply: object | undefined;

const version = (appId: number, versionMajor: number, versionMinor: number) => ({ appId, versionMajor, versionMinor });
const offer = (appId: number, versionMajor: number | string, versionMinor: number | string, ...descriptions: string[]) =>
  ({ appId, versionMajor, versionMinor, uri: `${appId}_${versionMajor}_${versionMinor}.bin`, descriptions });

beforeEach(() => {
  loadProducts(builtInCatalogue());
  asked = [];
  hideToast();
  Object.assign(AppGlobals, { OTA_DATA: [], BRIDGE_OTA_DATA: [], GET_OTA: catalogueAddress, UUID: 'home', MESH_DEMO: 0 });
  globalThis.fetch = jest.fn(async address => {
    asked.push(String(address).slice(catalogueAddress.length));
    if (!reply) throw new Error('unreachable');
    return { status: 200, text: async () => JSON.stringify({ result: true, body: reply }), headers: { get: () => null } };
  }) as never;
});

const settled = () => new Promise(resolve => setTimeout(resolve, 5));

let page: Firmware;
afterEach(() => page.unmount());

async function open(params: FirmwareParams) {
  page = new Firmware(params, recordingNavigator());
  page.mount();
  await settled();
  return page;
}

const versions = ({ state }: Firmware) => state.upgrades?.map(({ currentVersion, newVersion }) => `${currentVersion} → ${newVersion}`);

test.each<[string, FirmwareParams, object[], string[], string[]]>([
  ['the whole mesh, in one request', { version: 'all' }, [offer(7, 3, 10), offer(7, 9, 9), offer(8, '2', '4')],
    ['appId=7&appId=8'], ['7 3.9 → 7 3.10']],
  ['one device', { version: '7 3.9', pid: 9, cid }, [offer(7, 3, 8), offer(7, 4, 0)], ['appId=7'], []],
  ['a controller, by the names of its versions', { version: 'B', appId: 7, isMcu: true }, [offer(7, 1, 1), offer(7, 1, 1, 'B'), offer(7, 0, 0, 'A'), { ...offer(7, 2, 0), descriptions: 'D' }, offer(8, 1, 1, 'C')],
    ['appId=7&env=MCU'], ['B → A', 'B → D']],
  ['a gateway\'s Bluetooth', { version: '61753 2.4', pid: GATEWAY, cid, appId: 61753 }, [offer(61753, 2, 5)], ['env=app&appId=61753'], ['61753 2.4 → 61753 2.5']],
  ['a bridge\'s network module', { version: '12 1.0', pid: BRIDGE, cid, appId: 0 }, [offer(12, 1, 1)], ['appId=12'], ['12 1.0 → 12 1.1']],
  ['a battery panel that no catalogue knows', { version: '61776 0.6', pid: BATTERY_PANEL, cid }, [], [], ['61776 0.6 → 61776 255.255']],
  ['a device that has not reported its version', { version: '', pid: 9, cid }, [], [], []],
])('newer firmware is looked up for %s', async (_, params, offers, questions, expected) => {
  Object.assign(AppGlobals, { OTA_DATA: [version(7, 3, 9), version(8, 2, 4)], BRIDGE_OTA_DATA: [version(12, 1, 0)] });
  reply = offers;
  const page = await open(params);
  expect([asked, versions(page)]).toEqual([questions, expected]);
});

test('the home gateway itself reports which firmware it can install', async () => {
  const check = jest.spyOn(gatewayUpgrade, 'check').mockResolvedValue({ update: true, majorVersion: 4, minorVersion: 0, descriptions: ['Faster', 'More'] });
  const page = await open({ version: '3.9', pid: GATEWAY, cid, appId: 0 });
  expect(page.state.upgrades).toEqual([expect.objectContaining({ appId: 0, currentVersion: '3.9', newVersion: '4.0', uri: '', descriptions: ['Faster'] })]);
  check.mockResolvedValue({ update: false, descriptions: [] });
  await page.check();
  expect(page.state.upgrades).toEqual([]);
});

test('the page doesn\'t claim to be up to date without an answer, and drops its offers only if the mesh stays lost', async () => {
  reply = undefined;
  AppGlobals.OTA_DATA = [version(7, 3, 9)];
  const page = await open({ version: 'all' });
  expect([page.state, feedback.get().toast]).toEqual([{ isAsking: false }, undefined]);

  reply = [offer(7, 4, 0)];
  await page.check();
  reply = undefined;
  await page.check();
  expect([versions(page), feedback.get().toast?.text]).toEqual([['7 3.9 → 7 4.0'], 'Please check the network!']);

  jest.useFakeTimers();
  for (const comeBack of [() => events.emit('mesh_status', 1), () => bridge.report('onMeshStatus', MeshState.JOINED)]) {
    events.emit('mesh_status', 0);
    await jest.advanceTimersByTimeAsync(15_000);
    comeBack();
    await jest.advanceTimersByTimeAsync(15_000);
    expect(versions(page)).toEqual(['7 3.9 → 7 4.0']);
  }
  events.emit('mesh_status', 0);
  await jest.advanceTimersByTimeAsync(20_000);
  jest.useRealTimers();
  expect(page.state).toEqual({ isAsking: false, upgrades: undefined });

  // The user returns from an upgrade for which the phone had left the mesh.
  reply = [offer(7, 4, 0)];
  page.focus();
  await settled();
  expect(versions(page)).toEqual(['7 3.9 → 7 4.0']);
});

test.each<[string, FirmwareParams]>([['for one device', { version: '7 3.9', btAddr: LAMP, pid: 9, cid }], ['for the whole mesh', { version: 'all' }]])('firmware that was installed meanwhile is no longer offered: %s', async (_, params) => {
  AppGlobals.OTA_DATA = [version(7, 3, 9)];
  joinMesh([unit({ version: '7 3.9' })]);
  reply = [offer(7, 4, 0)];
  const page = await open(params);
  expect(versions(page)).toEqual(['7 3.9 → 7 4.0']);
  events.emit('is_ota', true);
  AppGlobals.OTA_DATA = [version(7, 4, 0)];
  putUnits([unit({ version: '7 4.0' })]);
  events.emit('is_ota', false);
  await settled();
  expect([versions(page), asked]).toEqual([[], ['appId=7', 'appId=7']]);
});

test('three taps on the title make all later requests use the test environment', async () => {
  reply = [];
  const page = await open({ version: '61753 2.4', pid: GATEWAY, cid, appId: 61753 });
  for (let taps = 0; taps < 6; taps++) page.tapTitle();
  await page.check();
  expect(asked).toEqual(['env=app&appId=61753', 'env=test&env=app&appId=61753']);
});
