import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { storeKeys } from '../../core/store.fixture';
import type { DeviceRecord, GroupRecord } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { RoomDataUtil } from '../../home/lists/RoomDataUtil';
import { adoptStoredHome } from '../../home/transports/storedHome';
import { bridge } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { isOnBluetooth, setTransport } from '../../mesh/transport/transport';
import { store } from '../../home/cloudHome.fixture';
import { openJoinedHome } from '../choice/home.fixture';
import { GateWaySetting } from '../platforms/GateWaySetting/GateWaySetting';
import { recordingNavigator } from '../screen.fixture';
import { AreaDetails } from './AreaDetails/AreaDetails';
import { areaGateway } from './AreaDetails/areaGateway';
import { DeviceList } from './DeviceList';
import { areaRooms } from './DeviceList/areaRooms';

beforeAll(() => loadProducts(AppGlobals.APPERANCE));

const groups = [[0, 'All'], [5, 'Study'], [6, 'Attic'], [37, 'Study'], [160, 'Spots']].map(([groupId, name]) => (
  { groupId, name, groupType: groupId === 160 ? 'groupGroupType' : groupId === 37 ? 'curtainGroupType' : 'lightGroupType' })) as GroupRecord[];

test.each([
  ['a lamp', [[0, 5]], 'Study'],
  ['a curtain', [[32, 37]], 'Study'],
  ['a sensor whose room has no group record for sensors', [[64, 69]], 'Study'],
  ['a lamp in a group only', [[0, 160]], 'elsewhere'],
  ['a lamp in a deleted room, and one in the attic', [[0, 9], [0, 6]], 'elsewhere Attic'],
  ['no devices', [], ''],
])('the rooms listed for an area are those of its devices: %s', (_, units, rooms) => {
  expect(areaRooms(units.map(group => ({ group })), groups, { groupId: -1, name: 'elsewhere' }).map(({ name }) => name).join(' ')).toBe(rooms);
});

const [LAN, HOMEKIT, BRIDGE, BOTH_NETWORKS, LAMP] = [36, 48, 125, 158, 37];

test.each<[string, number[], number[], object | undefined]>([
  ['no gateway if it has none', [LAMP, LAN], [HOMEKIT], undefined],
  ['its only gateway, though offline', [HOMEKIT], [], { gateWayType: 1, isLine: false, btAddr: '48', version: 'known' }],
  ['the last of two offline gateways', [HOMEKIT, BRIDGE], [], { gateWayType: 3, btAddr: '125' }],
  ['the one of two gateways that the mesh reports', [BOTH_NETWORKS, BRIDGE], [BOTH_NETWORKS], { gateWayType: 5, isLine: true, btAddr: '158', version: 'told' }],
])('an area shows %s', (_, devices, heard, shown) => {
  const known = devices.map(pid => ({ bdAddr: String(pid), pid, cid: 32771, version: 'known' })) as DeviceRecord[];
  const gateway = areaGateway(known, heard.map(pid => ({ controlId: String(pid), version: 'told' })) as DeviceUnitRecord[]);
  if (shown) expect(gateway).toMatchObject(shown);
  else expect(gateway).toBeUndefined();
});

test('the device list of an area can be loaded again after the server has failed', async () => {
  const home = await openJoinedHome();
  store('homeGroup', undefined);
  store('homeDevice', { devices: home.home.devices });
  home.installation.faults.push({ route: '/api-home/v5/homes/lakeside/groups', kind: 'error' });
  const page = await home.open(new DeviceList({ meshUid: 'lakeside-1' }, recordingNavigator()));
  expect(page.state).toEqual({ hasLoadFailed: true });
  home.installation.faults.length = 0;
  await page.load();
  expect([page.state.hasLoadFailed, page.state.rooms!.map(({ name }) => name)]).toEqual([false, ['Living room', 'Kitchen', 'Bedroom', 'Study', 'Hallway']]);
  await home.close();
});

test('the page of an area shows its new name, and closes once another phone has deleted the area', async () => {
  const { home, open, close } = await openJoinedHome();
  const area = { uid: 'garden', homeUid: 'lakeside', meshId: '1005', pwd: '1', name: 'Garden', sort: 2 };
  home.meshes.push(area);
  const navigator = recordingNavigator();
  const page = await open(new AreaDetails({ name: 'Garden', netId: '1005', homeUid: 'lakeside', meshUid: 'garden', password: '1' }, navigator));
  page.focus();
  area.name = 'Orchard';
  await RoomDataUtil.loadAreas();
  expect([page.state.name, navigator.visited]).toEqual(['Orchard', []]);
  home.meshes.pop();
  await RoomDataUtil.loadAreas();
  expect(navigator.visited).toEqual(['back 1']);
  page.unmount();
  await close();
});

test('a restart without the cloud returns to the last area, even if the stored list of homes lacks it', async () => {
  const { home, close } = await openJoinedHome();
  const other = { uuid: 'hillcrest', name: 'Hillcrest', homes: [] };
  AppGlobals.HOME_LIST = [other, { uuid: 'lakeside', name: 'Lakeside', homes: [{ meshId: '1001', password: '4711', name: 'House' }] }];
  home.meshes.push({ uid: 'garden', homeUid: 'lakeside', meshId: '1005', pwd: '1234', name: 'Garden', sort: 2 });
  await RoomDataUtil.loadAreas();
  storeKeys({ homeUid: 'lakeside', using: '1005' });
  AppGlobals.HOME_LIST = readJson('homeList') ?? [];
  const isFound = adoptStoredHome();
  await close();
  expect([isFound, AppGlobals.MESH_ID, AppGlobals.USING_PWD, AppGlobals.HOME_LIST[0]]).toEqual([true, '1005', '1234', other]);
});

test('after two visits to the gateway of another area, the phone returns to the home\'s mesh only once', async () => {
  const { home, open, close } = await openJoinedHome();
  const { meshes } = home;
  AppGlobals.HOME_MESH_LIST = [...meshes, { ...meshes[0], uid: 'garden', meshId: '1005', name: 'Garden' }];
  const page = await open(new AreaDetails({ name: 'Garden', netId: '1005', homeUid: 'lakeside', meshUid: 'garden', password: '1' }, recordingNavigator()));
  for (let visit = 0; visit < 2; visit++) {
    setTransport('lan');
    page.openGateway({ gateWayType: 3, isLine: false, btAddr: 'C8:2B:03:E9:00:02', version: '' });
  }
  bridge.sent();
  page.unmount();
  const entered = bridge.sent().filter(([name]) => name === 'API_set_mesh_info');
  await close();
  expect([AppGlobals.MESH_ID, entered.length]).toEqual(['1001', 1]);
});

test('the phone is in a new bridge\'s area while its settings are open, and then reaches the home through its gateways again', async () => {
  const { home, open, close } = await openJoinedHome();
  AppGlobals.HOME_MESH_LIST = [...home.meshes, { ...home.meshes[0], uid: 'garden', meshId: '1005', name: 'Garden' }];
  setTransport('lan');
  const page = await open(new GateWaySetting({ gateWayType: 3, isLine: true, btAddr: 'C8:2B:03:E9:00:02', isNew: true }, recordingNavigator()));
  const isInArea = isOnBluetooth();
  page.unmount();
  const isStillThere = isOnBluetooth();
  await close();
  expect([isInArea, isStillThere]).toEqual([true, false]);
});
