import { AppGlobals } from '../../core/AppGlobals';
import { type HomeDocuments, readHome } from '../../core/homeDocuments';
import type { DeviceRecord, DeviceUnit, GroupRecord, SceneRecord } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { store } from '../cloudHome.fixture';
import { SaveLocalUtil } from './SaveLocalUtil';

const LAMP = 'AA:01';
const OTHER = 'AA:02';

const unit = (bdAddr: string, index: number, fields: Partial<DeviceUnit> = {}) => ({ bdAddr, unit: index, name: 'old', pid: 1, ...fields }) as DeviceUnit;
const scene = (sceneId: number, fields: Partial<SceneRecord> = {}) => ({ sceneId, groupId: 0, items: [], ...fields }) as unknown as SceneRecord;
const group = (groupId: number, name = 'old') => ({ groupId, name }) as GroupRecord;
const live = (controlId: string, index: number) => ({ controlId, index, group: [0] }) as unknown as DeviceUnitRecord;

const everyList: Partial<HomeDocuments> = {
  homeDevice: { devices: [{ bdAddr: LAMP }, { bdAddr: OTHER }] as DeviceRecord[] },
  homeDeviceUnit: { deviceUnits: [unit(LAMP, 0, { visible: true }), unit(LAMP, 1), unit(OTHER, 0)] },
  homeDeviceUnitGroups: { deviceUnits: [unit(LAMP, 0, { group: [0] }), unit(LAMP, 1, { group: [0] }), unit(OTHER, 0, { group: [0] })] },
  homeGroup: { groups: [group(7), group(8)] },
  homeScene: { scenes: [scene(1), scene(2)] },
};

function storeAll(lists: Partial<HomeDocuments>): void {
  const suffixes = ['homeDevice', 'homeDeviceUnit', 'homeDeviceUnitGroups', 'homeGroup', 'homeScene', 'homeAirSystem'] as const;
  for (const suffix of suffixes) store(suffix, lists[suffix]);
}

beforeEach(() => {
  AppGlobals.UUID = 'home';
  AppGlobals.ALL_DEVICES_UNITS = [live(LAMP, 0), live(LAMP, 1), live(OTHER, 0)];
  storeAll(everyList);
});

const groups = () => readHome('homeGroup')?.groups;
const scenes = () => readHome('homeScene')?.scenes;
const units = () => readHome('homeDeviceUnitGroups')?.deviceUnits;
const ofHomeTab = () => readHome('homeDeviceUnit')?.deviceUnits;

test.each<[string, () => void, () => unknown, unknown]>([
  ['a group is deleted by an id given as text', () => SaveLocalUtil.deleteGroup('7'), groups, [group(8)]],
  ['a group is renamed', () => SaveLocalUtil.saveGroupName(8, 'new'), groups, [group(7), group(8, 'new')]],
  ['a known group is replaced', () => SaveLocalUtil.saveGroup(group(7, 'new')), groups, [group(7, 'new'), group(8)]],
  ['a new group is added', () => SaveLocalUtil.saveRoom(group(9)), groups, [group(7), group(8), group(9)]],
  ['a new scene is added', () => SaveLocalUtil.saveScene(scene(3)), scenes, [scene(1), scene(2), scene(3)]],
  ['a scene moves to a room', () => SaveLocalUtil.saveSceneGroupId(scene(2, { groupId: 5 })), scenes, [scene(1), scene(2, { groupId: 5 })]],
  ['a unit is renamed', () => SaveLocalUtil.saveDeviceName(LAMP, 1, 'new'), () => units()?.map(({ name }) => name), ['old', 'new', 'old']],
  ['the tile of a unit is renamed on the home tab', () => SaveLocalUtil.saveDeviceName(LAMP, 1, 'new'), () => ofHomeTab()?.map(({ name }) => name), ['old', 'new', 'old']],
  ['a changed product is stored in the first unit', () => SaveLocalUtil.saveDevicePid({ bdAddr: LAMP, pid: 9 }), () => units()?.map(({ pid }) => pid), [9, 1, 1]],
  ['an unknown unit is not visible', () => {}, () => [SaveLocalUtil.getDeviceUnitVisible(LAMP, 0), SaveLocalUtil.getDeviceUnitVisible('AA:03', 0)], [true, false]],
])('%s', (_, change, read, expected) => {
  change();
  expect(read()).toEqual(expected);
});

test('a new unit is in both lists, without groups, and once only', () => {
  SaveLocalUtil.saveDevice('AA:03', 0, unit('AA:03', 0));
  SaveLocalUtil.saveDevice('AA:03', 0, unit('AA:03', 0, { name: 'new' }));
  for (const suffix of ['homeDeviceUnit', 'homeDeviceUnitGroups'] as const) {
    expect(readHome(suffix)?.deviceUnits.slice(3)).toEqual([unit('AA:03', 0, { name: 'new', group: [] })]);
  }
});

test('a device leaves with all its units, even while the device list is not cached', () => {
  store('homeDevice', undefined);
  SaveLocalUtil.deleteDevice(LAMP);
  expect([readHome('homeDevice'), readHome('homeDeviceUnit')?.deviceUnits.length, units()?.length]).toEqual([undefined, 1, 1]);
  expect(AppGlobals.ALL_DEVICES_UNITS).toEqual([live(OTHER, 0)]);
});

test('the groups of a unit change in the cache and among the units of the mesh', () => {
  SaveLocalUtil.saveDeviceGroups(LAMP, 1, [0, 5]);
  SaveLocalUtil.saveSwitchLoad(LAMP, 0, false, []);
  expect(units()?.map(record => [record.group, record.visible])).toEqual([[[], false], [[0, 5], undefined], [[0], undefined]]);
  expect(AppGlobals.ALL_DEVICES_UNITS.map(record => record.group)).toEqual([[], [0, 5], [0]]);
});

test('units are removed from a deleted group', () => {
  SaveLocalUtil.saveDeviceGroups(LAMP, 1, [0, 7]);
  SaveLocalUtil.deleteGroup(7);
  expect([units()?.map(({ group: ids }) => ids), AppGlobals.ALL_DEVICES_UNITS.map(({ group: ids }) => ids)]).toEqual([[[0], [0], [0]], [[0], [0], [0]]]);
});

test('a list that isn\'t cached stays missing, except for the first room of a home', () => {
  storeAll({});
  SaveLocalUtil.saveGroup(group(1));
  SaveLocalUtil.saveScene(scene(1));
  SaveLocalUtil.saveDevice(LAMP, 0, unit(LAMP, 0));
  SaveLocalUtil.deleteHomeAirSystem('air');
  expect([groups(), scenes(), units(), readHome('homeAirSystem')]).toEqual([undefined, undefined, undefined, undefined]);
  SaveLocalUtil.saveRoom(group(1));
  expect(groups()).toEqual([group(1)]);
});
