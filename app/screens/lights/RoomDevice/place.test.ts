import type { DeviceUnit } from '../../../core/types/cloud';
import { tileName } from '../tiles/names';
import { groupTile } from '../tiles/room';
import { roomUnits } from '../tiles/units';
import { contentOf, placeOf, type Shown } from './place';

const home: [name: string, kind: string, groups: number[], sort: number][] = [
  ['lamp', 'light', [0, 1], 3],
  ['spot', 'light', [0, 1, 160], 2],
  ['panel', 'switch', [0, 1], 0],
  ['attic', 'light', [0, 2], 0],
  ['curtain', 'curtain', [32, 33], 1],
  ['sensor', 'sensor', [64, 65], 0],
  ['free lamp', 'light', [0], 5],
  ['free spots', 'light', [0, 161], 4],
  ['left lamp', 'light', [0, 9], 6],
  ['free panel', 'switch', [], 0],
  ['free curtain', 'curtain', [32], 7],
  ['free blinds', 'curtain', [32, 162], 8],
  ['free sensor', 'sensor', [64], 0],
];
const records = home.map(([name, appearanceType, group, sort]) => (
  { bdAddr: name, unit: 0, name, appearanceType, group, sort, visible: true, pid: 1, cid: 1, appId: 1, attr: {}, quick: false }) as DeviceUnit);
const live = home.map(([controlId, apperanceType, group]) => ({ controlId, index: 0, apperanceType, group, pid: 1, cid: 1 }) as never);
const groups = [[160, 'Spots'], [161, 'Stairs'], [162, 'Blinds']].map(([groupId, name]) => groupTile({ groupId: Number(groupId), name: String(name), sort: 1 }));
const rooms = new Set([0, 1, 2, 32, 33, 64, 65]);

test.each<[string, Shown, string[]]>([
  ['a room', { roomId: 1, apperanceType: 'light' }, ['spot(Spots)', 'lamp', 'panel']],
  ['a curtain room, opened without a mesh', { roomId: 33, apperanceType: 'curtain' }, ['curtain']],
  ['the lights in no room, with a group instead of its members', { roomId: -1, apperanceType: 'light', meshUid: 0 }, ['Stairs', 'free lamp', 'left lamp', 'free panel']],
  ['the curtains in no room', { roomId: -1, apperanceType: 'curtain' }, ['Blinds', 'free curtain']],
  ['the sensors in no room', { roomId: -1, apperanceType: 'sensor' }, ['free sensor']],
  ['a room of an area, with all kinds of devices', { roomId: 1, meshUid: 7 }, ['curtain', 'spot(Spots)', 'lamp', 'panel', 'sensor']],
  ['the devices of an area that are in no room', { roomId: -1, meshUid: 7 }, ['Stairs', 'Blinds', 'free lamp', 'left lamp', 'free curtain', 'free sensor']],
])('tiles are chosen and sorted for %s', (_, shown, expected) => {
  const { tiles } = contentOf(shown, roomUnits(live, records, placeOf(shown), false), groups, rooms);
  expect(tiles.map(tileName)).toEqual(expected);
});

test('while the rooms are still loading, no lamp counts as being in a deleted room', () => {
  const shown: Shown = { roomId: -1, apperanceType: 'light' };
  expect(contentOf(shown, roomUnits(live, records, placeOf(shown), false), []).units.map(({ name }) => name)).not.toContain('left lamp');
});
