import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { hear, openCloudHome, settled, type CloudHomeFixture } from '../../home/cloudHome.fixture';
import { HttpUtil } from '../../home/HttpUtil';
import { GroupService } from '../services/GroupService';

const GATEWAY = 'AA:BB:CC:DD:EE:01';

let at: CloudHomeFixture;

beforeAll(async () => {
  at = await openCloudHome();
});
afterAll(() => at.close());
beforeEach(() => {
  at.installation.faults.length = 0;
  at.arrived();
});

test('the list of homes is stored, and an offline phone uses the stored one at once', async () => {
  const told = hear('home_list');
  AppGlobals.NETWORK_ERROR = 1;
  const read = HttpUtil.getHomeList();
  expect(told).toEqual([0]);
  await read;
  AppGlobals.NETWORK_ERROR = 0;
  expect(told).toEqual([0, 0]);
  expect(AppGlobals.HOME_LIST.map(({ uuid }) => uuid)).toContain('lakeside');
  expect(readJson('homeList')).toEqual(AppGlobals.HOME_LIST);

  at.installation.faults.push({ route: '/cloud/api/home/v1', kind: 'error' });
  await HttpUtil.getHomeList();
  expect(AppGlobals.HOME_LIST.map(({ uuid }) => uuid)).toContain('lakeside');
});

test.each([
  [['user', 'server'], 'Lumeno'],
  [['user', 'manage', 'owner'], 'owner'],
  [['user', 'manage'], 'manage'],
  [['other'], 'before'],
])('the authorities %j make the role %s', async (authorities, role) => {
  const me = at.home.members.find(({ userName }) => userName === 'demo@lumeno.example')!;
  const own = me.authorities;
  me.authorities = authorities;
  AppGlobals.AUTHORITY = 'before';
  await HttpUtil.getLoginAuthority();
  me.authorities = own;
  expect(AppGlobals.AUTHORITY).toBe(role);
});

test('a provider keeps the role of the account', async () => {
  AppGlobals.AUTHORITY = 'dealer';
  await HttpUtil.getLoginAuthority();
  expect(at.arrived()).toEqual([]);
  AppGlobals.AUTHORITY = 'owner';
});

describe('the gateway of the home', () => {
  const isBound = () => at.home.gateways.some(({ bdAddr }) => bdAddr === GATEWAY);

  test('stays as it is while the list of gateways cannot be read', async () => {
    at.installation.faults.push({ route: '/api-home/v5/homes/lakeside/gateway', kind: 'error' });
    expect(await HttpUtil.getGateWay('lakeside', '', GATEWAY)).toBe(false);
    expect([at.written(), isBound()]).toEqual([[], false]);
  });

  test('is bound when the list lacks it, and left alone afterwards', async () => {
    expect(await HttpUtil.getGateWay('lakeside', '', GATEWAY)).toBe(true);
    expect([at.written(), isBound()]).toEqual([['PUT /cloud/api/iot/v1/gw/unbind', 'POST /cloud/v3/gwHome'], true]);
    expect(await HttpUtil.getGateWay('lakeside', '', GATEWAY)).toBe(true);
    await settled();
    expect(at.written()).toEqual([]);
  });

  test('doesn\'t count as bound if the server rejects the request', async () => {
    at.installation.faults.push({ route: 'POST /cloud/v3/gwHome', kind: 'error' });
    expect(await HttpUtil.bindGateWay(GATEWAY)).toBe(false);
  });

  test('isn\'t bound to another home that the user has switched to meanwhile', async () => {
    const binding = HttpUtil.bindGateWay(GATEWAY);
    AppGlobals.UUID = 'hillcrest';
    expect(await binding).toBe(false);
    AppGlobals.UUID = 'lakeside';
    expect(at.written()).toEqual(['PUT /cloud/api/iot/v1/gw/unbind']);
  });
});

test('a room reported by the mesh gets a record with the type that follows from its id', async () => {
  at.home.groups.length = 0;
  for (const id of ['31', 32, 64, 96, 97]) await HttpUtil.postGroupInfo(id, `Room ${id}`);
  expect(at.home.groups.map(({ groupId, groupType, name, sort, transitionTime }) => [groupId, groupType, name, sort, transitionTime])).toEqual([
    [31, 'lightGroupType', 'Room 31', 258, 3000],
    [32, 'curtainGroupType', 'Room 32', 258, 3000],
    [64, 'sensorGroupType', 'Room 64', 258, 3000],
    [96, 'sensorGroupType', 'Room 96', 258, 3000],
  ]);
});

test('creating a room doesn\'t change another home that the user has switched to meanwhile', async () => {
  const creating = HttpUtil.postGroupInfo(20, 'Attic');
  AppGlobals.UUID = 'hillcrest';
  await creating;
  AppGlobals.UUID = 'lakeside';
  expect(at.written()).toEqual(['POST /api-home/v5/homes/lakeside/groups']);
});

test('every group id gets a name version, without delaying the user\'s own requests', async () => {
  at.home.groupVersions = {};
  const creating = HttpUtil.createGroupVersion();
  AppGlobals.UUID = 'hillcrest';
  await GroupService.getGroupList({ homeUid: 'lakeside' });
  const before = Object.keys(at.home.groupVersions).length;
  await creating;
  AppGlobals.UUID = 'lakeside';
  expect([before < 20, Object.keys(at.home.groupVersions).length]).toEqual([true, 256]);
});
