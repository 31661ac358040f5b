import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { BridgeDevice, UnitInfo } from '../../core/types/mesh';
import { completeCatalogue, loadFeatures } from '../../home/data/catalogue';
import { describedFirmware } from '../../home/data/newerFirmware';
import { MeshUtil } from '../../home/MeshUtil';
import { bridge } from '../control/fakeMesh';
import { PingUtil } from '../transport/PingUtil';
import { COMPANY, product, useProducts } from './catalogue.fixture';
import { DeviceFunctionTable } from './DeviceFunctionTable';

events.on('catalogue_wanted', () => void completeCatalogue());

const ADDRESS = 'AA:BB:CC:DD:EE:FF';

/** A unit that is off and returns to half its level when it is switched on. */
const unitInfo = (state: Partial<UnitInfo> = {}): UnitInfo => ({
  onoff: 0, groupList: [0], functionId: 2, level: 0, restoreLevel: 32768,
  hsl: { hue: 1, saturation: 2, lightness: 0 }, restoreHsl: { hue: 3, saturation: 4, lightness: 32768 },
  ctl: { temperature: 5, lightness: 0, deltaUv: 6 }, restoreCtl: { temperature: 7, lightness: 65535 },
  levelToggleUP: 0, temperatureToggleUP: 0, ...state,
});

const device = (productId: number, units: Partial<UnitInfo>[], own: Partial<BridgeDevice> = {}): BridgeDevice => ({
  btAddrStr: ADDRESS, vAddr: [1, 2, 3, 4], deviceName: 'Hall', appId: 0x10007, productId, companyId: COMPANY, versionMajor: 0x101, versionMinor: 4,
  ver: '7 1.4', profileVer: 26, rssi: -50, vendorList: [{ data: '1001' }], unitInfoList: units.map(unitInfo), ...own,
});

const RELAY = 1;
const DIMMER = 2;
const WHITE = 3;
const COLOUR = 4;
const CHANNELS = 5;
const SWITCH_WITH_LOAD = 22;
const PANEL = 7;
const CONVERTIBLE_SWITCH = 8;
const CONVERTIBLE_SENSOR = 9;
const SLAT_CURTAIN = 10;
const GATEWAY = 11;
const MODULE = 12;
const SENSOR_WITH_LOAD = 163;

beforeEach(() => {
  Object.assign(AppGlobals, { UUID: 'home', MESH_DEMO: 0, AUTHORITY: 'owner' });
  const convertibleProductIds = [CONVERTIBLE_SWITCH, CONVERTIBLE_SENSOR];
  useProducts(
    product(RELAY, 1984, [2]),
    product(DIMMER, 1984, [2, 3]),
    product(WHITE, 1984, [2, 3, 4]),
    product(COLOUR, 1984, [2, 3, 4, 14]),
    product(CHANNELS, 1984, [2, 3], { light: { layout: 'unitsFuncs=[2][3,4]' } }),
    product(SWITCH_WITH_LOAD, 1218, [2]),
    product(PANEL, 1218),
    product(CONVERTIBLE_SWITCH, 1218, [], { convertibleProductIds }),
    product(CONVERTIBLE_SENSOR, 1344, [2], { convertibleProductIds }),
    product(SLAT_CURTAIN, 1860, [2, 3], { curtainType: 'openingAndClosingWithAngle' }),
    product(GATEWAY, 1280, [], { gatewayType: 'lan' }),
    product(MODULE, 1280),
    product(SENSOR_WITH_LOAD, 1344),
  );
});

const build = (...devices: BridgeDevice[]) => MeshUtil.initAllDevicesData(devices);

describe('a device becomes units', () => {
  test.each<[string, BridgeDevice, [name: string, kind: string, index: number, unitCount: number][]]>([
    ['a lamp', device(DIMMER, [{}]), [['Hall', 'light', 0, 1]]],
    ['a lamp without a name', device(DIMMER, [{}], { deviceName: 'null' }), [[ADDRESS, 'light', 0, 1]]],
    ['a switch with loads, and its buttons', device(SWITCH_WITH_LOAD, [{}, {}]), [['Hall#0', 'light', 0, 2], ['Hall#1', 'light', 1, 2], ['Hall', 'switch', 2, 2]]],
    ['a panel', device(PANEL, [{}]), [['Hall', 'switch', 0, 1]]],
    ['a switch that can be a sensor', device(CONVERTIBLE_SWITCH, [{}, {}]), [['Hall', 'light', 0, 4], ['Hall', 'light', 1, 4], ['Hall', 'switch', 4, 4]]],
    ['a sensor that can be a switch', device(CONVERTIBLE_SENSOR, [{}, {}]), [
      ['Hall', 'light', 0, 4], ['Hall', 'light', 1, 4], ['Hall', 'sensor', 2, 4], ['Hall', 'sensor', 3, 4], ['Hall', 'switch', 4, 4],
    ]],
    ['a curtain whose slats are a second unit', device(SLAT_CURTAIN, [{}, {}]), [['Hall', 'curtain', 0, 2]]],
    ['a gateway', device(GATEWAY, [{}]), [['Hall', 'gateway', 0, 1]]],
    ['an RS-485 module', device(MODULE, [{}]), [['Hall', 'module485', 0, 1]]],
    ['a device without units', device(DIMMER, []), []],
  ])('%s gives units with the right name, kind and index', (_, reported, expected) => {
    expect(build(reported).map(({ name, apperanceType, index, unitCount }) => [name, apperanceType, index, unitCount])).toEqual(expected);
  });

  test('the app id and major version are cut to their valid bits', () => {
    expect(build(device(DIMMER, [{}]))[0]).toMatchObject({ appId: 7, versionMajor: 1, versionMinor: 4, version: '7 1.4', meshId: '1001', profileVer: 26 });
  });

  test('the caller gets records of its own', () => {
    build(device(DIMMER, [{}]))[0].name = 'changed';
    expect(AppGlobals.ALL_DEVICES_UNITS[0].name).toBe('Hall');
  });
});

describe('a unit shows its state', () => {
  test.each<[string, number, Partial<UnitInfo>, object]>([
    ['a dimmer that is on', DIMMER, { onoff: 1, level: 100 }, { onOff: true, level: 1, bright: 100 }],
    ['a dimmer that is off', DIMMER, {}, { onOff: false, level: 50, bright: 32768 }],
    ['a white lamp that is on', WHITE, { ctl: { temperature: 9, lightness: 65535, deltaUv: 8 } }, { level: 100, temperature: 9, deltaUv: 8 }],
    ['a white lamp that is off', WHITE, {}, { level: 100, bright: 65535, temperature: 7, deltaUv: 6 }],
    ['a colour lamp that is on', COLOUR, { functionId: 5, hsl: { hue: 9, saturation: 8, lightness: 32768 } }, { level: 50, hue: 9, saturation: 8, temperature: 5 }],
    ['a colour lamp that shows white', COLOUR, { functionId: 4, ctl: { temperature: 9, lightness: 32768, deltaUv: 0 } }, { level: 50, hue: 1, temperature: 9 }],
    ['a colour lamp that is off', COLOUR, { functionId: 5 }, { level: 50, hue: 3, saturation: 4, temperature: 7 }],
    ['a relay', RELAY, { onoff: 1, level: 65535 }, { onOff: true, level: 0 }],
  ])('%s', (_, pid, state, expected) => {
    expect(build(device(pid, [state]))[0]).toMatchObject(expected);
  });

  test('the channels of a lamp have abilities of their own, and one without a level shows that of the channel before', () => {
    const units = build(device(CHANNELS, [{ level: 32768 }, { level: 65535 }, { ctl: { temperature: 9, lightness: 65535, deltaUv: 0 } }, {}]));
    expect(units.map(({ isOnOff, isLevel, isCtl, level }) => [isOnOff, isLevel, isCtl, level]))
      .toEqual([[true, true, false, 50], [true, false, false, 50], [false, true, true, 100], [false, true, true, 100]]);
  });

  test('a second unit holds the slats of a curtain, or the load of a sensor', () => {
    expect(build(device(SLAT_CURTAIN, [{}, { level: 65535 }]))[0].angle).toBe(100);
    expect(build(device(SENSOR_WITH_LOAD, [{}, { onoff: 1 }]))).toMatchObject([{ onOff: false, motionOnOff: true }]);
  });

  test('screens get level 0 for units that are off, and only the kinds that they request', () => {
    build(device(DIMMER, [{}]), device(PANEL, [{}]));
    expect(MeshUtil.initAllDevices().map(({ level }) => level)).toEqual([0, 0]);
    expect(MeshUtil.initAllDevicesByType(['light', 'curtain'])).toMatchObject([{ apperanceType: 'light', isGroup: false }]);
  });
});

test('building the device list ends the ping and is reported, even without devices', () => {
  const changes: unknown[] = [];
  const off = events.on('devices_change', change => void changes.push(change));
  build(device(DIMMER, [{}]));
  PingUtil.PING_STATUS = 0;
  expect(MeshUtil.initAllDevicesData()).toEqual([]);
  off();
  expect([AppGlobals.ALL_DEVICES_UNITS, PingUtil.PING_STATUS, changes]).toEqual([[], PingUtil.PING_FINISH, [1, 1]]);
});

test('a device list that arrives during the ping only ends it if it is complete', () => {
  const statusAfter = (status: number, count: number) => {
    Object.assign(PingUtil, { PING_STATUS: status });
    AppGlobals.ALL_DEVICES_NUM = count;
    build(device(DIMMER, [{}]));
    return PingUtil.PING_STATUS;
  };
  const { PING_FINISH, PING_STATUS_FINISH } = PingUtil;
  expect([statusAfter(0, 2), statusAfter(0, 1), statusAfter(PING_STATUS_FINISH, 2)]).toEqual([0, PING_FINISH, PING_FINISH]);
  AppGlobals.ALL_DEVICES_NUM = 0;
});

test('panel products are listed by their number of loads, each once', () => {
  Object.assign(AppGlobals, { BUTTON_SETTING_2LOAD_PID: [], BUTTON_SETTING_2LOAD_CID: [], BUTTON_SETTING_PID: [], BUTTON_SETTING_CID: [] });
  build(device(SWITCH_WITH_LOAD, [{}, {}]), device(SWITCH_WITH_LOAD, [{}, {}]), device(SWITCH_WITH_LOAD, [{}, {}, {}, {}, {}]), device(PANEL, [{}]));
  expect([AppGlobals.BUTTON_SETTING_2LOAD_PID, AppGlobals.BUTTON_SETTING_2LOAD_CID, AppGlobals.BUTTON_SETTING_PID, AppGlobals.BUTTON_SETTING_CID])
    .toEqual([[SWITCH_WITH_LOAD], [COMPANY], [PANEL], [COMPANY]]);
});

test('a feature is off for the whole mesh if any unit lacks it, and for lights if a light lacks it', () => {
  const flags = () => [DeviceFunctionTable.IS_SYNC_CONTROL, DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES, DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS];
  const [light, panel] = build(device(DIMMER, [{}]), device(PANEL, [{}]));
  expect(flags()).toEqual([true, true, true]);
  MeshUtil.initSyncControl([light, { ...panel, deviceFunction: ['syncControl'] }]);
  expect(flags()).toEqual([true, false, true]);
  MeshUtil.initSyncControl([{ ...light, deviceFunction: [] }, panel]);
  expect(flags()).toEqual([false, false, false]);
});

describe('requests to the servers', () => {
  const asked: string[] = [];
  let reply: object;

  beforeEach(() => {
    asked.length = 0;
    globalThis.fetch = jest.fn(async (address: string) => {
      asked.push(address);
      return { status: 200, text: async () => JSON.stringify(reply), headers: { get: () => null } };
    }) as never;
  });

  const settled = () => new Promise(resolve => setTimeout(resolve, 20));

  test('unknown products are requested once, and the devices are listed again when the catalogue arrives', async () => {
    reply = { productInfoS: [product(DIMMER, 1984, [2, 3]), product(500, 1984, [2, 3])] };
    expect(build(device(500, [{}]), device(501, [{}]))).toEqual([]);
    await settled();
    expect(build(device(500, [{}]), device(501, [{}]))).toHaveLength(1);
    // Further unknown products, such as a neighbour's, must not cause another request.
    for (let pid = 502; pid < 520; pid++) {
      build(device(pid, [{}]));
      await settled();
    }
    expect([asked, bridge.sent()]).toEqual([[AppGlobals.PID_CID_URL], [['allDevices']]]);
  });

  test('a device of an unknown product is listed once the catalogue can be loaded again', async () => {
    const clock = jest.spyOn(Date, 'now');
    const start = Date.now();
    const listedAfter = async (minutes: number) => {
      clock.mockReturnValue(start + minutes * 60_000);
      build(device(600, [{}]));
      await settled();
      return build(device(600, [{}])).length;
    };
    reply = { error: 'busy' };
    expect(await listedAfter(2)).toBe(0);
    reply = { productInfoS: [product(600, 1984, [2, 3])] };
    expect([await listedAfter(2.5), await listedAfter(4), asked.length]).toEqual([0, 1, 2]);
    clock.mockRestore();
    bridge.sent();
  });

  test.each([[3, true], [2, false]])('firmware 1.%d is reported as an update: %s', async (versionMinor, isNewer) => {
    reply = { result: true, body: [{ appId: 7, versionMajor: 1, versionMinor }] };
    const heard: boolean[] = [];
    const off = events.on('is_ota', isOta => void heard.push(isOta));
    const list = () => MeshUtil.getOtaData([device(DIMMER, [{}]), device(DIMMER, [{}], { versionMinor: 2 }), device(GATEWAY, [{}], { appId: 9 })]);
    await Promise.all([list(), list()]);
    await MeshUtil.getOtaData([device(GATEWAY, [{}])]);
    off();
    expect([asked, heard]).toEqual([[`${AppGlobals.GET_OTA}appId=7`], [isNewer]]);
  });

  test('a late answer for an earlier device list doesn\'t replace the latest one', async () => {
    const answers: ((body: object[]) => void)[] = [];
    globalThis.fetch = jest.fn(() => new Promise(resolve => answers.push(body => resolve({
      status: 200, text: async () => JSON.stringify({ result: true, body }), headers: { get: () => null },
    })))) as never;
    const lists = [[device(DIMMER, [{}])], [device(DIMMER, [{}]), device(RELAY, [{}], { appId: 8 })]].map(list => MeshUtil.getOtaData(list));
    answers[1]([{ appId: 8, versionMajor: 2, versionMinor: 0 }]);
    await lists[1];
    answers[0]([]);
    await lists[0];
    expect(AppGlobals.IS_OTA).toBe(true);
  });

  test('firmware that the catalogue lacks isn\'t an error', async () => {
    reply = { result: false, error: 'firmware not found' };
    expect(await describedFirmware({ appId: 7, versionMajor: 1, versionMinor: 2 })).toEqual({ ok: true });
  });

  test('firmware features are requested, and the devices that are already listed are listed again', async () => {
    reply = { deviceFunctionS: [] };
    AppGlobals.ALL_DEVICES = [device(DIMMER, [{}])];
    await loadFeatures();
    expect([asked, bridge.sent()]).toEqual([[AppGlobals.DEVICE_FUNCTION_URL], [['allDevices']]]);
  });
});
