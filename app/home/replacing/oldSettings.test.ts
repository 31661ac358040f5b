import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { curtainSettings, lightSettings, readOldSettings } from './oldSettings';
import { readSensorSettings } from './sensorSettings';

const OLD = 'AA:00:00:00:00:01';
const LAMP = { pid: 37, cid: 32771 };
const look = { isHsl: false, isCtl: false, isLevel: true, hue: -1, temperature: -1, onOff: true, transitionTime: 0, delayTime: 0 };
const point = { key: 0, level: 50, temp: 50, time: '7:00' };
const action = (sensor: number, sensorMode: string, step1Time: number, target: object) => ({ bdAddr: `SE:${sensor}`, unit: 0, sensorMode, step1Time, step1Para2: 0, offDuration: 0, ...target });
const toOld = { destType: 'unit', destBdAddr: OLD, destUnit: 0 };

function cloud({ attr, scenes }: { attr?: object; scenes?: object } = {}): void {
  const answers: [object, string, object][] = [
    [DeviceUnitService, 'getDeviceUnitList', { deviceUnits: [
      { bdAddr: OLD, unit: 0, name: 'Lamp', appearanceType: 'light', attr: attr ?? { light: { rhythmEffective: true, transitionTime: 2000 } } },
      { bdAddr: 'other', unit: 0, name: 'Other', appearanceType: 'light', attr: {} },
    ] }],
    [DeviceUnitService, 'getDeviceUnitGroupList', { deviceUnitGroups: [{ unit: 0, groupId: 0 }, { unit: 0, groupId: 3 }] }],
    [GroupService, 'getGroupList', { groups: [{ groupId: 3, rhythmEffective: true }, { groupId: 4, rhythmEffective: true }] }],
    [RhythmService, 'getRhythmList', { rhythms: [
      { ...point, destType: 'unit', bdAddr: OLD, unit: 0 }, { ...point, destType: 'group', groupId: 3 }, { ...point, destType: 'group', groupId: 4 },
    ] }],
    [SceneService, 'getSceneList', scenes ?? { scenes: [
      { sceneId: 1, items: [{ ...look, destType: 'group', groupId: 3, level: 10 }, { ...look, destType: 'unit', bdAddr: OLD, unit: 0, level: 70, rhythmType: 'level' }] },
      { sceneId: 2, items: [{ ...look, destType: 'group', groupId: 3, level: 20 }] },
      { sceneId: 3, items: [{ ...look, destType: 'group', groupId: 4, level: 30 }] },
    ] }],
    [DeviceSensorService, 'getSensorList', { sensors: [
      action(1, 'exists', 11, { destType: 'group', destGroup: 3 }), action(1, 'exists', 12, toOld),
      action(2, 'nobody', 21, toOld), action(3, 'normal', 31, toOld), action(4, 'exists', 41, { destType: 'group', destGroup: 4 }),
      // An older sensor only calls its lamps.
      action(5, 'exists', 51, { destType: 'group', destGroup: 3, function: 3, step1Level: 26200, timeType: 1, startHour: 7, startMinute: 0, endHour: 22, endMinute: 0 }),
      action(6, 'exists', 61, toOld), action(7, 'exists', 71, { destType: 'scene', destScene: 2 }), action(8, 'exists', 81, { destType: 'scene', destScene: 3 }),
    ] }],
  ];
  for (const [service, name, answer] of answers) jest.spyOn(service as Record<string, () => Promise<object>>, name).mockResolvedValue(answer);
}

/** Writes the old settings. Returns the commands that the new device receives, in order. */
async function written(product = LAMP, parts = lightSettings) {
  const bridge = RecordingBridge.install();
  const settings = await readOldSettings(OLD, product, parts);
  if (settings.error === undefined) settings.writes.forEach(write => write());
  return bridge.sent();
}

beforeEach(() => {
  loadProducts(AppGlobals.APPERANCE);
  Object.assign(AppGlobals, { LATITUDE: 50, LONGITUDE: 8, IS_CONTROL_BTADDR: true });
});

test('the new lamp gets everything that belongs to the old one, and nothing of others', async () => {
  cloud();
  const calls = await written();
  expect(calls.map(([name]) => name).filter(name => !['storeDeviceName', 'vendorSend', 'sensorMotionActiveLimitDel'].includes(name))).toEqual([
    'deviceNameSet', 'lightLevelRangeSet', 'lightDefaultTransitionTimeSet', 'dynamicSet', 'astroRegSet', 'dynamicSet', 'astroRegSet', 'setGroups',
    'sceneAddWithParameter', 'sceneAddWithParameter',
    // Older lamps keep the hours of each sensor, too.
    ...Array(4).fill(['sensorMotionActiveLimitAdd', 'sensorMotionStepSettingSet', 'dynamicDayNightSet']).flat(),
    'sensorMotionStepSettingSet', 'dynamicDayNightSet', 'sensorMotionActiveLimitAdd',
  ]);
  const given = (name: string, ...places: number[]) => calls.filter(call => call[0] === name).map(call => places.map(index => call[index]));
  expect(given('setGroups', 3)).toEqual([[[0, 3]]]);
  // The lamp's own scene item overrides its group's: 70 % until the daylight is known, and 20 %.
  expect(given('sceneAddWithParameter', 3, 4, 5)).toEqual([[1, 17, [26, 179, 0, 0, 0, 0]], [2, 3, [44, 51, 0, 0, 0, 0]]]);
  // Mode and time of the first action of each sensor. The light for a sensor that only calls comes last, as the others would overwrite it.
  expect(given('sensorMotionStepSettingSet', 3, 4, 5, 6)).toEqual([[1, 11, 0, 0], [2, 21, 0, 0], [1, 61, 0, 0], [1, 71, 0, 0], [1, 51, 3, 26200]]);
  expect(given('sensorMotionActiveLimitAdd', 6, 8).at(-1)).toEqual([7, 22]);
});

test.each([['ctl', 19], ['korrantScene8', 32768]])('a new lamp also stores the programme %s of a scene, for itself and for its group', async (rhythmType, functionId) => {
  const items = [{ destType: 'unit', bdAddr: OLD, unit: 0 }, { destType: 'group', groupId: 3 }];
  cloud({ scenes: { scenes: items.map((item, i) => ({ sceneId: i, items: [{ ...look, ...item, rhythmType }] })) } });
  const stored = (await written()).filter(([name]) => name === 'sceneAddWithParameter');
  expect(stored.map(([, , , sceneId, stands]) => [sceneId, stands])).toEqual([[0, functionId], [1, functionId]]);
});

test('scenes turn the slats of a new curtain, too', async () => {
  const item = { ...look, destType: 'unit', bdAddr: OLD };
  cloud({ scenes: { scenes: [{ sceneId: 1, items: [{ ...item, unit: 0, level: 100 }, { ...item, unit: 1, level: 50 }] }, { sceneId: 2, items: [{ ...item, destType: 'group', groupId: 3 }] }] } });
  const stored = async (pid: number) => (await written({ ...LAMP, pid }, curtainSettings)).flatMap(([name, , unit, sceneId]) => (name === 'sceneAddWithParameter' ? [[unit, sceneId]] : []));
  expect([await stored(121), await stored(118)]).toEqual([[[0, 1], [0, 2], [1, 1]], [[0, 1], [0, 2]]]);
});

test('if the record has no light attributes, all other settings are still written', async () => {
  cloud({ attr: {} });
  const names = (await written()).map(([name]) => name);
  expect(names).not.toContain('lightLevelRangeSet');
  expect(names).toEqual(expect.arrayContaining(['setGroups', 'sceneAddWithParameter', 'sensorMotionStepSettingSet']));
});

test('a list that the server rejects is left out, but a timeout ends with an error', async () => {
  cloud({ scenes: { error: 'no scenes' } });
  expect((await written()).map(([name]) => name)).not.toContain('sceneAddWithParameter');
  cloud({ scenes: { error: 'Please check the network!', failure: 'timeout' } });
  expect(await readOldSettings(OLD, LAMP, lightSettings)).toEqual({ error: 'Please check the network!' });
});

const sensorWith = (attr: object, actions: object[]) => {
  cloud();
  jest.spyOn(DeviceUnitService, 'getDeviceUnitList').mockResolvedValue({ deviceUnits: [{ bdAddr: OLD, unit: 0, name: 'Sensor', appearanceType: 'sensor', attr }] } as never);
  jest.spyOn(DeviceSensorService, 'getSensorList').mockResolvedValue({ sensors: actions } as never);
};
const steps = { function: 0, step1Time: 30, step1Level: 0, step1Para1: 0, step1Para2: 0, offDuration: 5, luxLimit: 0, timeType: 0, startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 };
const ofSensor = { ...steps, bdAddr: OLD, unit: 0, destType: 'group', destGroup: 3 };
const LIMIT = ['sensorMotionActiveLimitAdd', 0];

test.each<[string, object, object[], unknown[][]]>([
  ['nothing if nothing is recorded', {}, [], []],
  ['its constant illumination', {}, [{ ...ofSensor, sensorMode: 'normal', luxLimit: 300 }], [
    ['vendorSend', expect.arrayContaining([2, 3, 3])], ['vendorSend', [24, 0, 0, 0]], ['vendorSend', expect.arrayContaining([132, 44, 1])],
  ]],
  ['the group that older firmware triggers, despite the record of an older app', { dests: [{ destType: 'scene', sceneId: 7 }] }, [{ ...ofSensor, sensorMode: 'exists', function: 2 }], [['sensorMotionStepSettingSet', 1], ['clientControlTargetSet', 1], LIMIT]],
  ['the settings that an older app stored in its record', { dests: [{ destType: 'scene', sceneId: 7 }], step1Time: 30, timeType: 3 }, [], [
    ['dynamicDayNightSet', 0], ['vendorSend', expect.arrayContaining([7, 30])], ['sensorMotionStepSettingSet', 0], LIMIT,
  ]],
])('a new sensor gets %s', async (_, sensor, actions, calls) => {
  sensorWith({ sensor }, actions);
  const bridge = RecordingBridge.install();
  const settings = await readSensorSettings(OLD, { pid: 6, cid: 32771 });
  if (settings.error === undefined) settings.writes.forEach(write => write());
  const sent = bridge.sent();
  expect(sent.slice(sent.findIndex(([name]) => name === 'setGroups') + 1).map(call => [call[0], call.at(-1)])).toEqual(calls);
});

test('a sensor isn\'t replaced if its actions can\'t be loaded', async () => {
  sensorWith({}, []);
  jest.spyOn(DeviceSensorService, 'getSensorList').mockResolvedValue({ error: 'not now' } as never);
  expect(await readSensorSettings(OLD, { pid: 6, cid: 32771 })).toEqual({ error: 'not now' });
});
