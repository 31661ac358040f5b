import { serveCloud } from '../../../sim/cloud/rest';
import { Installation } from '../../../sim/installation';
import { AppGlobals } from '../../core/AppGlobals';
import { settings } from '../../core/settings';
import type { DeviceSensor } from '../../core/types/cloud';
import { HomeMeshService } from '../../home/transports/HomeMeshService';
import { AirSystemService } from './AirSystemService';
import { createCaptcha } from './captcha';
import { DeviceButtonService } from './DeviceButtonService';
import { DeviceSensorService } from './DeviceSensorService';
import { DeviceUnitService } from './DeviceUnitService';
import { DeviceUtil } from './DeviceUtil';
import { GroupService } from './GroupService';
import { GroupVersionService } from './GroupVersionService';
import { HomeApiTable } from './HomeApiTable';
import { HomeApiV5Table } from './HomeApiV5Table';
import { LoginApiTable } from './LoginApiTable';
import { RhythmService } from './RhythmService';
import { SceneService } from './SceneService';
import { SortSyncService } from './SortSyncService';

const installation = new Installation();

beforeAll(async () => {
  serveCloud(installation);
  await installation.listen(0);
  settings.baseUrlNew = settings.baseUrlNewV5 = installation.url;
  AppGlobals.UUID = 'lakeside';
  // Only what arrives counts here, so the server changes nothing.
  installation.faults.push({ route: '/', kind: 'error', value: 'refused' });
});
afterAll(() => installation.stop());
beforeEach(() => installation.log.splice(0));

/** Each request, followed by its body if it had one. */
const arrived = () => installation.log.map(({ what, details }) => (details === undefined ? [what] : [what, details]));

const home = '/api-home/v5/homes/lakeside';
const device = `${home}/meshs/devices/bdAddr/AA:01`;

const button = { homeUid: 'lakeside', bdAddr: 'AA:01', index: 0, action: 'on/off' };

it.each<[string, () => Promise<unknown>, string, object?]>([
  ['a query', () => HomeApiV5Table.homeList({ nameQ: 'a&b', pageSize: undefined } as never), 'GET /api-home/v5/homes?nameQ=a%26b'],
  ['a query besides values in the path', () => HomeApiV5Table.groupDeleteByParam({ homeUid: 'lakeside', groupId: 5 }, { homeUid: 'lakeside', groupId: 5 }),
    `DELETE ${home}/groups/groupId/5?homeUid=lakeside&groupId=5`],
  ['a body', () => LoginApiTable.login({ name: 'a&b', left: undefined }), 'POST /v3/login', { name: 'a&b' }],
  ['a body besides values in the path', () => HomeApiV5Table.deviceButtonUpdate(button, { name: '' }), `PUT ${device}/buttons/index/0/action/on%2Foff`, { name: '' }],
])('the API tables send %s', async (_, call, ...sent) => {
  await call();
  expect(arrived()).toEqual([sent]);
});

it.each<[string, () => Promise<unknown>, string, object?]>([
  ['createDevice', () => DeviceUtil.createDevice('AA:01', 'Lamp', 61700, 9, 32771, 1, '61700 1.2', '1001'), `POST ${home}/meshs/devices`,
    { bdAddr: 'AA:01', name: 'Lamp', pid: 9, cid: 32771, appId: 61700, units: 1, version: '61700 1.2', meshId: '1001' }],
  ['updateDevice', () => DeviceUtil.updateDevice('AA:01', { pid: 10 }), `PUT ${device}`, { pid: 10 }],
  ['getDevices', () => DeviceUtil.getDevices(), `GET ${home}/meshs/devices`],
  ['getMeshDevices', () => DeviceUtil.getMeshDevices('5'), `GET ${home}/meshs/devices?meshId=5`],
  ['deleteDevice', () => DeviceUtil.deleteDevice('AA:01'), `DELETE ${device}`],
  ['getDevice', () => DeviceUtil.getDevice('AA:01'), `GET ${device}`],
  ['getHomeGatewayList', () => DeviceUtil.getHomeGatewayList('other'), 'GET /api-home/v5/homes/other/gateway?homeUid=lakeside'],

  ['createDeviceUnit', () => DeviceUnitService.createDeviceUnit('AA:01', { unit: 0, name: 'Lamp' }), `POST ${device}/units`, { unit: 0, name: 'Lamp' }],
  ['updateDeviceUnit', () => DeviceUnitService.updateDeviceUnit('AA:01', 2, { visible: false }), `PUT ${device}/units/unit/2`, { visible: false }],
  ['getDeviceUnit', () => DeviceUnitService.getDeviceUnit('AA:01', 0), `GET ${device}/units/unit/0`],
  ['getDeviceUnitList', () => DeviceUnitService.getDeviceUnitList({ homeUid: 'other', quick: true }), 'GET /api-home/v5/homes/other/meshs/devices/units?homeUid=other&quick=true'],
  ['createDeviceUnitGroup', () => DeviceUnitService.createDeviceUnitGroup('AA:01', 0, 5), `POST ${device}/units/unit/0/groups`, { groupId: 5 }],
  ['updateDeviceUnitGroups', () => DeviceUnitService.updateDeviceUnitGroups('AA:01', 0, []), `PUT ${device}/units/unit/0/groups`, { groupIds: [] }],
  ['getDeviceUnitGroupList', () => DeviceUnitService.getDeviceUnitGroupList({ homeUid: 'lakeside', groupId: 5 }), `GET ${home}/meshs/devices/units/groups?homeUid=lakeside&groupId=5`],
  ['deleteDeviceUnits', () => DeviceUnitService.deleteDeviceUnits({ deviceUnits: [{ bdAddr: 'AA:01', unit: 0 }] }), `PUT ${home}/meshs/devices/units/delete`,
    { deviceUnits: [{ bdAddr: 'AA:01', unit: 0 }] }],

  ['createGroup', () => GroupService.createGroup({ groupType: 'lightGroupType' }), `POST ${home}/groups`, { groupType: 'lightGroupType' }],
  ['updateGroup', () => GroupService.updateGroup(5, { sort: 1 }), `PUT ${home}/groups/groupId/5`, { sort: 1 }],
  ['getGroupList', () => GroupService.getGroupList({ groupType: 'groupGroupType', homeUid: 'lakeside' }), `GET ${home}/groups?groupType=groupGroupType&homeUid=lakeside`],
  ['deleteGroup', () => GroupService.deleteGroup(5), `DELETE ${home}/groups/groupId/5?homeUid=lakeside&groupId=5`],
  ['getGroup', () => GroupService.getGroup(5), `GET ${home}/groups/groupId/5?homeUid=lakeside&groupId=5`],
  ['createParentGroup', () => GroupService.createParentGroup({ parentGroupId: 3 }), `POST ${home}/groups/group`, { parentGroupId: 3 }],

  ['createGroupVersion', () => GroupVersionService.createGroupVersion(5, 0), `POST ${home}/groups/groupId/5/version`, { ver: 0 }],
  ['getGroupVersion', () => GroupVersionService.getGroupVersion(5), `GET ${home}/groups/groupId/5/version?homeUid=lakeside&groupId=5`],
  ['updateGroupVersion', () => GroupVersionService.updateGroupVersion(5, 2), `PUT ${home}/groups/groupId/5/version`, { ver: 2 }],
  ['getGroupVersionList', () => GroupVersionService.getGroupVersionList(), `GET ${home}/groups/version?homeUid=lakeside`],

  ['createRhythm', () => RhythmService.createRhythm({ destType: 'group', groupId: 5, time: '6:30' }), `POST ${home}/rhythms`, { destType: 'group', groupId: 5, time: '6:30' }],
  ['updateRhythm', () => RhythmService.updateRhythm('u1', { level: 50 }), 'PUT /api-home/v5/homes/rhythms/u1', { level: 50 }],
  ['getRhythmList', () => RhythmService.getRhythmList({ homeUid: 'other', groupId: 5 }), `GET ${home}/rhythms?homeUid=other&groupId=5`],
  ['deleteRhythm', () => RhythmService.deleteRhythm('u1'), 'DELETE /api-home/v5/homes/rhythms/u1'],

  ['createScene', () => SceneService.createScene({}), `POST ${home}/scenes`, {}],
  ['updateScene', () => SceneService.updateScene(7, { quick: true }), `PUT ${home}/scenes/sceneId/7`, { quick: true }],
  ['updateSceneItem', () => SceneService.updateSceneItem(7, { items: [] }), `PUT ${home}/scenes/sceneId/7/items`, { items: [] }],
  ['getScene', () => SceneService.getScene(7), `GET ${home}/scenes/sceneId/7?homeUid=lakeside&sceneId=7`],
  ['getSceneList', () => SceneService.getSceneList(), `GET ${home}/scenes?homeUid=lakeside`],
  ['getSceneListByParams', () => SceneService.getSceneListByParams({ groupId: 3 }, 'other'), 'GET /api-home/v5/homes/other/scenes?groupId=3'],
  ['deleteScene', () => SceneService.deleteScene(7), `DELETE ${home}/scenes/sceneId/7?homeUid=lakeside&sceneId=7`],

  ['createHome', () => HomeMeshService.createHome('Attic'), 'POST /api-home/v5/homes', { name: 'Attic' }],
  ['getHome', () => HomeMeshService.getHome('other'), 'GET /api-home/v5/homes/other'],
  ['updateHome', () => HomeMeshService.updateHome('other', { name: 'Attic' }), 'PUT /api-home/v5/homes/other', { name: 'Attic' }],
  ['createMesh', () => HomeMeshService.createMesh('5', 'Garden', '0042'), `POST ${home}/meshs`, { meshId: '5', name: 'Garden', pwd: '0042' }],
  ['updateMeshName', () => HomeMeshService.updateMeshName('m1', 'Garden'), 'PUT /api-home/v5/homes/meshs/m1', { name: 'Garden' }],
  ['updateMesh', () => HomeMeshService.updateMesh('m1', { name: 'Garden', sort: 2 }), 'PUT /api-home/v5/homes/meshs/m1', { name: 'Garden', sort: 2 }],
  ['getHomeMeshList', () => HomeMeshService.getHomeMeshList('other'), 'GET /api-home/v5/homes/other/meshs'],
  ['getMeshList', () => HomeMeshService.getMeshList({ bdAddr: 'AA:01' }, '0005'), 'GET /api-home/v5/homes/meshs/meshId/0005?bdAddr=AA%3A01'],
  ['deleteMesh', () => HomeMeshService.deleteMesh('other', '5'), 'DELETE /api-home/v5/homes/other/meshs/meshId/5'],
  ['getHomeCustomer', () => HomeMeshService.getHomeCustomer('other'), 'GET /api-home/v5/homes/other/customer'],
  ['getHomeList', () => HomeMeshService.getHomeList({ nameQ: 'lake side' }), 'GET /api-home/v5/homes?nameQ=lake%20side'],

  ['createDeviceSensor', () => DeviceSensorService.createDeviceSensor('AA:01', { unit: 2, luxLimit: 0 } satisfies Partial<DeviceSensor>), `POST ${home}/devices/bdAddr/AA:01/sensors`, { unit: 2, luxLimit: 0 }],
  ['getDeviceSensorList', () => DeviceSensorService.getDeviceSensorList('AA:01', 2, 'other'), 'GET /api-home/v5/homes/other/devices/sensors?bdAddr=AA%3A01&unit=2'],
  ['deleteDeviceSensor', () => DeviceSensorService.deleteDeviceSensor('u1'), 'DELETE /api-home/v5/homes/devices/sensors/u1'],
  ['getSensorList', () => DeviceSensorService.getSensorList(), `GET ${home}/devices/sensors`],

  ['createDeviceButton', () => DeviceButtonService.createDeviceButton('AA:01', { index: 0, name: '1', action: 'normal' }), `POST ${device}/buttons`, { index: 0, name: '1', action: 'normal' }],
  ['updateDeviceButton', () => DeviceButtonService.updateDeviceButton({ homeUid: 'other', bdAddr: 'AA:01', index: 1, action: 'normal' }, { name: 'Sofa' }),
    'PUT /api-home/v5/homes/other/meshs/devices/bdAddr/AA:01/buttons/index/1/action/normal', { name: 'Sofa' }],
  ['getDeviceButtonList', () => DeviceButtonService.getDeviceButtonList('AA:01', 'other'), 'GET /api-home/v5/homes/other/meshs/devices/buttons?bdAddr=AA%3A01'],
  ['deviceGroupSceneSort', () => SortSyncService.deviceGroupSceneSort({ sorts: [{ resourceType: 'group', groupId: 5, sort: 1 }] }), `PUT ${home}/sorts`,
    { sorts: [{ resourceType: 'group', groupId: 5, sort: 1 }] }],

  ['meshIdCreate', () => HomeApiTable.meshIdCreate(), 'POST /home-api/v1/meshId'],
  ['createCaptcha', () => createCaptcha({ lang: 'CN', appName: 'Lumeno', name: 'a@b.example' }), 'POST /api/v1/captchas/captcha', { lang: 'CN', appName: 'Lumeno', name: 'a@b.example' }],
  ['updateAir, first generation', () => AirSystemService.updateAir('u1', 'Attic', '10.0.0.9', '502', 'system1'), 'PUT /api-home/v5/homes/airSystems/u1', { gatewayIp: '10.0.0.9', port: '502', name: 'Attic' }],
  ['updateAir, second generation', () => AirSystemService.updateAir('u1', 'Attic', '10.0.0.9', '502', 'system2'), `PUT ${home}/airSystem2s/name/Attic`, { ip: '10.0.0.9', port: '502' }],
  ['controlSystem, first generation', () => AirSystemService.controlSystem('u1', 1, true, 2, 3, 21, 'system1', '', 'windSpeed'), 'PUT /api-home/v5/homes/airSystems/u1/control',
    { onOff: true, windSpeed: 2, mode: 3, settingTemperature: 21, type: 1 }],
  ['controlSystem, second generation', () => AirSystemService.controlSystem(4, 1, true, 2, 3, 21, 'system2', 'Attic', 'windSpeed'), `PUT ${home}/airSystem2s/name/Attic/devices/index/4/control`,
    { onOff: true, windSpeed: 2, mode: 3, settingTemperature: 21, type: 'windSpeed' }],
])('%s sends its request', async (_, call, ...sent) => {
  expect(await call()).toMatchObject({ error: 'refused' });
  expect(arrived()).toEqual([sent]);
});

it.each([
  ['Attic/../../x?y#z', 'DELETE /api-home/v5/homes/lakeside/airSystem2s/name/Attic%2F..%2F..%2Fx%3Fy%23z'],
  ['客厅 1', 'DELETE /api-home/v5/homes/lakeside/airSystem2s/name/%E5%AE%A2%E5%8E%85%201'],
  ['', 'DELETE /api-home/v5/homes/lakeside/airSystem2s/name/'],
])('the name "%s" stays within its own segment of the path', async (name, request) => {
  await HomeApiV5Table.airSystem2Delete({ homeUid: 'lakeside', name });
  expect(arrived()).toEqual([[request]]);
});

it.each(['.', '..'])('no request is sent for a record named "%s"', async name => {
  expect((await HomeApiV5Table.airSystem2Delete({ homeUid: 'lakeside', name })).error).toBeTruthy();
  expect(arrived()).toEqual([]);
});
