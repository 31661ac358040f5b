import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import type { DeviceRecord, MeshRecord } from '../../core/types/cloud';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { cancelPendingJoin } from '../../mesh/transport/join';
import { type CloudHomeFixture, openCloudHome, settled, store as storeDocument } from '../cloudHome.fixture';
import { HomeMeshService } from './HomeMeshService';
import { MultiMqttClientUtil } from './MultiMqttClientUtil';
import { adoptStoredHome, enterHome, enterMeshes, findMeshes } from './storedHome';

const bridge = RecordingBridge.install();
let fixture: CloudHomeFixture;

beforeAll(async () => {
  fixture = await openCloudHome();
});
afterEach(() => {
  cancelPendingJoin();
  bridge.sent();
});
afterAll(() => fixture.close());

const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));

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
])('the stored home %s with mesh %s is only opened if the account still has it', (homeUid, using, expected) => {
  store(homeUid, using);
  expect(adoptStoredHome()).toBe(!!expected);
  if (expected) expect(AppGlobals).toMatchObject(expected);
  else expect(AppGlobals.UUID).toBe('');
});

test('if the home no longer has the stored mesh, its first one is used, with that one\'s password', async () => {
  store('lakeside', '999');
  adoptStoredHome();
  await enterHome('lakeside');
  const [mesh] = AppGlobals.HOME_MESH_LIST;
  expect([AppGlobals.MESH_ID, AppGlobals.USING_PWD, ConfigStore.getValue('using')]).toEqual([String(mesh.meshId), mesh.pwd, String(mesh.meshId)]);
  await settled();
});

test('the phone joins the known mesh before the list of meshes arrives, and again only if that differs', async () => {
  const mesh = { homeUid: 'lakeside', meshId: '1001', pwd: '1111', name: 'Lakeside', uid: 'ground' };
  const joins = () => bridge.sent().filter(([call]) => call === 'switchNet');
  cancelPendingJoin();
  joins();
  store('lakeside', '1001');
  adoptStoredHome();
  let answer: (reply: { meshs: MeshRecord[] }) => void;
  const asked = jest.spyOn(HomeMeshService, 'getHomeMeshList').mockImplementation(() => new Promise(resolve => (answer = resolve)));
  const entering = enterHome('lakeside');
  await pause(550);
  expect(joins()).toEqual([['switchNet', '1001', '1111', 'Lakeside', true]]);
  answer!({ meshs: [mesh] });
  await entering;
  await pause(550);
  expect([joins(), AppGlobals.MESH_UID]).toEqual([[], 'ground']);

  const again = enterHome('lakeside');
  answer!({ meshs: [{ ...mesh, pwd: '2222' }] });
  await again;
  await pause(550);
  expect(joins()).toEqual([['switchNet', '1001', '2222', 'Lakeside', true]]);
  asked.mockRestore();
  await settled();
});

test.each<[reply: object, ms: number, home: string, found: object]>([
  [{ error: 'closed' }, 0, 'lakeside', { error: 'closed' }],
  [{ error: 'closed' }, 0, '', { meshs: [{ meshId: '1001', pwd: '1111' }] }],
  [{ error: 'x', failure: 'status' }, 0, 'lakeside', { meshs: [{ meshId: '1001' }] }],
  [{ meshs: [{ meshId: '5' }] }, 1500, 'lakeside', { meshs: [{ meshId: '1001' }] }],
  [{ meshs: [{ meshId: '5' }] }, 0, 'lakeside', { meshs: [{ meshId: '5' }] }],
])('entering a home with the answer %j after %d ms, coming from "%s", finds %j', async (reply, ms, home, found) => {
  store('lakeside', '1001');
  AppGlobals.UUID = home;
  const asked = jest.spyOn(HomeMeshService, 'getHomeMeshList').mockImplementation(() => pause(ms).then(() => reply as never));
  expect(await findMeshes('lakeside')).toMatchObject(found);
  await pause(Math.max(0, ms - 1000));
  asked.mockRestore();
});

test('without the server, the devices of each mesh are still known', async () => {
  store('other', '8');
  storeDocument('homeDevice', { devices: [{ bdAddr: 'A', meshId: '7', homeMeshUid: 'office' }, { bdAddr: 'B', meshId: '8', homeMeshUid: 'hall' }] as DeviceRecord[] }, 'other');
  const asked = jest.spyOn(HomeMeshService, 'getHomeMeshList').mockResolvedValue({ error: 'closed', failure: 'status' });
  expect((await findMeshes('other')).meshs!.map(({ uid }) => uid)).toEqual(['office', 'hall']);
  asked.mockRestore();
});

test('an answer for a home that the user has left changes nothing', async () => {
  store('lakeside', '1001');
  adoptStoredHome();
  const entering = enterHome('lakeside');
  Object.assign(AppGlobals, { UUID: 'other', MESH_ID: '7', USING_PWD: '7777', HOME_MESH_LIST: [] });
  bridge.sent();
  await entering;
  expect([AppGlobals.MESH_ID, AppGlobals.USING_PWD, AppGlobals.HOME_MESH_LIST, bridge.sent()]).toEqual(['7', '7777', [], []]);
});

test('entering a home twice while its gateway is being searched for connects only once', async () => {
  const start = jest.spyOn(MultiMqttClientUtil, 'mqttStart').mockImplementation(() => {});
  const meshes = works.homes.map(({ meshId, password, name }) => ({ meshId, pwd: password, name, uid: meshId, homeUid: 'other' }));
  Object.assign(AppGlobals, { UUID: 'other', MESH_DEMO: 0 });
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
  enterMeshes('other', meshes);
  enterMeshes('other', meshes);
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [{ name: 'other', hostName: '10.0.0.5', port: 1884 }] as never;
  await pause(150);
  expect(start.mock.calls).toEqual([['mqtt://10.0.0.5:1884']]);
  start.mockRestore();
  await settled();
});
