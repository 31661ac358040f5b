import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { feedback, hideToast } from '../../core/feedback';
import { storeKeys } from '../../core/store.fixture';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { MeshUtil } from '../../home/MeshUtil';
import { DeviceFunctionTable } from '../devices/DeviceFunctionTable';
import { unitsNow } from '../devices/units';
import { followRequests } from '../devices/unitStates';
import { MeshState } from '../QxBleApi/meshState';
import { PingUtil } from '../transport/PingUtil';
import { setTransport } from '../transport/transport';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from './fakeMesh';

beforeEach(() => {
  joinMesh([unit({ group: [0, 1, 160] }), unit({ controlId: '11:11:11:11:11:11', group: [0, 2] })]);
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = false;
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
});

type Case = [step: string, run: () => void, ...call: unknown[]];

test.each<Case>([
  ['a unit is switched', () => MeshUtil.onOff(LAMP, 0, true), 'onoffSetWithAuto', LAMP_BYTES, 0, true, 0, 0, 2],
  ['a group is switched', () => MeshUtil.onOffGroup('160', false), 'onoffSetWithAutoGroup', 160, false, 0, 0, 0],
  ['1 % is sent as the lowest level', () => MeshUtil.level(LAMP, 0, 1, 1), 'levelSet', LAMP_BYTES, 0, 1, 0, 0, 2],
  ['a fractional level is rounded down', () => MeshUtil.level(LAMP, 0, 50.5, 1), 'levelSet', LAMP_BYTES, 0, 33077, 0, 0, 2],
  ['100 % is sent with all bits set', () => MeshUtil.levelGroup(160, 100, 1), 'levelSetGroup', 160, -1, 0, 0, 0],
  ['a moving slider fades and requests no answer', () => MeshUtil.level(LAMP, 0, 2, 0), 'levelSet', LAMP_BYTES, 0, 1310, 800, 0, 0],
  ['curtains are switched off to close them', () => MeshUtil.levelGroupCurtain(33, 0, 1), 'onoffSetWithAutoGroup', 33, false, 0, 0, 0],
  ['curtains get the level while the slider moves', () => MeshUtil.levelGroupCurtain(33, 0, 0), 'levelSetGroup', 33, 0, 800, 0, 0],
  ['fully open curtains get all bits set', () => MeshUtil.levelGroupCurtain(33, 65535, 1), 'levelSetGroup', 33, -1, 0, 0, 0],
  ['a unit gets its colour temperature together with the level', () => MeshUtil.temperature(LAMP, 0, 50, 10, 1), 'ctlSet', LAMP_BYTES, 0, 32750, 6550, 0, 0, 0, 2],
  ['a room gets only the colour temperature and keeps its levels', () => MeshUtil.temperatureGroup(159, 50, 10, 1), 'ctlTemperatureSetGroup', 159, 6550, 0, 0, 0],
  ['a group gets its colour temperature together with the level', () => MeshUtil.temperatureGroup(160, 50, 10, 1), 'ctlSetGroup', 160, 32750, 6550, 0, 0, 0, 0],
  ['Pellard lamps get kelvin as a mesh value', () => MeshUtil.temperaturePellard(LAMP, 0, 50, 2700, 150, 1), 'ctlSet', LAMP_BYTES, 0, 32750, 6800, 300, 0, 0, 2],
  ['a Duv from 201 is sent to Pellard lamps unchanged', () => MeshUtil.temperatureGroupPellard(160, 50, 2700, 201, 1), 'ctlSetGroup', 160, 32750, 6800, 201, 0, 0, 0],
  ['values for Korrant lamps are truncated to whole numbers', () => MeshUtil.temperatureKorrant(LAMP, 0, 50, 999.9, 7.5, 1), 'ctlSet', LAMP_BYTES, 0, 32750, 999, 7, 0, 0, 2],
  ['a room of Korrant lamps gets only the colour temperature', () => MeshUtil.temperatureGroupKorrant(3, 50, 999, 7, 0), 'ctlTemperatureSetGroup', 3, 999, 0, 0, 0],
  ['a unit gets its colour with all bits set for the full level', () => MeshUtil.hSL(LAMP, 0, 100, 500, -1, 1), 'hslSet', LAMP_BYTES, 0, -1, 500, -1, 2],
  ['a Pellard group gets its colour with the level in mesh units', () => MeshUtil.hSLGroupByPellard(160, 1234, 500, 65535, 1), 'hslSetGroup', 160, 1234, 500, 65535, 0],
  ['the backlight of a gateway fades on release too', () => MeshUtil.gatewaySetBgLevel(LAMP, 0, 1, 1), 'levelSet', LAMP_BYTES, 0, 655, 800, 0, 2],
  ['a partner sensor is switched', () => MeshUtil.ambrelSensorOnOff(LAMP, 1, true), 'onoffSet', LAMP_BYTES, 1, true, 0, 0, 2],
])('the mesh gets the right command: %s', (_, run, ...call) => {
  run();
  expect(bridge.sent()).toEqual([call]);
});

test('commands to lights include the resulting group states, but only on release', () => {
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = true;
  MeshUtil.onOff(LAMP, 0, true);
  MeshUtil.level(LAMP, 0, 40, 0);
  MeshUtil.level(LAMP, 0, 40, 1);
  MeshUtil.onOffGroup(160, false);
  MeshUtil.levelGroup(160, 0, 1);
  expect(bridge.sent()).toEqual([
    ['onoffSetWithGroups', LAMP_BYTES, 0, true, 0, 0, 2, true, [0, 1, 1, 1, 160, 1]],
    ['levelSet', LAMP_BYTES, 0, 26200, 800, 0, 0],
    ['levelSetWithGroups', LAMP_BYTES, 0, 26200, 0, 0, 2, [0, 1, 1, 1, 160, 1]],
    ['onoffSetGroupWithGroups', 160, false, 0, 0, 0, true, [0, 0, 1, 0, 160, 0]],
    ['levelSetGroupWithGroups', 160, 0, 0, 0, 0, [0, 0, 1, 0, 160, 0]],
  ]);
});

test('group commands request answers while the first ping is unfinished', () => {
  AppGlobals.ALL_DEVICES_NUM = 5;
  PingUtil.PING_STATUS = 0;
  MeshUtil.levelGroup(160, 50, 1);
  MeshUtil.onOffGroup(160, true);
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = true;
  MeshUtil.onOffGroup(160, true);
  expect(bridge.sent().map(call => [call[0], call[5]])).toEqual([['levelSetGroup', 1], ['onoffSetWithAutoGroup', 0], ['onoffSetGroupWithGroups', 1]]);
});

test.each([
  ['the cloud', 'cloud'],
  ['a gateway on the LAN', 'lan'],
] as const)('through %s, a slider only sends on release, except to partner lamps', (_, transport) => {
  setTransport(transport);
  bridge.sent();
  MeshUtil.level(LAMP, 0, 50, 0);
  MeshUtil.temperatureGroup(160, 50, 50, 0);
  MeshUtil.hSL(LAMP, 0, 50, 1, 1, 0);
  expect(bridge.sent()).toEqual([]);
  expect(AppGlobals.SLIDER_IS_MOVE).toBe(true);
  MeshUtil.temperatureKorrant(LAMP, 0, 50, 1, 1, 0);
  MeshUtil.level(LAMP, 0, 50, 1);
  expect(bridge.sent()).toHaveLength(2);
  expect(AppGlobals.SLIDER_IS_MOVE).toBe(false);
});

test('without an address nothing is sent', () => {
  MeshUtil.onOff('AA-BB-CC-DD-EE-FF', 0, true);
  MeshUtil.level(undefined as never, 0, 50, 1);
  MeshUtil.onOff(LAMP, undefined as never, true);
  expect(bridge.sent()).toEqual([]);
});

describe('in the demo home', () => {
  const demoDevice = (btAddr: string, group: number[]) => ({ btAddr, index: 0, group, apperanceType: 'light', onOff: false, level: 0 });
  const state = () => {
    const { devices, groups } = readJson('data')!.data[0].netData[0];
    return [devices.map(({ btAddr: _, index: _i, group: _g, apperanceType: _a, ...rest }) => rest), groups];
  };
  let published: jest.SpyInstance;

  beforeEach(() => {
    Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111' });
    const mesh = { devices: [demoDevice(LAMP, [0, 1]), demoDevice('11:22:33:00:00:00', [0, 2])], groups: [{ groupId: 1 }], rooms: [] };
    storeKeys({ data: { data: [{ uuid: '1111', netData: [mesh] }] } });
    published = jest.spyOn(jest.requireActual('../../core/events').events, 'emit');
  });
  afterEach(() => published.mockRestore());

  test.each<[string, () => void, object, object, boolean]>([
    ['onOff', () => MeshUtil.onOff(LAMP, 0, true), { onOff: true, level: 30 }, {}, true],
    ['onOffGroup', () => MeshUtil.onOffGroup(1, true), { onOff: true, level: 30 }, { onOff: true, level: 30 }, true],
    ['level', () => MeshUtil.level(LAMP, 0, 60, 1), { onOff: true, level: 60 }, {}, true],
    ['levelGroupCurtain', () => MeshUtil.levelGroupCurtain(1, 65535, 1), { onOff: true, level: 100 }, { onOff: true, level: 100 }, true],
    ['temperature', () => MeshUtil.temperature(LAMP, 0, 60, 50, 1), { onOff: true, level: 60, temperature: 32750, functionId: 4 }, {}, false],
    ['temperatureGroup', () => MeshUtil.temperatureGroup(1, 60, 50, 1), { onOff: true, level: 60, temperature: 32750, functionId: 4 }, {}, false],
    ['temperaturePellard', () => MeshUtil.temperaturePellard(LAMP, 0, 60, 2700, 5, 1), { onOff: true, level: 60, temperature: 6800, deltaUv: 10, functionId: 4 }, {}, true],
    ['temperatureKorrant, while moving', () => MeshUtil.temperatureKorrant(LAMP, 0, 60, 7, 5, 0), { onOff: true, level: 60, temperature: 7, deltaUv: 5, functionId: 4 }, {}, false],
    ['hSL', () => MeshUtil.hSL(LAMP, 0, 60, 70000, 5, 1), { onOff: true, level: 60, hue: 4464, saturation: 5, functionId: 5 }, {}, false],
    ['hSLGroup', () => MeshUtil.hSLGroup(1, 60, 100, 5, 1), { onOff: true, level: 60, hue: 100, saturation: 5, functionId: 5 }, {}, false],
    ['gatewaySetBgLevel', () => MeshUtil.gatewaySetBgLevel(LAMP, 0, 60, 1), { onOff: false, level: 60 }, {}, true],
    ['level, while moving', () => MeshUtil.level(LAMP, 0, 60, 0), { onOff: false, level: 0 }, {}, false],
  ])('%s sends no frame, and the stored home has the right state', (_, run, device, group, isPublished) => {
    run();
    expect(state()).toEqual([[device, { onOff: false, level: 0 }], [{ groupId: 1, ...group }]]);
    expect(published.mock.calls.some(([name]) => name === 'all_devices')).toBe(isPublished);
    expect(AppGlobals.SLIDER_IS_MOVE).toBe(false);
    expect(bridge.sent()).toEqual([]);
  });

  test('the coolest white, which is stored as -1, is not taken for the warmest', () => {
    MeshUtil.temperature(LAMP, 0, 60, 100, 1);
    MeshUtil.getAllDevices('test');
    expect(unitsNow().unit(LAMP, 0)?.temperature).toBe(65535);
  });
});

test.each<[string, Partial<DeviceUnitRecord>, () => void, string | undefined]>([
  ['a unit that doesn\'t answer when switched is reported as offline', {}, () => {}, 'Device is offline'],
  ['a unit that answers with its old state isn\'t reported as offline', {}, () => bridge.report('onOnoffStatus', { srcType: 2, addr: LAMP_BYTES, unitIndex: 0, onoff: 1, level: 0, temperature: 0, hue: 0, saturation: 0 }), undefined],
  ['a unit whose command was lost isn\'t reported as offline', {}, () => followRequests()(false), undefined],
  ['a curtain that is still moving isn\'t reported as offline', { apperanceType: 'curtain' }, () => {}, undefined],
  ['a unit isn\'t reported as offline if the phone has just lost the mesh', {}, () => bridge.report('onMeshStatus', MeshState.LOST), undefined],
])('%s', async (_, own, happens, told) => {
  jest.useFakeTimers();
  hideToast();
  joinMesh([unit({ onOff: true, ...own })]);
  AppGlobals.JOIN_MESH = 1;
  MeshUtil.onOff(LAMP, 0, false);
  happens();
  await jest.advanceTimersByTimeAsync(5000);
  jest.useRealTimers();
  expect(feedback.get().toast?.text).toBe(told);
});

test('a lamp switched while the phone is joining the mesh isn\'t reported as offline', async () => {
  jest.useFakeTimers();
  hideToast();
  joinMesh([unit({ onOff: true })]);
  AppGlobals.JOIN_MESH = 0;
  MeshUtil.onOff(LAMP, 0, false);
  AppGlobals.JOIN_MESH = 1;
  await jest.advanceTimersByTimeAsync(5000);
  jest.useRealTimers();
  expect(feedback.get().toast).toBeUndefined();
});
