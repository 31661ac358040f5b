import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, writeJson } from '../../core/ConfigStore';
import { events, type AppEvents } from '../../core/events';
import { storeHome, storeKeys } from '../../core/store.fixture';
import type { DeviceUnit } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { bridge, unit } from '../../mesh/control/fakeMesh';
import { MeshUtil } from '../MeshUtil';

const LAMP = 'AA:00:00:00:00:01';
const PANEL = 'AA:00:00:00:00:02';
const AIR = 'AA:00:00:00:00:03';
const IRACC = 211;

const names = ['all_devices', 'devices', 'gateWays', 'gateWays_paldrix', 'air_hvac', 'groups_info', 'rooms_info', 'room_devices', 'group_names'] as const;
let heard: [keyof AppEvents, unknown][] = [];
names.forEach(name => events.on(name, payload => void heard.push([name, payload])));

/** The last list under the name; undefined when none went out. */
const listed = <Name extends (typeof names)[number]>(name: Name): AppEvents[Name] | undefined =>
  heard.filter(([event]) => event === name).map(([, payload]) => payload as AppEvents[Name]).pop();

const summary = (name: 'all_devices' | 'devices') => listed(name)?.map(view => [view.name, view.sort]);

const record = (fields: Partial<DeviceUnit>): DeviceUnit =>
  ({ bdAddr: LAMP, unit: 0, name: 'My lamp', visible: true, sort: 4, group: [0, 3], pid: 9, cid: 32771, ...fields }) as DeviceUnit;

const cache = (...deviceUnits: DeviceUnit[]) => writeJson(homeKey('home', 'homeDeviceUnitGroups'), { deviceUnits });

const publish = (...units: Partial<DeviceUnitRecord>[]) =>
  MeshUtil.allDevices(units.map(fields => unit({ controlId: LAMP, name: 'Lamp', isLevel: true, onOff: true, level: 60, group: [0], ...fields })));

beforeEach(() => {
  Object.assign(AppGlobals, { UUID: 'home', AUTHORITY: 'owner', MESH_DEMO: 0, VISITER_ROOMS: [], VISITER_GROUPS: [] });
  storeHome('home', { homeGroup: { groups: [{ groupId: 0, name: 'All' }, { groupId: 3, name: 'Hall' }, { groupId: 160, name: 'Desk' }] } });
  bridge.sent();
  heard = [];
});

describe('a member sees the units as the home keeps them', () => {
  test('by the name, groups and order of the cloud', () => {
    cache(record({ sort: 9 }), record({ unit: 1, name: 'First', sort: 1 }));
    publish({}, { index: 1, onOff: false });
    expect(listed('all_devices')).toMatchObject([
      { name: 'First', index: 1, sort: 1, level: 0, group: [0], isLine: 1 },
      { name: 'My lamp', index: 0, sort: 9, level: 60, group: [0], isLine: 1 },
    ]);
    expect(listed('devices')).toMatchObject([{ name: 'My lamp', group: [0, 3], visible: true }, { name: 'First' }]);
  });

  test.each<[string, DeviceUnit[], Partial<DeviceUnitRecord>, unknown, unknown]>([
    ['a hidden light isn\'t listed', [record({ visible: false })], {}, undefined, undefined],
    ['a light with a hidden and a visible record is listed', [record({ visible: false }), record({ name: 'Second' })], {}, [['Second', 4]], [['Second', 4]]],
    ['a new light is listed at the position of the last record', [record({ unit: 5, sort: 7 })], {}, [['Lamp', 7]], undefined],
    ['a panel is only listed among the devices', [record({ bdAddr: PANEL })], { controlId: PANEL, apperanceType: 'switch' }, undefined, [['My lamp', Number.MAX_SAFE_INTEGER]]],
    ['a new panel is listed last', [], { controlId: PANEL, apperanceType: 'switch' }, [['Lamp', Number.MAX_SAFE_INTEGER]], undefined],
    ['a new gateway isn\'t listed', [], { apperanceType: 'gateway' }, undefined, undefined],
  ])('%s', (_, records, fields, shown, devices) => {
    cache(...records);
    publish(fields);
    expect([summary('all_devices'), summary('devices')]).toEqual([shown, devices]);
  });

  test('an air panel is one unit for each of its systems', () => {
    cache(record({ bdAddr: AIR, unit: 0, name: 'Cooling' }), record({ bdAddr: AIR, unit: 1, name: 'Floor' }), record({ bdAddr: AIR, unit: 2, visible: false }));
    publish({ controlId: AIR, apperanceType: 'HVAC', unitCount: 3 });
    expect(listed('all_devices')).toMatchObject([{ name: 'Cooling', airType: 1, sort: 0, index: 0 }, { name: 'Floor', airType: 2, sort: 1, index: 1 }]);
    expect(listed('devices')).toMatchObject([{ name: 'Cooling', unitCount: 3 }, { name: 'Floor', unitCount: 3 }]);
    expect(listed('air_hvac')).toHaveLength(1);
  });

  test('a panel for a whole air gateway also has a unit that represents all', () => {
    cache(...[255, 0, 1].map(index => record({ bdAddr: AIR, unit: index, pid: IRACC, name: `Unit ${index}`, visible: index === 255 })));
    publish({ controlId: AIR, apperanceType: 'HVAC' });
    expect(listed('all_devices')).toMatchObject([
      { name: 'Unit 0', visible: false, airType: 1 }, { name: 'Unit 1', visible: false, airType: 1 }, { name: 'Unit 255(Full control)', visible: true, airType: 1 },
    ]);
    cache(...[255, 0, 1].map(index => record({ bdAddr: AIR, unit: index, pid: IRACC, name: 'Air' })));
    publish({ controlId: AIR, apperanceType: 'HVAC' });
    expect(listed('all_devices')).toMatchObject([{ name: '0(Air)' }, { name: '1(Air)' }, { name: 'Air(Full control)' }]);
  });

  test('no list is published before the records of the cloud are cached', () => {
    ConfigStore.putValue(homeKey('home', 'homeDeviceUnitGroups'), '0');
    AppGlobals.UUID = '';
    publish({});
    expect(heard).toEqual([]);
  });
});

test('a visitor sees the mesh as it is', () => {
  AppGlobals.AUTHORITY = AppGlobals.VISITER;
  publish({}, { apperanceType: 'gateway', name: 'Gateway' }, { apperanceType: 'HVAC', name: 'Air' });
  expect(listed('all_devices')!.map(({ name, airType }) => [name, airType])).toEqual([['Lamp', undefined], ['Air', 1], ['Air', 2], ['Air', 3]]);
  expect(listed('devices')!.map(({ name }) => name)).toEqual(['Lamp', 'Gateway', 'Air']);
  expect(listed('gateWays')).toMatchObject([{ name: 'Gateway' }]);
});

describe('groups and rooms', () => {
  test('are those with members, on when one member is', () => {
    const states = MeshUtil.groupsInfo([{ group: [0, 3, 161], onOff: false }, { group: [3, 160], onOff: true }, { group: [3], onOff: false }]);
    expect(states).toEqual([{ groupId: 0, onOff: false }, { groupId: 161, onOff: false }, { groupId: 3, onOff: true }, { groupId: 160, onOff: true }]);
    expect(listed('rooms_info')).toMatchObject([{ controlId: 0, name: 'All', onOff: false }, { controlId: 3, name: 'Hall', onOff: true }]);
    expect(listed('groups_info')).toMatchObject([{ controlId: 160, name: 'Desk', isGroup: true }]);
  });

  test.each([
    ['a room with all of its three groups', [{ groupId: 0, name: '' }, { groupId: 5, name: 'Kitchen' }], [[0, 'All devices', 0], [32, 'All devices', 0], [64, 'All devices', 0], [5, 'Kitchen', 1], [37, 'Kitchen', 1], [69, 'Kitchen', 1]]],
    ['a curtain room without a name', [{ groupId: 37, name: 'null' }], [[37, 'Group37', 1], [5, 'Group37', 1], [69, 'Group37', 1]]],
    ['a sensor room whose curtain room has its own name', [{ groupId: 69, name: 'A' }, { groupId: 37, name: 'B' }], [[69, 'A', 1], [5, 'A', 1], [37, 'B', 2]]],
    ['no names at all', [], [[0, 'All devices', 0], [32, 'All devices', 0], [64, 'All devices', 0]]],
  ])('of a visitor come from the names on the mesh: %s', async (_, groupList, rooms) => {
    AppGlobals.AUTHORITY = AppGlobals.VISITER;
    await MeshUtil.groupNames(JSON.stringify({ groupList }));
    expect((AppGlobals.VISITER_ROOMS as { roomId: number; name: string; sort: number }[]).map(({ roomId, name, sort }) => [roomId, name, sort])).toEqual(rooms);
    expect([listed('group_names'), bridge.sent()]).toEqual([groupList, [['allDevices']]]);
  });

  test('of a home that isn\'t cached are loaded once for several quick reports', async () => {
    ConfigStore.putValue(homeKey('home', 'homeGroup'), '0');
    globalThis.fetch = jest.fn(async () => (
      { status: 200, text: async () => '{"groups":[{"groupId":3,"name":"Hall"}]}', headers: { get: () => null } }
    )) as never;
    for (let report = 0; report < 3; report++) MeshUtil.groupsInfo([{ group: [3], onOff: report === 2 }]);
    await new Promise(resolve => setTimeout(resolve, 20));
    expect(fetch).toHaveBeenCalledTimes(1);
    expect(listed('rooms_info')).toMatchObject([{ controlId: 3, name: 'Hall', onOff: true }]);
  });

  test('that only the mesh has are created in the cloud', async () => {
    const created: unknown[] = [];
    globalThis.fetch = jest.fn(async (_: string, { method, body }: RequestInit) => {
      if (method === 'POST') created.push((({ groupId, name }) => [groupId, name])(JSON.parse(String(body))));
      const reply = method === 'GET' ? { groups: [{ groupId: 0 }, { groupId: 32 }, { groupId: 5 }] } : {};
      return { status: 200, text: async () => JSON.stringify(reply), headers: { get: () => null } };
    }) as never;
    await MeshUtil.groupNames(JSON.stringify({ groupList: [{ groupId: 0, name: '' }, { groupId: 5, name: 'Kitchen' }, { groupId: 161, name: 'Desk' }] }));
    expect(created).toEqual([[64, 'All devices'], [37, 'Kitchen'], [69, 'Kitchen']]);
    expect(listed('group_names')).toHaveLength(3);
  });
});

test('the virtual experience lists its own home at once', () => {
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111' });
  const device = { btAddr: LAMP, index: 0, name: 'Lamp', group: [0], apperanceType: 'light', level: 30, onOff: true, sort: 2 };
  const home = { devices: [device, { ...device, apperanceType: 'switch' }], groups: [{ groupId: 160, name: 'Desk', sort: 1, isRhythmOpen: true }], rooms: [] };
  storeKeys({ data: { data: [{ uuid: 'other' }, { uuid: '1111', netData: [home] }] } });
  MeshUtil.getAllDevices('test');
  expect(heard.map(([name]) => name)).toEqual(['room_devices', 'all_devices', 'groups_info']);
  expect(listed('room_devices')).toHaveLength(2);
  expect(listed('all_devices')).toMatchObject([{ controlId: LAMP, version: '0.2', level: 30 }]);
  expect(listed('groups_info')).toMatchObject([{ controlId: 160, sort: 1, isRhythm: true }]);
  expect(bridge.sent()).toEqual([]);
});
