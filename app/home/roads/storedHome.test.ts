import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { GatewayAppProtocol } from '../../mesh/road/GatewayAppProtocol';
import { type CloudHomeFixture, openCloudHome, settled } from '../cloudHome.fixture';
import { HomeMeshService } from './HomeMeshService';
import { MultiMqttClientUtil } from './MultiMqttClientUtil';
import { adoptStoredHome, enterHome, enterMeshes } from './storedHome';

const bridge = RecordingBridge.install();
let fixture: CloudHomeFixture;

beforeAll(async () => {
  fixture = await openCloudHome();
});
afterAll(() => fixture.close());

const [lakeside, works] = [
  { uuid: 'lakeside', name: 'Lakeside', homes: [{ meshId: '1001', password: '1111', name: 'Lakeside' }] },
  { uuid: 'other', name: 'Works', homes: [{ meshId: '7', password: '7777', name: 'Office' }, { meshId: '8', password: '8888', name: 'Hall' }] },
];

function store(homeUid: string, using: string): void {
  ConfigStore.putValue('homeUid', homeUid);
  ConfigStore.putValue('using', using);
  Object.assign(AppGlobals, { HOME_LIST: [lakeside, works], UUID: '', MESH_ID: '', USING_PWD: '', MESH_PWD: '', MESH_DEMO: 0 });
}

test.each([
  ['lakeside', '1001', { UUID: 'lakeside', MESH_ID: '1001', USING_PWD: '1111', MESH_PWD: '1111' }],
  ['other', '8', { UUID: 'other', MESH_ID: '8', USING_NET: '8', USING_PWD: '8888', MESH_PWD: '8888' }],
  ['gone', '8', undefined],
  ['0', '8', undefined],
])('the stored home %s with mesh %s', (homeUid, using, expected) => {
  store(homeUid, using);
  expect(adoptStoredHome()).toBe(!!expected);
  if (expected) expect(AppGlobals).toMatchObject(expected);
  else expect(AppGlobals.UUID).toBe('');
});

test('a mesh that the home no longer has gives way to its first one, with that one\'s password', async () => {
  store('lakeside', '999');
  adoptStoredHome();
  await enterHome('lakeside');
  const [mesh] = AppGlobals.HOME_MESH_LIST;
  expect([AppGlobals.MESH_ID, AppGlobals.USING_PWD, ConfigStore.getValue('using')]).toEqual([String(mesh.meshId), mesh.pwd, String(mesh.meshId)]);
  await settled();
});

test('the remembered mesh is joined while the list of meshes cannot be read', async () => {
  store('other', '8');
  adoptStoredHome();
  bridge.sent();
  const asked = jest.spyOn(HomeMeshService, 'getHomeMeshList').mockResolvedValueOnce({ error: 'x', failure: 'status' });
  await enterHome('other');
  await new Promise(resolve => setTimeout(resolve, 550));
  expect(bridge.sent()).toContainEqual(['switchNet', '8', '8888', 'Works', true]);
  asked.mockRestore();
  await settled();
});

test('an answer for a home that the person has left changes nothing', async () => {
  store('lakeside', '1001');
  adoptStoredHome();
  const entering = enterHome('lakeside');
  Object.assign(AppGlobals, { UUID: 'other', MESH_ID: '7', USING_PWD: '7777', HOME_MESH_LIST: [] });
  bridge.sent();
  await entering;
  expect([AppGlobals.MESH_ID, AppGlobals.USING_PWD, AppGlobals.HOME_MESH_LIST, bridge.sent()]).toEqual(['7', '7777', [], []]);
});

test('a home that is entered twice while its gateway is searched for is reached once', async () => {
  const start = jest.spyOn(MultiMqttClientUtil, 'mqttStart').mockImplementation(() => {});
  const meshes = works.homes.map(({ meshId, password, name }) => ({ meshId, pwd: password, name, uid: meshId, homeUid: 'other' }));
  Object.assign(AppGlobals, { UUID: 'other', MESH_DEMO: 0 });
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
  enterMeshes('other', meshes);
  enterMeshes('other', meshes);
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [{ name: 'other', hostName: '10.0.0.5', port: 1884 }] as never;
  await new Promise(resolve => setTimeout(resolve, 150));
  expect(start.mock.calls).toEqual([['mqtt://10.0.0.5:1884']]);
  start.mockRestore();
  await settled();
});
