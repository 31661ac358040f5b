import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, readJson } from '../../core/ConfigStore';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { type CloudHomeFixture, hear, openCloudHome, settled, store } from '../../home/cloudHome.fixture';
import { ServerUtil } from '../../home/data/ServerUtil';
import { MeshUtil } from '../../home/MeshUtil';
import { BleUtil } from '../BleUtil';
import { RecordingBridge } from '../QxBleApi/recording';
import { PingUtil } from './PingUtil';

let bridge: RecordingBridge;

beforeEach(() => {
  bridge = RecordingBridge.install();
  Object.assign(AppGlobals, { MESH_DEMO: 0, JOIN_MESH: 0, UUID: 'lakeside', MESH_ID: '', AUTHORITY: 'owner', LOGIN_STATUS: 0 });
});

describe('joining a mesh', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  const calls = () => bridge.sent().filter(([name]) => name === 'switchNet' || name === 'API_clear_list' || name === 'storageEnable');

  test('of two quick choices only the last one is joined', () => {
    MeshUtil.joinMesh('1', '1111', 'One', true);
    jest.advanceTimersByTime(200);
    MeshUtil.joinMesh('2', '2222', 'Two', true);
    jest.advanceTimersByTime(499);
    expect([calls(), AppGlobals.MESH_ID]).toEqual([[], '']);
    jest.advanceTimersByTime(1);
    expect(calls()).toEqual([['API_clear_list'], ['switchNet', '2', '2222', 'Two', true], ['storageEnable', 'lakeside', true]]);
    expect(AppGlobals).toMatchObject({ MESH_ID: '2', USING_NET: '2', MESH_PWD: '2222', USING_PWD: '2222', USING_NAME: 'Two' });
  });

  test.each([['logs out', () => MeshUtil.clearSaveData()], ['enters the virtual experience', () => MeshUtil.saveDemo()]])(
    'a pending join is cancelled if the user %s',
    (_, leave) => {
      MeshUtil.joinMesh('1', '1111', 'One', true);
      leave();
      bridge.sent();
      jest.advanceTimersByTime(1000);
      expect(calls()).toEqual([]);
    },
  );

  test('an empty mesh name is not written', () => {
    MeshUtil.updateMeshName('');
    MeshUtil.updateMeshName('Attic');
    MeshUtil.phoneInMesh();
    expect(bridge.sent()).toEqual([['meshNameSetAll', 'Attic'], ['phoneInMesh', AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, 120]]);
  });
});

describe('the records of a home', () => {
  let at: CloudHomeFixture;
  beforeEach(async () => {
    at = await openCloudHome();
    Object.assign(at.home, { advanceSceneDetail: undefined, advanceSceneSimple: '{"advancedScene":[]}' });
    for (const suffix of ['homeGroup', 'homeScene', 'homeDevice', 'homeDeviceUnitGroups'] as const) store(suffix, undefined);
    ConfigStore.putValue(homeKey('lakeside', 'meshAdvanceSceneDetail'), 'old');
    AppGlobals.ALL_DEVICES_UNITS = [{ controlId: 'AA:01' } as DeviceUnitRecord];
  });
  afterEach(() => at.close());

  test('are loaded in two steps, even if one request is rejected', async () => {
    AppGlobals.LOGIN_STATUS = 2;
    at.installation.faults.push({ route: '/api-home/v5/homes/lakeside/groups', kind: 'error' });
    await MeshUtil.joinMeshSyncData();
    expect([readHome('homeGroup'), AppGlobals.ALL_DEVICES_UNITS]).toEqual([undefined, []]);
    expect([readHome('homeScene')?.scenes.length, readHome('homeDeviceUnitGroups')?.deviceUnits.length].every(Boolean)).toBe(true);
    expect([AppGlobals.MESH_UID, ConfigStore.getValue(homeKey('lakeside', 'meshAdvanceSceneDetail')), ConfigStore.getValue(homeKey('lakeside', 'meshAdvanceSceneSimple'))])
      .toEqual(['lakeside-1', 'old', '{"advancedScene":[]}']);
    await settled();
  });

  test.each([{ LOGIN_STATUS: 1 }, { LOGIN_STATUS: 2, AUTHORITY: 'visiter' }, { LOGIN_STATUS: 2, UUID: '' }])('are not requested with %j', async state => {
    Object.assign(AppGlobals, state);
    const heard = hear('is_ota');
    await MeshUtil.joinMeshSyncData();
    expect([at.arrived(), heard, AppGlobals.ALL_DEVICES_UNITS]).toEqual([[], [false], []]);
  });
});

test('logging out deletes everything of the account, including its former homes', () => {
  const left = [homeKey('lakeside', 'homeGroup'), homeKey('hillcrest', 'homeGroup'), 'phone', 'password', 'token', 'homeList', 'homeMesh', 'homeUid', 'data'] as const;
  for (const key of [...left, 'language'] as const) ConfigStore.putValue(key, 'something');
  store('homeDevice', { devices: [{ bdAddr: 'AA:01' } as never] });
  expect(Object.keys(ServerUtil.ALL_HOME_DEVICE)).toEqual(['AA:01']);
  AppGlobals.SKYFERN_ID = 'token';
  MeshUtil.clearSaveData();
  expect(left.map(ConfigStore.getValue)).toEqual(left.map(() => '0'));
  expect(ConfigStore.getValue('language')).toBe('something');
  expect([ServerUtil.ALL_HOME_DEVICE, AppGlobals.SKYFERN_ID]).toEqual([{}, '']);
});

describe('the virtual experience', () => {
  const home = () => readJson('data')!.data[0];

  test('leaves the mesh and opens a home with example devices, fresh each time', () => {
    AppGlobals.JOIN_MESH = 1;
    const heard = hear('create');
    MeshUtil.saveDemo();
    expect([bridge.sent().some(([name]) => name === 'exitNet'), heard, BleUtil.getNetIndex()]).toEqual([true, [6], 0]);
    expect(AppGlobals).toMatchObject({ UUID: '1111', MESH_DEMO: 1, JOIN_MESH: 1, AUTHORITY: 'manage', ALL_DEVICES: [] });
    expect(PingUtil.PING_STATUS).toBe(PingUtil.PING_FINISH);

    const first = home();
    const withoutAddresses = ({ netData, ...rest }: typeof first) => [rest, netData.map(mesh => ({ ...mesh, devices: mesh.devices.map(({ btAddr: _, ...device }) => device) }))];
    MeshUtil.saveDemo();
    expect(withoutAddresses(home())).toEqual(withoutAddresses(first));
  });

  test('has rooms and devices of every kind', () => {
    MeshUtil.saveDemo();
    const [{ rooms, devices, password }] = home().netData;
    expect([rooms.map(({ roomId }) => roomId), password]).toEqual([[0, 32, 64, 1, 33, 65, 2, 34, 66, 3, 35, 67], '9572']);
    expect(rooms.filter(room => 'isUpdateName' in room).length).toBe(9);
    expect(devices.map(({ name }) => name)).toEqual([
      ...Array.from({ length: 13 }, (_, i) => `Light${i + 1}`), 'Switch 4 key', 'Switch 4 key', 'Switch 4 key',
      'Curtain1', 'Curtain2', 'Curtain3', 'Curtain4', 'Sensor1', 'Sensor2',
    ]);
    expect(devices[0]).toMatchObject({ appId: 61698, group: [0, 1], isHsl: true, temperature: 65535, hue: 65535, saturation: 65535, level: 30, sort: 1 });
    expect(devices[12]).toMatchObject({ appId: 4369, isHsl: false, isCtl: true, temperature: 0, pid: 9 });
    expect(devices.slice(13, 16).map(({ btAddr, index, apperanceType, sort }) => [btAddr, index, apperanceType, sort])).toEqual([
      ['11:11:22:22:33:33', 0, 'light', 10000], ['11:11:22:22:33:33', 1, 'light', 7], ['11:11:22:22:33:33', 2, 'switch', 20000],
    ]);
    expect(devices[16]).toMatchObject({ group: [32, 33], pid: 61700, cid: 1465, level: 20 });
    expect(Object.keys(devices[20]).sort()).toEqual([
      'appId', 'apperanceType', 'btAddr', 'cid', 'controlIds', 'deviceFunction', 'group', 'index', 'isGroup', 'isLoad', 'name', 'pid', 'type', 'unitCount',
    ]);
  });
});
