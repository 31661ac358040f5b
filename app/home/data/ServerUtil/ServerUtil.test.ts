import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, homeKey, readJson } from '../../../core/ConfigStore';
import { readHome } from '../../../core/homeDocuments';
import type { DeviceUnit, ProductInfo } from '../../../core/types/cloud';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { type CloudHomeFixture, hear, openCloudHome, settled, store } from '../../cloudHome.fixture';
import { SaveLocalUtil } from '../SaveLocalUtil';
import { ServerUtil } from './index';

const LAMP = 'AA:BB:CC:00:00:01';
const COMPANY = 32771;

let at: CloudHomeFixture;

beforeEach(async () => {
  at = await openCloudHome();
  for (const suffix of ['homeDevice', 'homeDeviceUnit', 'homeDeviceUnitGroups', 'homeGroup', 'homeScene', 'homeRhythm', 'homeAirSystem', 'homeAirSystemDevices'] as const) {
    store(suffix, undefined);
  }
});
afterEach(() => at.close());

const unit = (bdAddr: string, index: number, fields: Partial<DeviceUnit> = {}): DeviceUnit => ({
  bdAddr, unit: index, name: 'Lamp', appearanceType: 'light', attr: {}, sort: 1, visible: true, quick: false, pid: 0, cid: 0, appId: 0, ...fields,
});

const refuse = (route: string) => at.installation.faults.push({ route, kind: 'error', value: 'refused' });
const LINKS = 'GET /api-home/v5/homes/lakeside/meshs/devices/units/groups';

describe('the lists of a home', () => {
  test.each([
    ['homeDevice', () => ServerUtil.loadHomeDevices(), undefined],
    ['homeDeviceUnit', () => ServerUtil.initHomeDeviceUnit(), undefined],
    ['homeGroup', () => ServerUtil.loadHomeGroups(), 'sync_server_data'],
    ['homeRhythm', () => ServerUtil.loadHomeRhythms(), undefined],
    ['homeScene', () => ServerUtil.loadHomeScenes(), 'create'],
  ] as const)('%s is cached and reported when it is loaded, and unchanged if loading fails', async (suffix, load, event) => {
    const heard = event ? hear(event) : [];
    const document = await load();
    expect(document).toBeDefined();
    expect(readHome(suffix)).toEqual(document);
    expect(heard.length).toBe(event ? 1 : 0);

    refuse('GET /api-home/v5/homes/lakeside');
    expect(await load()).toBeUndefined();
    expect(readHome(suffix)).toEqual(document);
    expect(heard.length).toBe(event ? 1 : 0);
  });

  test('an answer is dropped if the user has switched homes meanwhile', async () => {
    const heard = hear('sync_server_data');
    at.installation.faults.push({ route: '/api-home', kind: 'slow', value: 50 });
    const loads = [ServerUtil.loadHomeGroups(), ServerUtil.loadHomeUnits(), ServerUtil.loadHomeAirSystems()];
    AppGlobals.UUID = 'hillcrest';
    await Promise.all(loads);
    for (const home of ['lakeside', 'hillcrest']) expect([readHome('homeGroup', home), readHome('homeDeviceUnit', home)]).toEqual([undefined, undefined]);
    expect(heard).toEqual([]);
  });
});

describe('the rooms of the units', () => {
  beforeEach(() => {
    at.home.units = [unit(LAMP, 0), unit(LAMP, 1)];
    at.home.unitGroups = [{ bdAddr: LAMP, unit: 0, groupId: 5 }, { bdAddr: LAMP, unit: 0, groupId: '5' as never }, { bdAddr: LAMP, unit: 0, groupId: 0 }];
  });

  const groupsInCache = () => readHome('homeDeviceUnitGroups')?.deviceUnits.map(({ group }) => group);

  test('each link counts once, and a unit without links is in no room', async () => {
    const heard = hear('home_device_unit_group');
    await ServerUtil.loadHomeUnits();
    expect(groupsInCache()).toEqual([[5, 0], []]);
    expect(heard).toEqual([{ action: 'update' }]);
  });

  test('a device that is deleted while the links are loaded doesn\'t return to the list', async () => {
    await ServerUtil.loadHomeUnits();
    at.installation.faults.push({ route: LINKS, kind: 'slow', value: 100 });
    at.arrived();
    const loading = ServerUtil.loadHomeUnits();
    while (!at.arrived().some(what => what.startsWith(LINKS))) await new Promise(resolve => setTimeout(resolve, 2));
    SaveLocalUtil.deleteDevice(LAMP);
    await loading;
    expect(groupsInCache()).toEqual([]);
  });

  test('while the links cannot be read, every lamp stays in its room', async () => {
    await ServerUtil.loadHomeUnits();
    refuse(LINKS);
    at.home.units[0].name = 'Renamed';
    at.home.units.push(unit(LAMP, 2));
    await ServerUtil.loadHomeUnits();
    expect(groupsInCache()).toEqual([[5, 0], []]);
    expect(readHome('homeDeviceUnitGroups')?.deviceUnits[0].name).toBe('Renamed');

    store('homeDeviceUnitGroups', undefined);
    const heard = hear('home_device_unit_group');
    await ServerUtil.loadHomeUnits();
    expect([groupsInCache(), heard]).toEqual([undefined, []]);
  });
});

describe('a switch sensor with an old record', () => {
  const product = (productId: number, deviceType: string, convertibleProductIds: number[]) =>
    ({ productId, companyId: COMPANY, deviceType, functions: [], attributes: { convertibleProductIds } }) as ProductInfo;
  const device = { bdAddr: LAMP, name: '', appId: 0, pid: 50, cid: COMPANY, units: 3, version: '', meshId: '1001', homeMeshUid: '' };
  const SWITCH = { name: 'Door switch', appearanceType: 'switch' as const, sort: 7 };
  const inCloud = (index: number) => at.home.units.find(({ bdAddr, unit: own }) => bdAddr === LAMP && own === index);

  beforeEach(() => {
    loadProducts([product(50, '1218', [50, 51]), product(51, '1344', [])]);
    at.home.devices = [device];
    at.home.units = [unit(LAMP, 2, SWITCH), unit(LAMP, 4, { name: '', visible: false })];
    at.home.unitGroups = [{ bdAddr: LAMP, unit: 2, groupId: 3 }];
  });

  const load = async () => {
    await ServerUtil.loadHomeUnits();
    await settled();
  };

  test('gets a sensor record, and its switch keeps its name, order and rooms', async () => {
    await load();
    expect([inCloud(2), inCloud(4)]).toMatchObject([{ appearanceType: 'sensor' }, { ...SWITCH, visible: true }]);
    expect(at.home.unitGroups).toMatchObject([{ unit: 4, groupId: 3 }, { unit: 2, groupId: 3 }]);
    at.arrived();
    await load();
    expect(at.written()).toEqual([]);
  });

  test('keeps its switch record until the server accepts the copy', async () => {
    at.installation.faults.push({ route: `PUT /api-home/v5/homes/lakeside/meshs/devices/bdAddr/${LAMP}/units/unit/4`, kind: 'error', times: 1 });
    await load();
    expect([inCloud(2), inCloud(4)]).toMatchObject([SWITCH, { name: '' }]);
    await load();
    expect(inCloud(4)).toMatchObject(SWITCH);
  });
});

describe('air systems', () => {
  const gateway = { uid: 'a', index: -1, systemType: 'air', name: 'Old gateway', gatewayIp: '10.0.0.1', port: '1' };

  beforeEach(() => {
    at.home.airSystems = [gateway, { uid: 'b', index: 3, systemType: 'air', name: 'Old unit' }];
    at.home.airSystem2s = [{ uid: 'c', name: 'New gateway', ip: '10.0.0.2', port: '2', systemType: 'iracc' }];
  });

  test('gateways of both generations are in one list, and all their units in another', async () => {
    await ServerUtil.loadHomeAirSystems();
    expect(readHome('homeAirSystem')?.airSystems).toMatchObject([
      { name: 'New gateway', index: -1, type: 'system2', systemType: 'air' }, { name: 'Old gateway', index: -1, type: 'system1', versionType: 'system1' },
    ]);
    expect(readHome('homeAirSystemDevices')?.airSystems.map(({ name }) => name)).toEqual(['Old gateway', 'Old unit']);
  });

  test('a list that was not read keeps what was cached', async () => {
    refuse('GET /api-home/v5/homes/lakeside/airSystem2s');
    at.installation.faults.unshift({ route: 'GET /api-home/v5/homes/lakeside/airSystem2s/deviceViews', kind: 'slow', value: 0 });
    await ServerUtil.loadHomeAirSystems();
    expect([readHome('homeAirSystem'), readHome('homeAirSystemDevices')?.airSystems.length]).toEqual([undefined, 2]);
  });
});

test('the record of a device is only updated if it reports a new version', async () => {
  at.home.devices = [{ bdAddr: LAMP, name: '', appId: 1, pid: 0, cid: 0, units: 1, version: '1 1.0', meshId: '', homeMeshUid: 'lakeside-1' }];
  await ServerUtil.getDeviceVersion(LAMP, '1 1.2');
  await ServerUtil.getDeviceAppId(LAMP, 2);
  expect([at.home.devices[0], readHome('homeDevice')?.devices[0]]).toMatchObject([{ version: '1 1.2', appId: 2 }, { version: '1 1.2', appId: 2 }]);
  at.arrived();
  await ServerUtil.getDeviceVersion(LAMP, '1 1.2');
  await ServerUtil.getDeviceVersion('AA:02', '1 1.3');
  expect(at.arrived()).toEqual([]);

  AppGlobals.HOME_MESH_LIST = [{ uid: 'lakeside-1', meshId: '1001', pwd: '4711', name: 'Area' }];
  expect([ServerUtil.getMeshInfo(LAMP).meshId, ServerUtil.getMeshInfo('AA:02'), ServerUtil.getDeviceMeshUid('')]).toEqual(['1001', { uid: '', meshId: '', pwd: '', name: '' }, '']);
  expect([ServerUtil.getMeshDevices('1001').length, ServerUtil.getMeshDevices('9').length]).toEqual([1, 0]);
});

test('the area of a device is read from the cache of the current home', () => {
  const device = { bdAddr: LAMP, name: '', appId: 1, pid: 0, cid: 0, units: 1, version: '', meshId: '', homeMeshUid: 'lakeside-2' };
  store('homeDevice', { devices: [device] });
  store('homeDevice', { devices: [{ ...device, homeMeshUid: 'hillcrest-1' }] }, 'hillcrest');
  const area = () => ServerUtil.getHomeMeshUid(LAMP);
  expect(area()).toBe('lakeside-2');
  AppGlobals.UUID = 'hillcrest';
  expect(area()).toBe('hillcrest-1');
  AppGlobals.UUID = 'lakeside';
  SaveLocalUtil.saveDeviceInfo({ bdAddr: LAMP, homeMeshUid: 'lakeside-1', version: '' });
  expect(area()).toBe('lakeside-1');
});

test.each([[90, 90], [91, 1]])('of %i user groups %i stay when only one has a unit', async (count, left) => {
  const group = { uid: '', name: '', groupType: 'groupGroupType' as const, sort: 0, transitionTime: 0, rhythmEffective: false, quick: false };
  at.home.groups = Array.from({ length: count }, (_, i) => ({ ...group, groupId: 160 + i }));
  at.home.unitGroups = [{ bdAddr: LAMP, unit: 0, groupId: 165 }];
  await ServerUtil.deleteGroupNoDevice();
  expect(at.home.groups.length).toBe(left);
});

describe('the picker of homes', () => {
  const network = (meshId: string) => ({ meshId, password: 'pw', name: `Area ${meshId}` });

  beforeEach(() => {
    AppGlobals.HOME_LIST = [{ uuid: 'empty', name: 'Empty', homes: [] }, { uuid: 'hillcrest', name: 'Hillcrest', homes: [network('1002'), network('1003')] }];
    ConfigStore.putValue('homeUid', 'hillcrest');
    ConfigStore.putValue('using', '1003');
  });

  test('a member sees each home that has a network', async () => {
    const heard = hear('home_data');
    await ServerUtil.getHomes();
    expect(heard).toEqual([[{ netId: '1002', name: 'Hillcrest', pwd: 'pw', uuid: 'hillcrest', netName: 'Area 1002', isHome: true }]]);
  });

  test('a provider sees the current home, then all its networks in order, and no deleted home', async () => {
    AppGlobals.AUTHORITY = 'dealer';
    const heard = hear('home_data');
    await ServerUtil.getHomes();
    AppGlobals.HOME_LIST = [];
    await ServerUtil.getHomes();
    expect(heard.map(rows => rows.map(({ netId, isHome, sort }) => [netId, isHome, sort]))).toEqual([[['1003', true, 0], ['1002', false, 2], ['1003', false, 2]], []]);
  });

  test('a visitor has the role of the account, if there is one', async () => {
    AppGlobals.AUTHORITY = 'visiter';
    const heard = hear('home_data');
    await ServerUtil.getHomes();
    expect(at.arrived()).toEqual(['GET /cloud/api/customer/v1/detail']);
    AppGlobals.SKYFERN_ID = '';
    await ServerUtil.getHomes();
    expect([at.arrived(), heard.length]).toEqual([[], 2]);
  });

  test('the meshes of all homes aren\'t stored after the user has logged out', async () => {
    ConfigStore.putValue('homeMesh', '0');
    const noted = ServerUtil.getAllMeshInfo(AppGlobals.HOME_LIST, 0, []);
    AppGlobals.SKYFERN_ID = '';
    await noted;
    expect(readJson('homeMesh')).toBeUndefined();
  });
});

describe('the gateway of the home', () => {
  const GATEWAY = 'AA:BB:CC:00:00:0F';

  beforeEach(() => {
    Object.assign(AppGlobals, { HOMEKIT_IP: '', HOMEKIT_BTADDR: '' });
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
    at.home.gateways = [{ bdAddr: GATEWAY, ip: '', version: '', online: true }];
  });

  test('is known by its LAN address once it has reported one', async () => {
    const heard = hear('gate_way_ip');
    await ServerUtil.getIpByServerByProvider();
    expect([AppGlobals.HOMEKIT_IP, heard]).toEqual(['', []]);
    at.home.gateways[0].ip = '192.168.1.9';
    await ServerUtil.getIpByServerByProvider();
    expect([AppGlobals.HOMEKIT_IP, AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR, heard]).toEqual(['192.168.1.9', GATEWAY, [1]]);
    await settled();
  });

  test('is the first of several that is bound to the home', async () => {
    loadProducts([{ productId: 60, companyId: COMPANY, deviceType: '1280', functions: [], attributes: { gatewayType: 'homekit' } }]);
    const device = (bdAddr: string) => ({ bdAddr, name: '', appId: 0, pid: 60, cid: COMPANY, units: 1, version: '', meshId: '', homeMeshUid: '' });
    const heard = hear('get_gate_way_btAddr');
    await ServerUtil.getGateWayBtAddr([device('AA:BB:CC:00:00:0E'), device(GATEWAY)], 0);
    expect([AppGlobals.HOMEKIT_BTADDR, ConfigStore.getValue(homeKey('lakeside', 'homeKitBtAddr'))]).toEqual([GATEWAY, GATEWAY]);
    await ServerUtil.getGateWayBtAddr([], 0);
    expect(heard).toEqual([1, 0]);

    at.home.gateways[0].ip = '192.168.1.9';
    await ServerUtil.getHomeKitBtAddrByProvider([{ bdAddr: 'AA:BB:CC:00:00:0E' }, { bdAddr: GATEWAY }], 0);
    expect(AppGlobals.HOMEKIT_IP).toBe('192.168.1.9');
    await settled();
  });
});
