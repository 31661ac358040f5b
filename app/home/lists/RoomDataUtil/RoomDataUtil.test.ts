import { AppGlobals } from '../../../core/AppGlobals';
import { readHome } from '../../../core/homeDocuments';
import type { DeviceUnit, GroupRecord, SceneRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { ScreenRoomFrame } from '../../../mesh/frames/screenRoom';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { isOwnLink, setTransport } from '../../../mesh/transport/transport';
import { type CloudHomeFixture, hear, openCloudHome, settled, store } from '../../cloudHome.fixture';
import { RoomDataUtil } from './index';

const COMPANY = 32771;
const LAMP = 'AA:BB:CC:DD:EE:FF';
const ROOM = 3;

let at: CloudHomeFixture;

beforeEach(async () => {
  at = await openCloudHome();
  RecordingBridge.install();
  AppGlobals.ALL_DEVICES_UNITS = [];
  for (const suffix of ['homeGroup', 'homeScene', 'homeDeviceUnit', 'homeDeviceUnitGroups'] as const) store(suffix, undefined);
});
afterEach(() => at.close());

const room = (groupId: number, name: string, sort: number, groupType = 'lightGroupType') => ({ groupId, name, sort, groupType }) as GroupRecord;

test('light rooms are listed in order with "All devices" last, and loaded only once', async () => {
  at.home.groups = [room(0, 'base', 0), room(1, 'first', 2), room(2, 'second', 1), room(33, 'first', 2, 'curtainGroupType')];
  const heard = hear('light_rooms');
  await RoomDataUtil.showStoredRooms();
  expect(heard).toEqual([{
    room: ['second', 'first', 'All devices'], ids: [2, 1, 0],
    data: [{ groupId: 2, name: 'second' }, { groupId: 1, name: 'first' }, { groupId: 0, name: 'All devices' }],
  }]);
  at.arrived();
  await RoomDataUtil.showStoredRooms();
  expect([at.arrived(), heard.length]).toEqual([[], 2]);
});

test('cached light rooms stay visible while a slow server is loading them', async () => {
  at.home.groups = [room(1, 'first', 1)];
  at.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/groups', kind: 'slow', value: 2100, times: 1 });
  const heard = hear('light_rooms');
  const asking = RoomDataUtil.showStoredRooms();
  store('homeGroup', { groups: at.home.groups });
  await asking;
  expect(heard.map(({ ids }) => ids)).toEqual([[1, 0], [1, 0]]);
});

test('tabs that refresh the areas at the same time send one request', async () => {
  const asked = async (times: number) => {
    await Promise.all(Array.from({ length: times }, () => RoomDataUtil.loadAreas()));
    return at.arrived().length;
  };
  expect([await asked(3), await asked(1)]).toEqual([1, 1]);
});

describe('the list for a panel with a screen', () => {
  const live = (controlId: string, fields: Partial<DeviceUnitRecord> = {}) => ({
    controlId, index: 0, name: 'mesh name', apperanceType: 'light', group: [0, ROOM], pid: 0, cid: 0, isHsl: false, isCtl: false, isLevel: false, onOff: false, ...fields,
  }) as DeviceUnitRecord;
  const record = (bdAddr: string, fields: Partial<DeviceUnit> = {}) =>
    ({ bdAddr, unit: 0, name: 'L1', appearanceType: 'light', group: [0, ROOM], visible: true, pid: 0, cid: 0, ...fields }) as DeviceUnit;
  const scene = (sceneId: number, name: string, groupId = ROOM) => ({ sceneId, name, groupId, icon: 2 }) as SceneRecord;
  const group = (groupId: number, name: string) => ({ groupId, name, groupType: 'groupGroupType' }) as GroupRecord;

  const text = (name: string) => [...name].map(letter => letter.charCodeAt(0));
  const roomName = text('Hall');
  const entries = (room = ROOM) => ScreenRoomFrame.read(RoomDataUtil.getRoomDeviceAndScene(room, 'Hall')).entries.map(({ kind, target, name }) => [target, kind, name]);

  test('holds scenes, devices and the room, byte for byte', () => {
    store('homeScene', { scenes: [scene(7, 'On'), scene(8, 'Elsewhere', 4), scene(256, 'ALL ON')] });
    store('homeDeviceUnitGroups', { deviceUnits: [record(LAMP)] });
    AppGlobals.ALL_DEVICES_UNITS = [live(LAMP, { isCtl: true })];
    expect(RoomDataUtil.getRoomDeviceAndScene(ROOM, 'Hall')).toEqual([
      6, 6, 2, 7, 2, ...text('On'),
      11, 2, 0, 0xff, 0xee, 0xdd, 0xcc, 0xbb, 0xaa, 0, ...text('L1'),
      7, 2, 3, 3, ...roomName,
      7, 5, 3, 35, ...roomName,
    ]);
  });

  test('has groups instead of their members, no hidden units, and also units that the mesh doesn\'t report', () => {
    loadProducts([{ productId: 9, companyId: COMPANY, deviceType: '1984', functions: [3], attributes: {} }]);
    store('homeGroup', { groups: [group(160, 'Ceiling')] });
    store('homeDeviceUnitGroups', { deviceUnits: [
      record('A:1', { group: [ROOM, 160] }), record('A:2', { group: [ROOM, 160] }), record('A:3', { visible: false }),
      record('A:4', { name: 'silent', pid: 9, cid: COMPANY }), record('A:5', { name: 'air', appearanceType: 'HVAC', unit: 1 }), record('A:6', { appearanceType: 'switch' }),
    ] });
    AppGlobals.ALL_DEVICES_UNITS = [live('A:1', { isHsl: true }), live('A:2', { isCtl: true }), live('A:3'), live('A:7', { apperanceType: 'curtain' })];
    expect(entries()).toEqual([[0, 5, 'mesh name'], [0, 1, 'silent'], [0, 8, 'air'], [1, 4, 'Ceiling'], [3, 4, 'Hall'], [3, 5, 'Hall']]);
  });

  test('has no units until the list of the cloud is cached, and only one entry for a curtain room', () => {
    AppGlobals.ALL_DEVICES_UNITS = [live(LAMP)];
    expect(entries(35)).toEqual([[3, 0, 'Hall']]);
  });

  test('keeps all characters, truncates names that are too long, and skips invalid entries', () => {
    const sent = (name: string) => ScreenRoomFrame.read(ScreenRoomFrame.make({ entries: [{ target: 3, kind: 0, roomId: 1, name }] })).entries[0].name;
    expect([sent('Kü客😀'), sent('客'.repeat(90))]).toEqual(['Kü客😀', '客'.repeat(84)]);
    expect(ScreenRoomFrame.read([4, 0, 9, 1, 65, 4, 0, 3, 1, 65, 9, 0, 3, 1, 65]).entries).toEqual([{ target: 3, kind: 0, roomId: 1, name: 'A' }]);
  });
});

test.each([[197, 0, 'CW'], [197, 5, 'RGB'], [198, 2, 'Warm light'], [198, 3, 'Up light'], [199, 1, 'Under the light'], [1, 1, 'Down light'], [1, 2, 'Up light']])(
  'the part of product %i at unit %i is called %s',
  (pid, unit, name) => expect(RoomDataUtil.deviceUnitName(pid, COMPANY, unit)).toBe(name),
);

describe('climate panels', () => {
  const cached = () => readHome('homeDeviceUnitGroups')?.deviceUnits.filter(({ bdAddr }) => bdAddr === LAMP).map(({ unit, visible, group }) => [unit, visible, group]);
  const inCloud = () => at.home.units.filter(({ bdAddr }) => bdAddr === LAMP);

  beforeEach(() => store('homeDeviceUnitGroups', { deviceUnits: [] }));

  test('a panel has three units, which stay hidden until it reports them', async () => {
    await RoomDataUtil.addAirHvac(LAMP, 'Panel', [1], 122, COMPANY);
    expect(cached()).toEqual([0, 1, 2].map(unit => [unit, false, [1, 64]]));
    expect(inCloud().map(({ unit, visible, name }) => [unit, visible, name])).toEqual([0, 1, 2].map(unit => [unit, false, 'Panel']));

    store('homeDeviceUnit', { deviceUnits: inCloud() });
    AppGlobals.ALL_DEVICES_UNITS = [{ controlId: LAMP, index: 0, name: 'Panel', group: [64], pid: 122, cid: COMPANY } as DeviceUnitRecord];
    await RoomDataUtil.addAirHvacUnit(LAMP, 1);
    expect(inCloud()[1].visible).toBe(true);
    at.arrived();
    await RoomDataUtil.addAirHvacUnit(LAMP, 1);
    expect(at.arrived()).toEqual([]);
    await RoomDataUtil.addAirHvacUnit(LAMP, 4);
    expect([inCloud()[3].visible, cached()?.[3]]).toEqual([true, [4, true, [64]]]);
  });

  test('a panel that is found in a batch doesn\'t end the phone\'s own link, over which the other devices are added', async () => {
    AppGlobals.ADD_ALL_ROOM_ID = 1;
    setTransport('bluetoothBesideLan');
    await RoomDataUtil.addAirHvac(LAMP, 'Panel', [1], 122, COMPANY);
    expect(isOwnLink()).toBe(true);
    AppGlobals.ADD_ALL_ROOM_ID = -1;
    setTransport('bluetooth');
  });

  test('an air gateway gets records for 64 units and one for all of them, also in the cache', async () => {
    await RoomDataUtil.addAirHvac(LAMP, 'Gateway', [64], 211, COMPANY);
    await settled();
    expect([inCloud().length, cached()?.length]).toEqual([65, 65]);
    expect(at.home.unitGroups.filter(({ bdAddr }) => bdAddr === LAMP).length).toBe(65);
  });
});
