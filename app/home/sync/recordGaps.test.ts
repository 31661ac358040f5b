import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import type { DeviceRecord, DeviceUnit } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { indexCloudUnits } from '../data/cloudUnits';
import { groupsInRoom } from './BatchRooms';
import { defaultNames } from './defaultNames';
import { changedFacts } from './deviceFacts';
import { recordGaps } from './recordGaps';
import { missingRoomGroups } from './roomGroups';

const LAMP = 'AA:BB:CC:00:00:01';
const COMPANY = 32771;
const [LIGHT, LOAD_SWITCH, PANEL4, SWITCH_OR_SENSOR, SENSOR_OR_SWITCH, BATTERY_SENSOR] = [1, 2, 3, 4, 5, 6];

beforeAll(() => loadProducts([
  { productId: LIGHT, companyId: COMPANY, deviceType: '1984', functions: [3], attributes: {} },
  { productId: LOAD_SWITCH, companyId: COMPANY, deviceType: '1218', functions: [2], attributes: { switches: 2 } },
  { productId: PANEL4, companyId: COMPANY, deviceType: '1218', functions: [11], attributes: { switches: 4 } },
  { productId: SWITCH_OR_SENSOR, companyId: COMPANY, deviceType: '1218', functions: [2], attributes: { convertibleProductIds: [SENSOR_OR_SWITCH] } },
  { productId: SENSOR_OR_SWITCH, companyId: COMPANY, deviceType: '1344', functions: [2], attributes: { convertibleProductIds: [SWITCH_OR_SENSOR] } },
  { productId: BATTERY_SENSOR, companyId: COMPANY, deviceType: '1344', functions: [], attributes: { lowPower: true } },
]));

const unit = (fields: Partial<DeviceUnitRecord>) => ({
  controlId: LAMP, index: 0, unitCount: 1, apperanceType: 'light', group: [0, 3], pid: LIGHT, cid: COMPANY, appId: 1, ...fields,
}) as DeviceUnitRecord;

const convertible = { pid: SENSOR_OR_SWITCH, index: 3, unitCount: 4, apperanceType: 'sensor' as const };

type Known = Partial<DeviceUnit> | undefined;

test.each<[what: string, onMesh: Partial<DeviceUnitRecord>, inCloud: Known, need: object | undefined, globals?: object]>([
  ['is new', {}, undefined, { what: 'record' }],
  ['has its groups in another order', { group: [3, 0] }, { group: [0, 3] }, undefined],
  ['was moved to another group', {}, { group: [0] }, { what: 'groups' }],
  ['is a battery sensor in another room than before', { pid: BATTERY_SENSOR, apperanceType: 'sensor', group: [64, 69] }, { group: [64, 66] }, undefined],
  ['hasn\'t reported its groups yet', { group: [] }, { group: [0, 3] }, undefined],
  ['has groups that couldn\'t be loaded', {}, {}, undefined],
  ['is being added', {}, undefined, undefined, { ADD_SINGLE_BTADDR: LAMP }],
  ['is being deleted with many others', {}, undefined, undefined, { DELETE_ALL_BTADDR: [LAMP] }],
  ['is a climate panel with its own unit number', { apperanceType: 'HVAC' }, { unit: 255, group: [] }, undefined],
  ['contains the buttons of a switch with loads', { pid: LOAD_SWITCH, index: 1, apperanceType: 'switch', group: [0] }, { unit: 1, group: [0, 5] }, undefined],
  ['contains the buttons of a switch with loads, in a batch', { pid: LOAD_SWITCH, index: 1, apperanceType: 'switch', group: [0] }, { unit: 1, group: [0] },
    { what: 'groups', groups: [0, 5] }, { ADD_ALL_ROOM_ID: 5 }],
  ['contains the new buttons of a switch with loads, in a batch', { pid: LOAD_SWITCH, index: 1, apperanceType: 'switch', group: [0] }, undefined,
    { what: 'record', groups: [0, 5] }, { ADD_ALL_ROOM_ID: 5 }],
  ['became a sensor', convertible, { unit: 3, appearanceType: 'switch', group: [0] }, { what: 'kind' }],
  ['is a sensor whose old switch record hasn\'t moved yet', { ...convertible, index: 2 }, { unit: 2, appearanceType: 'switch', pid: SENSOR_OR_SWITCH, cid: COMPANY, group: [0] }, undefined],
  ['has a kind that only newer apps know', convertible, { unit: 3, appearanceType: 'radar' as DeviceKind, group: [0] }, undefined],
])('the cloud gets exactly the missing data of a unit that %s', (_, onMesh, inCloud, need, globals = {}) => {
  const before = { ADD_SINGLE_BTADDR: '', DELETE_ALL_BTADDR: [], ADD_ALL_ROOM_ID: -1 };
  Object.assign(AppGlobals, before, globals);
  const cloud = indexCloudUnits(inCloud ? [{ bdAddr: LAMP, unit: 0, appearanceType: 'light', visible: true, ...inCloud } as DeviceUnit] : []);
  const needs = recordGaps([unit(onMesh)], cloud);
  Object.assign(AppGlobals, before);
  if (need) expect(needs).toMatchObject([need]);
  else expect(needs).toEqual([]);
});

test.each<[room: number, light: number[]]>([[0, [0]], [64, [0]], [5, [0, 5]]])('new devices in room %i get the groups for their kind, a light %j', (room, light) => {
  const groups = (['light', 'switch', 'curtain', 'sensor', 'gateway'] as const).map(apperanceType => groupsInRoom(unit({ apperanceType }), room));
  expect(groups).toEqual([light, light, [32], [64], undefined]);
});

test('default names are numbered by kind, starting again with each batch', () => {
  const devices = [unit({ pid: PANEL4 }), unit({ appId: 61748 }), unit({ pid: PANEL4 }), unit({ appId: 61721 }), unit({})];
  const names = ['4-key panel1', 'Spotlight1', '4-key panel2', 'Spotlight2', LAMP];
  expect([defaultNames(devices), defaultNames(devices)]).toEqual([names, names]);
});

test('changed facts that a device reports are saved, but not missing ones', () => {
  const known = { bdAddr: LAMP, version: '1 2.3', pid: LIGHT, cid: COMPANY, appId: 1, homeMeshUid: '' } as DeviceRecord;
  const facts = (fields: Partial<DeviceUnitRecord>) => changedFacts([unit({ version: '1 2.3', ...fields })], [known]).map(({ version }) => version);
  expect([facts({ version: '1 2.4' }), facts({ version: '', appId: 0 })]).toEqual([['1 2.4'], []]);
});

test('a room gets those of its three groups that it lacks', () => {
  const rooms = [0, 32, 64, 3, 100, 160].map(groupId => ({ groupId, name: `Room ${groupId}` }));
  expect(missingRoomGroups(rooms)).toEqual([{ groupId: 35, name: 'Room 3' }, { groupId: 67, name: 'Room 3' }]);
});
