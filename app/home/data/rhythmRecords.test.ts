import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import type { RhythmPoint } from '../../core/types/cloud';
import { unit } from '../../mesh/control/fakeMesh';
import { saveLight } from './lightRecord';
import { recordGroups, recordTakenOver, saveDeviceRhythm } from './rhythmRecords';

const nodes = (level: number) => Array.from({ length: 6 }, (_, key) => ({ key, level, temp: 0, time: `1${key}:00`, flag: key === 0 }));

test('two rhythms saved in quick succession change the same six records', async () => {
  const points: RhythmPoint[] = [];
  const pass = () => new Promise(resolve => setTimeout(resolve, 5));
  jest.spyOn(RhythmService, 'getRhythmList').mockImplementation(async () => ({ rhythms: [...points] }) as never);
  jest.spyOn(RhythmService, 'createRhythm').mockImplementation(async point => pass().then(() => void points.push({ uid: `${points.length}`, ...point } as RhythmPoint)) as never);
  jest.spyOn(RhythmService, 'updateRhythm').mockImplementation(async (uid, changes) => void Object.assign(points.find(point => point.uid === uid)!, changes) as never);
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr: { light: { rhythmEffective: true } } } as never);
  await Promise.all([10, 20].map(level => saveDeviceRhythm('A', 0, nodes(level), true)));
  await pass();
  expect(points.map(({ level }) => level)).toEqual([20, 20, 20, 20, 20, 20]);
});

test('two quick changes to a lamp are both recorded, unless the user switches to another home', async () => {
  const pass = () => new Promise(resolve => setTimeout(resolve, 5));
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockImplementation(() => pass().then(() => ({ attr: {} }) as never));
  const saved = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({} as never);
  const times = async (leave: object) => {
    saved.mockClear();
    for (const transitionTime of [700, 900]) recordTakenOver([unit({ isCtl: true })], [], false, transitionTime);
    await Promise.resolve();
    Object.assign(AppGlobals, leave);
    for (let i = 0; i < 6; i++) await pass();
    return saved.mock.calls.map(([, , { attr }]) => attr!.light!.transitionTime);
  };
  expect([await times({ MESH_ID: '1002' }), await times({ UUID: 'other' })]).toEqual([[700, 900], []]);
});

test('a fade time and a rhythm that are saved at the same time are both recorded', async () => {
  const pass = () => new Promise(resolve => setTimeout(resolve, 5));
  let attr = {};
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockImplementation(async () => ({ attr: await pass().then(() => attr) }) as never);
  jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockImplementation(async (_, __, changes) => pass().then(() => void (attr = changes.attr!)) as never);
  await Promise.all([saveLight('A', 0, { transitionTime: 700 }), saveDeviceRhythm('A', 0, [], false)]);
  expect(attr).toEqual({ light: { transitionTime: 700, rhythmEffective: false } });
});

test('a group\'s rhythm that is still being saved doesn\'t change the group of that number in the next home', async () => {
  const pass = () => new Promise(resolve => setTimeout(resolve, 5));
  const homes: string[] = [];
  Object.assign(AppGlobals, { UUID: 'home' });
  jest.spyOn(RhythmService, 'getRhythmList').mockImplementation(() => pass().then(() => ({ rhythms: [] }) as never));
  jest.spyOn(RhythmService, 'createRhythm').mockImplementation(async () => void homes.push(AppGlobals.UUID) as never);
  jest.spyOn(GroupService, 'updateGroup').mockImplementation(async () => void homes.push(AppGlobals.UUID) as never);
  recordGroups({ isOn: true, nodes: nodes(50) }, [160]);
  await Promise.resolve();
  AppGlobals.UUID = 'other';
  for (let i = 0; i < 4; i++) await pass();
  expect(homes).toEqual(['home']);
});

test('a group\'s rhythm is recorded without waiting for the lamps of another group', async () => {
  const pass = () => new Promise(resolve => setTimeout(resolve, 5));
  const steps: unknown[] = [];
  storeHome(AppGlobals.UUID, { homeDeviceUnitGroups: { deviceUnits: ['A', 'B'].map(bdAddr => ({ bdAddr, unit: 0, appearanceType: 'light', group: [160] })) } });
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockImplementation(bdAddr => pass().then(() => (steps.push(bdAddr), { attr: {} }) as never));
  jest.spyOn(GroupService, 'updateGroup').mockImplementation(async groupId => pass().then(() => void steps.push(groupId)) as never);
  for (const groupId of [160, 161]) recordGroups({ isOn: false, nodes: [] }, [groupId]);
  for (let i = 0; i < 6; i++) await pass();
  expect(steps.indexOf(161)).toBeLessThan(steps.indexOf('B'));
});
