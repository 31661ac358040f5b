import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { forgetMesh } from '../../../core/lifetimes';
import { storeHome, storeKeys } from '../../../core/store.fixture';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { bridge, unit } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { replaceUnits } from '../../../mesh/devices/unitStates';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { recordingNavigator } from '../../screen.fixture';
import { address, openHome, openPage, rest, toast } from '../tiles/home.fixture';
import { RoomDevice } from './RoomDevice';

const device = (name: string, own: Partial<DeviceUnitRecord> = {}) =>
  unit({ controlId: address(name), name, group: [0, 1], isLevel: true, deviceFunction: [], ...own });
const SLATS = { apperanceType: 'curtain' as const, pid: 121, group: [32, 33] };
const PLAIN = { apperanceType: 'curtain' as const, pid: 118, group: [32, 33] };
const SENSOR = { apperanceType: 'sensor' as const, pid: 61, group: [64, 65] };

let page: RoomDevice;
const navigation = recordingNavigator();
const opened = () => navigation.visited.splice(0);
const names = () => page.state.tiles.map(({ name }) => name);
const tile = (name: string) => page.state.tiles.find(shown => shown.name === name)!;

async function open(params: Partial<RoomDevice['params']>, units: DeviceUnitRecord[], silent = 0): Promise<void> {
  openHome(units, silent);
  storeHome('home', { homeDevice: { devices: units.map(({ controlId: bdAddr, name }) => ({ bdAddr, homeMeshUid: name === 'A' ? 'cellar' : 'attic' })) } });
  page = await openPage(new RoomDevice({ roomId: 1, name: 'Study', ...params }, navigation));
}

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  storeKeys({ homeUid: 'home', using: 'home' });
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner' });
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
});
afterEach(() => {
  page.unmount();
  forgetMesh();
  toast();
  opened();
  Object.assign(AppGlobals, { IS_THEME_IMAGE_LOCAL: true });
});

test('full control acts on the room; for lamps in no room it needs a downloaded theme and acts on the home', async () => {
  await open({ apperanceType: 'light' }, [device('A')]);
  page.toggleAll();
  expect([page.hasFullControl, bridge.sent()[0][1]]).toEqual([true, 1]);
  page.unmount();
  await open({ apperanceType: 'light', roomId: -1 }, [device('A', { group: [0] })]);
  expect([names(), page.hasFullControl, page.whole]).toEqual([['A'], false, { groupId: 0, name: 'All devices' }]);
  AppGlobals.IS_THEME_IMAGE_LOCAL = false;
  expect(page.hasFullControl).toBe(true);
});

test('a room of an area lists all kinds of devices, but only those of the area, without full control', async () => {
  const units = [device('A'), device('B'), device('C', PLAIN), device('S', SENSOR)];
  await open({ meshUid: 'attic' }, units);
  expect([names(), page.hasFullControl]).toEqual([['B', 'C', 'S'], false]);
});

test('the page closes when the room is deleted', async () => {
  await open({ apperanceType: 'light' }, [device('A')]);
  events.emit('home_group', { resourceType: 'Group', action: 'update' });
  expect(opened()).toEqual([]);
  storeHome('home', { homeGroup: { groups: [] } });
  events.emit('home_group', { resourceType: 'Group', action: 'update' });
  expect(opened()).toEqual(['back 1']);
});

test('the page is not updated while hidden, and closes when the home changes', async () => {
  const callback = jest.fn();
  await open({ apperanceType: 'light', callback }, [device('A')]);
  const found = async (...lamps: string[]) => {
    replaceUnits(lamps.map(name => device(name)));
    events.emit('devices_change', 1);
    await rest();
    return names();
  };
  expect(await found('A', 'B')).toEqual(['A', 'B']);
  page.blur();
  expect(await found('A', 'C')).toEqual(['A', 'B']);
  page.focus();
  await rest();
  expect(names()).toEqual(['A', 'C']);
  AppGlobals.UUID = 'other';
  events.emit('create', 1);
  expect(opened()).toEqual(['back']);
  page.unmount();
  expect(callback).toHaveBeenCalledTimes(1);
});

test('a curtain with slats and a sensor have pages of their own', async () => {
  const units = [device('X', SLATS), device('P', PLAIN), device('S', SENSOR), device('N', { ...SENSOR, deviceFunction: ['oneCmdMultiDevices'] }), device('Y', SLATS)];
  await open({ meshUid: 'attic' }, units, 1);
  page.openCurtain(tile('P'));
  page.openCurtain(tile('Y'));
  expect([opened(), toast()]).toEqual([[], 'Device is offline']);
  page.openCurtain(tile('X'));
  page.openSensor(tile('S'));
  page.openSensor(tile('N'));
  expect(opened()).toEqual(['CurtainControl', 'EditSensor', 'EditSensorNew']);
});

test('the virtual home lists the devices of a room, and those without a room', async () => {
  const devices = [['A', [0, 1]], ['B', [0]], ['C', [0, 160]]].map(([btAddr, group]) => (
    { btAddr, name: btAddr, index: 0, group, apperanceType: 'light', isLevel: true, pid: 9, cid: 32771, sort: 0 }));
  const netData = [{ netId: '1', rooms: [{ roomId: 1, name: 'Study', sort: 0 }], groups: [{ groupId: 160, name: 'Spots', sort: 0 }], devices, quick: [], scene: [] }];
  storeKeys({ data: { data: [{ uuid: 'home', netData }] } });
  for (const [roomId, expected] of [[1, ['A']], [-1, ['B', 'Spots']]] as const) {
    Object.assign(AppGlobals, { UUID: 'home', MESH_DEMO: 1 });
    page = new RoomDevice({ roomId, name: '', apperanceType: 'light' }, navigation);
    page.mount();
    page.focus();
    expect(names()).toEqual(expected);
    page.unmount();
  }
  AppGlobals.MESH_DEMO = 0;
});
