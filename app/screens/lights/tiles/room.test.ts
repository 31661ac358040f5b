import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceUnit } from '../../../core/types/cloud';
import type { UnitView } from '../../../core/types/mesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { groupTile, roomRows, roomTiles } from './room';
import { tileState, wholeRoom } from './tileState';
import type { UnitTile } from './types';
import { roomUnits, type UnitFilter } from './units';

beforeAll(() => loadProducts(AppGlobals.APPERANCE));

const CID = 32771;

const live = (controlId: string, own: Partial<UnitView> = {}) =>
  ({ controlId, index: 0, name: `mesh ${controlId}`, apperanceType: 'light', group: [0, 1], onOff: false, level: 0, isLevel: true, pid: 9, cid: CID, sort: 0, ...own }) as UnitView;

const record = (bdAddr: string, own: Partial<DeviceUnit> = {}): DeviceUnit =>
  ({ bdAddr, unit: 0, name: bdAddr, appearanceType: 'light', attr: {}, sort: 1, visible: true, quick: false, pid: 9, cid: CID, appId: 1, group: [0, 1], ...own });

/** Sets the units that the mesh reports. */
const heard = (...units: UnitView[]) => {
  AppGlobals.ALL_DEVICES_UNITS = units as never;
  return units;
};

const home: UnitFilter = { kinds: ['light', 'switch'] };
const inRoom = (id: number): UnitFilter => ({ ...home, rooms: [id] });

const names = (tiles: { name: string }[]) => tiles.map(({ name }) => name);
const show = (units: UnitTile[], groups = [groupTile({ groupId: 160, name: 'Spots', sort: 5 })]) => roomTiles(units, groups, []);

test('a room combines the devices that the mesh reports with the server\'s records', () => {
  const units = [
    live('A', { onOff: true, level: 40 }),
    live('new'),
    live('moved', { group: [0, 2] }),
    live('hidden'),
    live('panel', { apperanceType: 'switch', isLevel: false, pid: 16 }),
  ];
  const cached = [
    record('A', { name: 'Lamp', sort: 3 }), record('moved', { group: [0, 1], sort: 2 }), record('hidden', { visible: false, group: [] }),
    record('panel', { appearanceType: 'switch', sort: 0, pid: 16 }), record('away', { sort: 1 }), record('elsewhere', { group: [0, 2] }),
  ];
  const tiles = show(roomUnits(units, cached, inRoom(1), false));
  // The mesh says that "moved" is in room 2, the server says room 1: the server's word counts here.
  expect(names(tiles)).toEqual(['mesh new', 'away', 'moved', 'Lamp', 'panel']);
  expect(tiles.map(({ isLine }) => isLine)).toEqual([1, 0, 1, 1, 1]);
  expect(tiles[4]).toMatchObject({ buttonIndexs: 4 });
  expect(names(show(roomUnits(units, cached, inRoom(2), false)))).toEqual(['mesh moved', 'elsewhere']);
  expect(show(roomUnits(units, cached, inRoom(1), true)).find(({ name }) => name === 'away')).toMatchObject({ isLine: 1, isCtl: true, isLevel: true });
});

test('a sleeping panel counts as online, and a sleeping sensor only once it has been woken', () => {
  const asleep = [record('panel', { appearanceType: 'switch', pid: 11 }), record('sensor', { appearanceType: 'sensor', pid: 14 })];
  expect(roomUnits([], asleep, { kinds: ['switch', 'sensor'] }, false).map(({ isLine }) => isLine)).toEqual([1, 0]);
});

test('an awake battery sensor is only in the room that the user chose, whatever the mesh reports', () => {
  const awake = [live('sensor', { apperanceType: 'sensor', pid: 14, group: [64, 69] })];
  const cached = [record('sensor', { appearanceType: 'sensor', pid: 14, group: [64, 65] })];
  expect([65, 69].map(room => roomUnits(awake, cached, { kinds: ['sensor'], rooms: [room] }, false).length)).toEqual([1, 0]);
});

test('a group replaces its members and shows their state, and an offline member is listed separately', () => {
  const inGroup = { group: [0, 1, 160] };
  const units = heard(live('A', { ...inGroup, onOff: true, level: 30 }), live('B', { ...inGroup, onOff: true, level: 70, isHsl: true }), live('C'));
  const cached = [record('A', inGroup), record('B', inGroup), record('C'), record('D', inGroup)];
  const [c, d, spots] = show(roomUnits(units, cached, inRoom(1), false));
  expect([c.name, d.name, (d as UnitTile).groupName]).toEqual(['C', 'D', 'Spots']);
  expect(spots).toMatchObject({ isGroup: true, controlId: 160, isHsl: true, memberCount: 2, isLine: 0 });
  expect([tileState(spots), tileState(c), tileState(d)]).toEqual([{ onOff: true, level: 70 }, { onOff: false, level: 0 }, { onOff: false, level: 0 }]);
  expect(names(show(roomUnits([], cached, inRoom(1), false)))).toEqual(['A', 'B', 'C', 'D']);
});

test('the whole room is as bright as its brightest lamp, panels and offline lamps aside', () => {
  const units = roomUnits(heard(live('A', { onOff: true, level: 30 }), live('P', { apperanceType: 'switch', onOff: true, level: 90, pid: 16 })), [record('off')], inRoom(1), false);
  expect(wholeRoom(units)).toEqual({ allValue: 30, allOnOff: true, colours: [], allHsl: false, allCtl: false, allLevel: true });
});

test('the units of one desk lamp are one tile, which also bears its fault', () => {
  const lamp = { pid: 159 };
  const units = roomUnits(heard(live('L', { ...lamp, name: 'Desk (up)' }), live('L', { ...lamp, index: 1, name: 'Desk (down)', onOff: true, level: 60 })), [], inRoom(1), false);
  const tiles = roomTiles(units, [], [{ btAddr: 'L', group: [] }]);
  expect(tiles).toMatchObject([{ name: 'Desk ', index: AppGlobals.UNIT_MASK_ALL, isHard: true }]);
  expect(tileState(tiles[0])).toEqual({ onOff: true, level: 60 });
});

test.each([
  ['lights in no room but the base group', [[0], [0]], ['none']],
  ['rooms that hold a light, in their order', [[0, 2], [0, 1]], ['One', 'Two']],
  ['a light in a room that was deleted', [[0, 9], [0, 2]], ['none', 'Two']],
  ['no light at all', [], []],
])('the all-devices room lists %s', (_, groups, expected) => {
  const rooms = [{ groupId: 1, name: 'One' }, { groupId: 2, name: 'Two' }, { groupId: 0, name: 'All' }];
  const units = roomUnits(groups.map((group, i) => live(`U${i}`, { group })), [], home, false);
  expect(names(roomRows(units, rooms, 'none'))).toEqual(expected);
});
