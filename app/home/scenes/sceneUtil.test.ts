import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { sceneUtil } from './sceneUtil';

const EVERYONE = [-1, -1, -1, -1];
const ALL_UNITS = -2147418113;

beforeEach(() => {
  joinMesh([unit({ group: [1, 160] })]);
  Object.assign(AppGlobals, { LONGITUDE: 0, LATITUDE: 0 });
  storeHome('home', { homeScene: { scenes: [{ sceneId: 5, items: [{ destType: 'group', groupId: 160, onOff: true }] }] } });
});

test('a scene is recalled for all, with the resulting group states if all lights support them', () => {
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = true;
  sceneUtil.sceneByAuto(5);
  sceneUtil.sceneByManual(5);
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = false;
  sceneUtil.sceneByAuto(5);
  sceneUtil.sceneByManual(5);
  expect(bridge.sent()).toEqual([
    ['sceneRecallWithGroups', EVERYONE, ALL_UNITS, 5, 0, 0, 0, true, [1, 1, 160, 1]],
    ['sceneRecallWithGroups', EVERYONE, ALL_UNITS, 5, 0, 0, 0, false, [1, 1, 160, 1]],
    ['sceneRecallAuto', EVERYONE, ALL_UNITS, 5, 0, 0, 0],
    ['sceneRecall', EVERYONE, ALL_UNITS, 5, 0, 0, 0],
  ]);
});

test.each<[string, isHsl: boolean, isCtl: boolean, isLevel: boolean, functionId: number, parameter: number[]]>([
  ['colour temperature', true, true, true, 19, [255, 255, 0x34, 0x12, 0, 0]],
  ['colour alone', true, false, true, 5, [255, 255, 200, 0, 255, 255]],
  ['level alone', false, false, true, 17, [255, 255, 0, 0, 0, 0]],
  ['on and off', false, false, false, 2, [1, 0, 0, 0, 0, 0]],
])('a lamp with %s stores its part of a daylight scene', (_, isHsl, isCtl, isLevel, functionId, parameter) => {
  sceneUtil.sceneAddRhythm(LAMP, 0, 7, isHsl, isCtl, isLevel, 200, 100, 0x1234, true, 0, 300, 1500, 19, 1);
  expect(bridge.sent()).toEqual([['sceneAddWithParameter', LAMP_BYTES, 0, 7, functionId, parameter, 300, 15, 1]]);
});

describe('a recalled daylight item shows the current value of its rhythm', () => {
  beforeEach(() => jest.useFakeTimers().setSystemTime(new Date(2026, 5, 1, 12, 2)));
  afterEach(() => jest.useRealTimers());

  const flat = (level: number, owner: object) => ['6:00', '12:00', '18:00', '22:58', '23:00', '5:58'].map((time, key) => ({ ...owner, key, level, temp: level, time }));
  const recall = (functionId: number, isCtl: boolean, groupId = 0) => {
    sceneUtil.sceneRecallRhythm(LAMP, 0, isCtl, true, functionId, 6550, 700, groupId, groupId > 0);
    return bridge.sent();
  };

  test('from the nodes of the unit or its group, or else the default ones', () => {
    storeHome('home', { homeRhythm: { rhythms: [] } });
    expect(recall(19, true)).toEqual([['setDeviceCtl', LAMP, 0, -1, -1, 0]]);
    storeHome('home', { homeRhythm: { rhythms: [...flat(10, { destType: 'group', groupId: 160 }), ...flat(20, { destType: 'unit', bdAddr: LAMP, unit: 0 })] } });
    expect(recall(19, true)).toEqual([['setDeviceCtl', LAMP, 0, 13100, 13100, 0]]);
    expect(recall(19, true, 160)).toEqual([['setDeviceCtl', LAMP, 0, 6550, 6550, 0], ['setGroupOnoff', 160, 1]]);
  });

  test('only for the values that follow the day', () => {
    storeHome('home', { homeRhythm: { rhythms: flat(20, { destType: 'unit', bdAddr: LAMP, unit: 0 }) } });
    expect([recall(17, true), recall(18, true), recall(19, false)]).toEqual([
      [['setDeviceCtl', LAMP, 0, 13100, 700, 0]], [['setDeviceCtl', LAMP, 0, 6550, 13100, 0]], [['setDeviceLevel', LAMP, 0, 13100]],
    ]);
  });
});
