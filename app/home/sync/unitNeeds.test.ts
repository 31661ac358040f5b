import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import type { DeviceRecord, DeviceUnit } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { indexCloudUnits } from '../data/cloudUnits';
import { groupsInRoom } from './BatchRooms';
import { defaultNames } from './defaultNames';
import { changedFacts } from './deviceFacts';
import { missingFaces } from './roomFaces';
import { unitNeeds } from './unitNeeds';

const LAMP = 'AA:BB:CC:00:00:01';
const COMPANY = 32771;
const [LIGHT, LOAD_SWITCH, PANEL4, SWITCH_OR_SENSOR, SENSOR_OR_SWITCH] = [1, 2, 3, 4, 5];

beforeAll(() => loadProducts([
  { productId: LIGHT, companyId: COMPANY, deviceType: '1984', functions: [3], attributes: {} },
  { productId: LOAD_SWITCH, companyId: COMPANY, deviceType: '1218', functions: [2], attributes: { switches: 2 } },
  { productId: PANEL4, companyId: COMPANY, deviceType: '1218', functions: [11], attributes: { switches: 4 } },
  { productId: SWITCH_OR_SENSOR, companyId: COMPANY, deviceType: '1218', functions: [2], attributes: { convertibleProductIds: [SENSOR_OR_SWITCH] } },
  { productId: SENSOR_OR_SWITCH, companyId: COMPANY, deviceType: '1344', functions: [2], attributes: { convertibleProductIds: [SWITCH_OR_SENSOR] } },
]));

const unit = (fields: Partial<DeviceUnitRecord>) => ({
  controlId: LAMP, index: 0, unitCount: 1, apperanceType: 'light', group: [0, 3], pid: LIGHT, cid: COMPANY, appId: 1, ...fields,
}) as DeviceUnitRecord;

const convertible = { pid: SENSOR_OR_SWITCH, index: 3, unitCount: 4, apperanceType: 'sensor' as const };

type Known = Partial<DeviceUnit> | undefined;

test.each<[what: string, onMesh: Partial<DeviceUnitRecord>, inCloud: Known, need: object | undefined, globals?: object]>([
  ['is new', {}, undefined, { what: 'record' }],
  ['has its groups in another order', { group: [3, 0] }, { group: [0, 3] }, undefined],
  ['was moved', {}, { group: [0] }, { what: 'groups' }],
  ['has told no groups yet', { group: [] }, { group: [0, 3] }, undefined],
  ['has groups that nobody could read', {}, {}, undefined],
  ['is being added', {}, undefined, undefined, { ADD_SINGLE_BTADDR: LAMP }],
  ['is one of many that are deleted', {}, undefined, undefined, { DELETE_ALL_BTADDR: [LAMP] }],
  ['is a climate panel under a number of its own', { apperanceType: 'HVAC' }, { unit: 255, group: [] }, undefined],
  ['holds the buttons of loads', { pid: LOAD_SWITCH, index: 1, apperanceType: 'switch', group: [0] }, { unit: 1, group: [0, 5] }, undefined],
  ['holds the buttons of loads in a batch', { pid: LOAD_SWITCH, index: 1, apperanceType: 'switch', group: [0] }, { unit: 1, group: [0] },
    { what: 'groups', groups: [0, 5] }, { ADD_ALL_ROOM_ID: 5 }],
  ['holds the new buttons of loads in a batch', { pid: LOAD_SWITCH, index: 1, apperanceType: 'switch', group: [0] }, undefined,
    { what: 'record', groups: [0, 5] }, { ADD_ALL_ROOM_ID: 5 }],
  ['became a sensor', convertible, { unit: 3, appearanceType: 'switch', group: [0] }, { what: 'kind' }],
  ['is a sensor where the old switch still has to move', { ...convertible, index: 2 }, { unit: 2, appearanceType: 'switch', pid: SENSOR_OR_SWITCH, cid: COMPANY, group: [0] }, undefined],
  ['has a kind that only newer apps know', convertible, { unit: 3, appearanceType: 'radar' as DeviceKind, group: [0] }, undefined],
])('a unit that %s', (_, onMesh, inCloud, need, globals = {}) => {
  const before = { ADD_SINGLE_BTADDR: '', DELETE_ALL_BTADDR: [], ADD_ALL_ROOM_ID: -1 };
  Object.assign(AppGlobals, before, globals);
  const cloud = indexCloudUnits(inCloud ? [{ bdAddr: LAMP, unit: 0, appearanceType: 'light', visible: true, ...inCloud } as DeviceUnit] : []);
  const needs = unitNeeds([unit(onMesh)], cloud);
  Object.assign(AppGlobals, before);
  if (need) expect(needs).toMatchObject([need]);
  else expect(needs).toEqual([]);
});

test.each<[room: number, light: number[]]>([[0, [0]], [64, [0]], [5, [0, 5]]])('new devices in room %i', (room, light) => {
  const groups = (['light', 'switch', 'curtain', 'sensor', 'gateway'] as const).map(apperanceType => groupsInRoom(unit({ apperanceType }), room));
  expect(groups).toEqual([light, light, [32], [64], undefined]);
});

test('names count on by kind, and begin anew with each batch', () => {
  const devices = [unit({ pid: PANEL4 }), unit({ appId: 61748 }), unit({ pid: PANEL4 }), unit({ appId: 61721 }), unit({})];
  const names = ['4-key panel1', 'Spotlight1', '4-key panel2', 'Spotlight2', LAMP];
  expect([defaultNames(devices), defaultNames(devices)]).toEqual([names, names]);
});

test('the cloud is told what a device says of itself, but not what it has not said yet', () => {
  const known = { bdAddr: LAMP, version: '1 2.3', pid: LIGHT, cid: COMPANY, appId: 1, homeMeshUid: '' } as DeviceRecord;
  const facts = (fields: Partial<DeviceUnitRecord>) => changedFacts([unit({ version: '1 2.3', ...fields })], [known]).map(({ version }) => version);
  expect([facts({ version: '1 2.4' }), facts({ version: '', appId: 0 })]).toEqual([['1 2.4'], []]);
});

test('a room gets the faces that it lacks', () => {
  const rooms = [0, 32, 64, 3, 100, 160].map(groupId => ({ groupId, name: `Room ${groupId}` }));
  expect(missingFaces(rooms)).toEqual([{ groupId: 35, name: 'Room 3' }, { groupId: 67, name: 'Room 3' }]);
});
