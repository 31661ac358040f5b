import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { AppGlobals } from '../../core/AppGlobals';
import { forgetMesh } from '../../core/lifetimes';
import { storeHome } from '../../core/store.fixture';
import type { SceneItem } from '../../core/types/cloud';
import { level, levelGroupCurtain } from '../../mesh/control/control';
import { bridge, joinMesh, LAMP, unit } from '../../mesh/control/fakeMesh';
import { BleUtil } from '../../mesh/BleUtil';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { sceneState } from '../../mesh/frames/sceneState';
import { hear } from '../cloudHome.fixture';
import type { SceneAirRow, SceneRow, SceneUnitRow } from './sceneRows';
import { tellSensorSettings } from './sensorsOfScene';
import { storeSetScene } from './storeSetScene';
import { storeShownScene } from './storeShownScene';
import { forgetScene } from './takeOutOfScene';

const BLIND = 'BB:BB:BB:BB:BB:BB';
const PANEL = 'CC:CC:CC:CC:CC:CC';
/** Not reachable through the mesh. */
const LOST = 'DD:DD:DD:DD:DD:DD';
const bytes = (address: string) => address.split(':').reverse().map(byte => parseInt(byte, 16));

const lamp = unit({ group: [0, 160], isLevel: true, isCtl: true, onOff: true, level: 40, temperature: 700, hue: 0, saturation: 0, pid: 37 });
const blind = unit({ controlId: BLIND, apperanceType: 'curtain', pid: 121, isLevel: true, onOff: true, level: 60, angle: 30, temperature: 0, hue: 0, saturation: 0, group: [32], deviceFunction: ['sceneAddWithParameters'] });

const row = (of: typeof lamp, own: Partial<SceneUnitRow> = {}): SceneUnitRow => ({ ...of, isGroup: false, transitionTime: 500, delayTime: 2000, rhythmType: '', ...own });
const group = (own: Partial<SceneUnitRow> = {}): SceneRow => ({ ...row(lamp, own), isGroup: true, controlId: 160, index: 0 });
const air = (airType: number, mode: number): SceneAirRow =>
  ({ controlId: PANEL, index: airType - 1, name: '', apperanceType: 'HVAC', airType, mode, settingTemperature: 24.5, windSpeed: 3 });

beforeEach(() => {
  loadProducts(AppGlobals.APPERANCE);
  joinMesh([lamp, blind, unit({ controlId: PANEL, apperanceType: 'HVAC', pid: 122, group: [64] })]);
  AppGlobals.ALL_DEVICES = [LAMP, BLIND, PANEL].map((btAddrStr, i) => ({ btAddrStr, vAddr: [0, 0, 0, i] })) as typeof AppGlobals.ALL_DEVICES;
});

const calls = () => bridge.sent().filter(([name]) => name.startsWith('scene')).map(([name, , ...values]) => [name, ...values]);

describe('storing the current state of members', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => {
    forgetMesh();
    jest.useRealTimers();
  });

  const confirm = (address: string, unitIndex: number) => bridge.report('onSceneRegStoreStatus', { status: 0, srcType: 2, addr: bytes(address), unitIndex });

  /** A curtain is sent its position, as it may not have reached it yet. */
  const curtainAt = (...percents: number[]) => percents.map((percent, index) =>
    ['sceneAddWithParameter', index, 7, 3, sceneState.make({ first: BleUtil.percent2Level(percent), second: 0, third: 0 }), index ? 0 : 500, index ? 0 : 20, 1]);

  test('repeats the request to those that don\'t confirm, and leaves them out after three attempts', async () => {
    const covered = hear('loading');
    const storing = storeShownScene(7, [group(), air(1, 2), air(2, 8), row(lamp), row(blind, { level: 80 }), row({ ...lamp, controlId: LOST })], () => true);
    expect(AppGlobals.IS_CONTROL_BTADDR).toBe(false);
    await jest.advanceTimersByTimeAsync(100);
    expect(calls()).toEqual([
      ['sceneAddGroup', 7, 500, 20],
      ['sceneAddWithParameter', 0, 7, 32768, [1, 0, 1, 2, 0, 0, 3, 0, 3, 4, 0, 245, 7, 0, 0], 0, 0, 0],
      ['sceneAdd', 0, 7, 500, 20, 1], ...curtainAt(80, 30),
    ]);
    confirm(BLIND, 1);
    confirm(PANEL, 0);
    confirm(LAMP, 0);
    confirm(LAMP, 0);
    await jest.advanceTimersByTimeAsync(10_000);
    expect(calls()).toEqual([curtainAt(80, 30)[0], curtainAt(80, 30)[0]]);
    const { items, failed } = await storing;
    expect(items.map(({ groupId, bdAddr, unit: index, level }) => [groupId ?? bdAddr, index, level])).toEqual([[160, undefined, 40], [PANEL, 0, 2], [PANEL, 1, 8], [BLIND, 1, 30], [LAMP, 0, 40]]);
    expect([failed.map(({ controlId }) => controlId), covered, AppGlobals.IS_CONTROL_BTADDR]).toEqual([[BLIND, LOST], [9], true]);
  });

  test('sends its values to a lamp that was silent at the first attempt, as it may have missed them', async () => {
    joinMesh([{ ...lamp, deviceFunction: ['sceneAddWithParameters'] }]);
    const silent = row(lamp, { level: 70 });
    const storing = storeShownScene(7, [silent], () => true, [silent]);
    await jest.advanceTimersByTimeAsync(100);
    expect(calls().map(([name]) => name)).toEqual(['sceneAddWithParameter']);
    confirm(LAMP, 0);
    expect((await storing).items).toMatchObject([{ level: 70 }]);
  });

  test('uses the target position of a curtain, also in a group', async () => {
    levelGroupCurtain(32, 90, 1);
    bridge.sent();
    const { items } = await storeShownScene(7, [{ ...row(blind), isGroup: true, controlId: 32, index: 0 }], () => true);
    expect(calls()).toEqual([['sceneAddGroup', 7, 500, 20], [...curtainAt(90)[0].slice(0, -1), 0]]);
    expect(items).toMatchObject([{ groupId: 32, onOff: true, level: 90 }]);
  });

  test('uses the last command to a lamp, even if its answer hasn\'t arrived', async () => {
    level(LAMP, 0, 70, 1);
    const storing = storeShownScene(7, [group(), row(lamp)], () => true);
    confirm(LAMP, 0);
    await jest.advanceTimersByTimeAsync(100);
    expect((await storing).items.map(item => item.level)).toEqual([70, 70]);
  });

  test.each([
    ['with newer firmware', ['sceneAddWithParameters'], ['sceneAddWithParameter', 1, 7, 2, [1, 0, 0, 0, 0, 0], 500, 20, 1]],
    ['with older firmware', [], ['sceneAdd', 1, 7, 500, 20, 1]],
  ])('uses the load of a sensor that has one: %s', async (_, deviceFunction, told) => {
    const sensor = { ...lamp, apperanceType: 'sensor', pid: 6, deviceFunction } as const;
    joinMesh([sensor]);
    const storing = storeShownScene(7, [row(sensor)], () => true);
    confirm(LAMP, 1);
    await jest.advanceTimersByTimeAsync(100);
    expect(calls()).toEqual([told]);
    expect((await storing).items).toMatchObject([{ unit: 0, onOff: true }]);
  });

  test.each([
    ['ctl', [0, 1].map(ack => ['sceneAddWithParameter', 0, 7, 19, sceneState.make({ first: BleUtil.percent2Level(40), second: 700, third: 0 }), 500, 20, ack])],
    ['korrantScene8', [['sceneAddWithParameterGroup', 7, 32768, [2, 0, 0, 0, 0, 0], 500, 20, 0], ['sceneAddWithParameter', 0, 7, 32768, [2, 0, 0, 0, 0, 0], 500, 20, 1]]],
  ])('uses the programme %s instead, also in a group', async (rhythmType, expected) => {
    const storing = storeShownScene(7, [group({ rhythmType }), row(lamp, { rhythmType, temperature: -1 })], () => false);
    await jest.advanceTimersByTimeAsync(5000);
    const left = calls();
    const again = storeShownScene(7, [row(lamp, { rhythmType })], () => true);
    confirm(LAMP, 0);
    await jest.advanceTimersByTimeAsync(100);
    expect([...left, ...calls()]).toEqual(expected);
    expect([(await storing).failed.length, (await again).items[0].rhythmType]).toEqual([1, rhythmType]);
  });

  test('includes both lights of a music lamp, but sets them separately in scenes of its own', () => {
    const musicLamp = { ...lamp, pid: 107, cid: 32778 };
    joinMesh([musicLamp]);
    void storeShownScene(7, [row(musicLamp)], () => true);
    storeSetScene(7, [row(musicLamp)]);
    void forgetScene(7, [row(musicLamp)], [], () => true);
    const ownItems = [0, 1].map(index => ({ destType: 'unit', bdAddr: LAMP, unit: index }));
    storeHome(AppGlobals.UUID, { homeScene: { scenes: [{ sceneId: 8, items: ownItems }] } });
    storeSetScene(8, [row(musicLamp)]);
    const both = AppGlobals.UNIT_MASK_ALL;
    expect(calls().map(([name, index, scene]) => [name, index, scene])).toEqual([
      ['sceneAdd', both, 7], ['sceneAddWithParameter', both, 7], ['sceneDel', both, 7], ['sceneAddWithParameter', 0, 8],
    ]);
  });
});

test('a lamp that is off stays off in a scene in which its group follows the white of the day', async () => {
  joinMesh([lamp, { ...lamp, index: 1, onOff: false, level: 100 }]);
  await storeShownScene(7, [group({ rhythmType: 'temperature' })], () => true);
  expect(calls().map(([, index, , functionId, parameter]) => [index, functionId, sceneState.read(parameter as number[])?.first])).toEqual([[0, 18, BleUtil.percent2Level(40)], [1, 18, 0]]);
});

test('values set for members are stored without asking for a confirmation', () => {
  const items = storeSetScene(7, [row(lamp, { rhythmType: 'level' }), group({ level: 100 }), row(blind, { level: 50, angle: 100 }), row(lamp, { apperanceType: 'sensor', pid: 6, index: 0 })]);
  expect(calls().map(([name, at, scene, functionId, , , , ack]) => [name, at, scene, functionId, ack])).toEqual([
    ['sceneAddWithParameter', 0, 7, 4, 0], ['sceneAddWithParameter', 0, 7, 17, 0], ['sceneAddWithParameter', 0, 7, 3, 0], ['sceneAddWithParameter', 1, 7, 3, 0], ['sceneAddWithParameter', 1, 7, 2, 0],
  ]);
  expect(items.map(({ groupId, unit: index, level, rhythmType }) => [groupId, index, level, rhythmType])).toEqual([
    [undefined, 0, 40, 'level'], [160, undefined, 100, ''], [undefined, 0, 50, ''], [undefined, 1, 100, ''], [undefined, 0, 40, ''],
  ]);
  expect([items.some(item => 'deltaUV' in item), AppGlobals.IS_CONTROL_BTADDR]).toEqual([false, true]);
  expect(storeSetScene(7, [row(blind, { angle: undefined })]).map(({ unit: index }) => index)).toEqual([0]);
});

test('a group that follows the day in part keeps the values set for the rest, or the colour of its lamps', () => {
  joinMesh([lamp, { ...lamp, index: 1, isHsl: true, isCtl: false, hue: 300, saturation: 9830 }]);
  storeSetScene(7, [group({ rhythmType: 'temperature', level: 90, temperature: 800, hue: -1 })]);
  const first = BleUtil.percent2Level(90);
  expect(calls().map(call => sceneState.read(call[4] as number[]))).toEqual([{ first, second: 800, third: 0 }, { first, second: 300, third: 9830 }]);
});

test.each([['a pale colour stays pale', 9830, 9830], ['a colour without a reported saturation is stored fully saturated', 0, 0xffff]])('%s', (_, saturation, stored) => {
  storeSetScene(7, [row(lamp, { isHsl: true, hue: 16384, saturation })]);
  expect(sceneState.read(calls()[0][4] as number[])).toMatchObject({ second: 16384, third: stored });
});

test.each([
  ['from a newer one, newer members get no hours', 1, ['limit', 'group limit', 'group steps', 'steps', 'steps']],
  ['from an older one, all members get the hours', 0, ['limit', 'group limit', 'group steps', 'limit', 'steps', 'steps']],
])('members get the settings of a motion sensor that starts the scene: %s', async (_, profileVer, expected) => {
  const SENSOR = 'DD:DD:DD:DD:DD:DD';
  joinMesh([{ ...lamp, profileVer: 0 }, { ...blind, profileVer: 1 }, unit({ controlId: SENSOR, apperanceType: 'sensor', profileVer, deviceFunction: [DeviceFunctionTable.ONE_CMD_MULTI_DEVICES] })]);
  // A convertible device: the units of the switch come first in its record.
  storeHome(AppGlobals.UUID, { homeDevice: { devices: [{ bdAddr: SENSOR, pid: 68, cid: 32771 }] } });
  const action = { bdAddr: SENSOR, unit: 2, destType: 'scene', destScene: 7, sensorMode: 'exists', step1Time: 60, step1Para1: 5, offDuration: 9, timeType: 1, startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 };
  // An older sensor triggers the blind, which must be told again what to do.
  const call = { ...action, bdAddr: LAMP, destType: 'unit', destBdAddr: BLIND, destUnit: 0, function: 3 };
  const sensors = [{ ...action, destScene: 8 }, action, { ...action, step1Time: 1 }, call];
  jest.spyOn(DeviceSensorService, 'getSensorList').mockResolvedValue({ sensors } as never);
  await tellSensorSettings(7, [{ destType: 'group', groupId: 160 }, { destType: 'unit', bdAddr: BLIND, unit: 0 }] as SceneItem[]);
  const names: Record<string, string> = {
    sensorMotionActiveLimitAdd: 'limit', sensorMotionActiveLimitAddGroup: 'group limit', sensorMotionStepSettingSet: 'steps', sensorMotionStepSettingSetGroup: 'group steps',
  };
  const sent = bridge.sent().filter(([name]) => names[name]);
  expect([sent.map(([name]) => names[name]), sent[0].slice(2, 4)]).toEqual([expected, [0, 1]]);
  expect(sent.filter(([name]) => names[name].endsWith('steps')).map(values => [values.includes(60), values.includes(3)])).toEqual([[true, false], [true, false], [true, true]]);
});
