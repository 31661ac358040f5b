import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { Screen } from '../../core/Screen';
import { storeHome } from '../../core/store.fixture';
import { bridge, LAMP, LAMP_BYTES, LAMP_VIRTUAL, unit } from '../../mesh/control/fakeMesh';
import { BleUtil } from '../../mesh/BleUtil';
import type { FoundNode } from '../../mesh/QxBleApi';
import { openHome, toast } from '../lights/tiles/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { DiagnosticsCenter } from './DiagnosticsCenter/DiagnosticsCenter';
import { FaultDetection } from './FaultDetection/FaultDetection';
import { LightingProducts } from './LightingProducts';
import { getDuration, LightingProductInfo } from './LightingProductInfo/LightingProductInfo';

const PANEL = 'AA:00:00:00:00:02';
const EVERYONE = [-1, -1, -1, -1];

let open: Screen<object> | undefined;

function opened<Page extends Screen<object>>(page: Page): Page {
  open = page;
  page.mount();
  return page;
}

const calls = () => bridge.sent().map(([name, ...values]) => [name, ...values]);

beforeEach(() => {
  jest.useFakeTimers();
  AppGlobals.AUTHORITY = 'owner';
  openHome([
    unit({ name: 'Desk', group: [0, 160, 2], profileVer: 27 }),
    unit({ name: 'Shelf', index: 1 }),
    unit({ controlId: PANEL, name: 'Hall', apperanceType: 'switch', group: [0] }),
  ]);
});

afterEach(() => {
  open?.unmount();
  jest.useRealTimers();
});

test('of all nodes in the air the faulty ones of this mesh are listed, each once and with its room', () => {
  const page = opened(new FaultDetection({}, recordingNavigator()));
  const node = (btAddr: string, linkDownFlag: number, rebootFlag: number): FoundNode => ({ btAddr, linkDownFlag, rebootFlag, homeid: '1', meshNum: 3, rssi: -50, name: '' });
  const shown = () => page.state.data.map(({ name, roomName, linkDownFlag, rebootFlag }) => [name, roomName, linkDownFlag, rebootFlag]);
  bridge.report('onMeshDeviceFound', [node(LAMP, 0, 0), node(PANEL, 1, 0), node(PANEL, 1, 1), node('AA:00:00:00:00:99', 1, 1)]);
  expect(shown()).toEqual([['Hall', 'All devices', 1, 0]]);
  jest.advanceTimersByTime(60_000);
  expect([page.state.isScan, calls()]).toEqual([false, [['scanMeshDevies', 1], ['scanMeshDevies', 0]]]);

  page.scan();
  bridge.report('onMeshDeviceFound', [node(LAMP, 0, 1), node(PANEL, 0, 1)]);
  expect(shown()).toEqual([['Hall', 'All devices', 1, 0], ['Desk', 'Attic', 0, 1]]);
});

test('lamps are listed as soon as the phone has reached them, and stay while it comes back after a loss', () => {
  const units = AppGlobals.ALL_DEVICES_UNITS;
  AppGlobals.ALL_DEVICES_UNITS = [];
  const page = opened(new LightingProducts({}, recordingNavigator()));
  const names = () => page.state.units?.map(({ name }) => name);
  const before = names();
  AppGlobals.ALL_DEVICES_UNITS = units;
  events.emit('devices_change', 1);
  expect([before, names()]).toEqual([[], ['Desk', 'Shelf']]);
  for (const [reached, text] of [[[], ''], [units, 'typed']] as const) {
    AppGlobals.ALL_DEVICES_UNITS = [...reached];
    page.setState({ text });
    events.emit('devices_change', 1);
    expect(names()).toEqual(['Desk', 'Shelf']);
  }
});

test('without the home\'s records, a faulty device is listed with its data from the mesh', () => {
  storeHome('home', { homeDeviceUnitGroups: '0' });
  const page = opened(new FaultDetection({}, recordingNavigator()));
  const shown = () => page.state.data.map(({ name, group, pid, apperanceType }) => [name, group, pid, apperanceType]);
  bridge.report('onMeshDeviceFound', [{ btAddr: PANEL, linkDownFlag: 1, rebootFlag: 0, homeid: '1', meshNum: 3, rssi: -50, name: '' }]);
  expect(shown()).toEqual([['Hall', [0], 9, 'switch']]);
  storeHome('home', { homeDeviceUnitGroups: { deviceUnits: [{ bdAddr: PANEL, unit: 0, name: 'Door', group: [0, 2], appearanceType: 'switch', pid: 9 }] } });
  events.emit('home_device_unit_group', { action: 'update' });
  expect(shown()).toEqual([['Door', [0, 2], 9, 'switch']]);
});

describe('the diagnostics centre', () => {
  test('shows the signal strengths once the devices have answered, each at its first unit', () => {
    AppGlobals.JOIN_MESH = 1;
    const page = opened(new DiagnosticsCenter({}, recordingNavigator()));
    const signals = () => page.state.units?.map(({ name, signal }) => [name, signal]);
    expect(calls()).toEqual([['getMeshRssi', EVERYONE]]);
    bridge.answer('getDeviceBean', btAddr => (btAddr === LAMP ? JSON.stringify({ child_rssi_list: [-60, -71] }) : ''));
    bridge.report('onSettingRssiGot', { mac: LAMP, setting_rssi: -90 });
    bridge.report('onSettingRssiGot', { mac: PANEL, setting_rssi: -95 });
    expect([page.state.isGetRssi, signals()]).toEqual([true, [['Desk', '0'], ['Shelf', '0'], ['Hall', '0']]]);
    jest.advanceTimersByTime(500);
    expect([page.state.isGetRssi, signals()]).toEqual([false, [['Desk', '-60,-71'], ['Shelf', '0'], ['Hall', '-95']]]);
  });

  test('counts and times the answers to a ping, which also ends without any', () => {
    AppGlobals.JOIN_MESH = 0;
    const page = opened(new DiagnosticsCenter({}, recordingNavigator()));
    expect([calls(), page.state.isGetRssi]).toEqual([[], false]);
    const standing = () => [page.state.isPing, page.state.units?.length, page.answered.get().pingNum];

    page.ping();
    page.ping();
    expect(calls().filter(([name]) => name === 'pingDelay').length).toBe(1);
    jest.advanceTimersByTime(1830);
    const drawn = jest.fn();
    page.watch(drawn);
    bridge.report('pingNum', 2);
    expect(drawn).not.toHaveBeenCalled();
    expect([page.answered.get().elapsedMs, standing()]).toEqual([1830, [true, undefined, 2]]);
    events.emit('devices_change', 1);
    jest.advanceTimersByTime(500);
    expect(standing()).toEqual([false, 3, 2]);

    page.ping();
    jest.advanceTimersByTime(20_000);
    expect(standing()).toEqual([false, 3, 2]);
  });

  test('keeps its list in the virtual home, where no device answers', () => {
    AppGlobals.MESH_DEMO = 1;
    const page = opened(new DiagnosticsCenter({}, recordingNavigator()));
    page.ping();
    page.getRssi();
    expect(page.state).toMatchObject({ isPing: false, isGetRssi: false, units: [{}, {}, {}] });
  });
});

test.each([[0, ''], [59, '59s'], [60, '1Min0s'], [3661, '1Hour1Min1s'], [86_400, '1Day0Hour0Min0s'], [90_061, '1Day1Hour1Min1s']])('%d seconds are "%s"', (seconds, text) => {
  expect(getDuration(seconds)).toBe(text);
});

describe('the diagnostics page of a lamp', () => {
  const item = (of: object) => ({ items: [of] });
  const scenes = [
    { sceneId: 5, name: 'Evening', ...item({ destType: 'unit', bdAddr: LAMP, unit: 0 }) },
    { sceneId: 9, name: 'Night', ...item({ destType: 'group', groupId: 160 }) },
    { sceneId: 11, name: 'Panel only', ...item({ destType: 'unit', bdAddr: PANEL, unit: 0 }) },
    { sceneId: 12, name: 'Empty' },
  ];
  const fromLamp = { srcType: 2, addr: LAMP_BYTES, unitIndex: 0 };

  const openLamp = () => {
    storeHome('home', { homeScene: { scenes } });
    return opened(new LightingProductInfo({ name: 'Desk', btAddr: LAMP, version: '', unitIndex: 0 }, recordingNavigator()));
  };

  test('requests the lamp\'s time, history, signal and scenes', () => {
    openLamp();
    expect(calls()).toEqual([
      ['timeGet', LAMP_BYTES, 0], ['getStatusChangeHistory', LAMP_BYTES], ['getMeshRssi', LAMP_VIRTUAL], ['sceneRegGet', LAMP_BYTES, 0],
    ]);
  });

  test('shows what has switched the lamp, and how', () => {
    const page = openLamp();
    const panel = BleUtil.hexStringToBytesInv(PANEL)!;
    const cases: [addr: number[], opcode: number, value: number, info: string][] = [
      [panel, 833, 1, 'Hall(switch)-On'],
      [panel, 833, 2, 'Hall(switch)-Off'],
      [panel, 842, 0, 'Hall(switch)-Off(Auto)'],
      [panel, 846, 1, 'Hall(switch)-On'],
      [panel, 865, 32767, 'Hall(switch)-Level(50%)'],
      [panel, 1132, -1, 'Hall(switch)-Level(100%)'],
      [panel, 779, 5, 'Hall(switch)-Evening(Scene)'],
      [panel, 1136, 7, 'Hall(switch)-Scene7(Scene)'],
      [panel, 1, 1, 'Hall(switch)'],
      // Another lamp; the second time by its virtual address.
      [LAMP_BYTES, 833, 1, `${LAMP}-On`],
      [[...LAMP_VIRTUAL, -1, -1], 833, 1, 'FF:FF:04:03:02:01-On'],
    ];
    bridge.report('onStatusChangeHistory', { changeHistory: cases.map(([addr, opcode, value]) => ({ addr, opcode, value, utcTime: 0 })) });
    expect(page.state.changeHistoryData.map(({ info }) => info)).toEqual(cases.map(([, , , info]) => info));
  });

  test('lists the lamp\'s own scenes beside those of the home, and can delete one that the home lacks', async () => {
    const page = openLamp();
    const shown = () => page.state.sceneList.map(({ sceneId, name, error }) => [sceneId, name, error]);
    bridge.report('onSceneRegStatus', { ...fromLamp, sceneList: [5, 7] });
    bridge.report('onSceneRegStatus', { ...fromLamp, unitIndex: 1, sceneList: [1] });
    bridge.report('onSceneRegStatus', { ...fromLamp, addr: [2, 0, 0, 0, 0, 0xaa], sceneList: [2] });
    const all = [[5, 'Evening', ''], [7, 'Scene7', 'local'], [9, 'Night', 'server']];
    expect(shown()).toEqual(all);

    page.state.sceneList.forEach(scene => page.choose(scene));
    expect(page.state.sceneId).toBe(7);
    calls();
    const refused = page.delete(7);
    await jest.advanceTimersByTimeAsync(3000);
    await refused;
    expect([calls(), toast(), shown()]).toEqual([[['sceneDel', LAMP_BYTES, 0, 7, 1]], 'Operation failed', all]);

    const accepted = page.delete(7);
    bridge.report('onSceneRegDeleteStatus', { ...fromLamp, status: 0 });
    await accepted;
    expect(shown()).toEqual([all[0], all[2]]);
  });

  test('gets the names of scenes that are loaded after the lamp has answered', async () => {
    storeHome('home', { homeScene: '0' });
    jest.spyOn(SceneService, 'getSceneList').mockResolvedValue({ scenes } as Awaited<ReturnType<typeof SceneService.getSceneList>>);
    const page = opened(new LightingProductInfo({ name: 'Desk', btAddr: LAMP, version: '', unitIndex: 0 }, recordingNavigator()));
    bridge.report('onSceneRegStatus', { ...fromLamp, sceneList: [5] });
    bridge.report('onStatusChangeHistory', { changeHistory: [{ addr: LAMP_BYTES, opcode: 779, value: 5, utcTime: 0 }] });
    await jest.advanceTimersByTimeAsync(0);
    expect([page.state.sceneList[0]?.name, page.state.changeHistoryData[0]?.info]).toEqual(['Evening', `${LAMP}-Evening(Scene)`]);
  });

  test('does not offer to delete a scene that the home now has, nor those of the lamp\'s groups', () => {
    const page = openLamp();
    const tags = () => page.state.sceneList.map(({ sceneId, error }) => [sceneId, error]);
    AppGlobals.ALL_DEVICES_UNITS = [];
    bridge.report('onSceneRegStatus', { ...fromLamp, sceneList: [7, 9] });
    expect(tags()).toEqual([[7, 'local'], [9, ''], [5, 'server']]);

    page.choose(page.state.sceneList[0]);
    storeHome('home', { homeScene: { scenes: [...scenes, { sceneId: 7, name: 'New', ...item({ destType: 'unit', bdAddr: LAMP, unit: 0 }) }] } });
    events.emit('home_scene', { action: 'create' });
    expect([tags(), page.state.sceneId]).toEqual([[[7, ''], [9, ''], [5, 'server']], undefined]);
  });
});
