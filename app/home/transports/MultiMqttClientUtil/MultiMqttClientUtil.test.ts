import { homes } from '../../../../sim/data/homes';
import { models } from '../../../../sim/data/models';
import { phoneBridge } from '../../../../sim/mesh/inProcess';
import { startInstallation, type RunningInstallation } from '../../../../sim/start';
import { MeshUpgrade } from '../../../commands/firmware/MeshUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { settings } from '../../../core/settings';
import { QxBleApi, replaceBridge } from '../../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { mqtt, type MqttConnection } from '../../../platform/mqtt';
import { HomeMeshService } from '../HomeMeshService';
import { MultiMqttClientUtil } from './';
import { receive } from './messages';

const home = homes.find(({ meshes }) => meshes.length === 2)!;
const [downstairs, upstairs] = home.meshes;
const deviceCount = downstairs.devices.length + upstairs.devices.length;

let running: RunningInstallation;
let host: string;
const statuses: number[] = [];
events.on('mesh_status', status => void statuses.push(status));

async function until(isSo: () => boolean): Promise<void> {
  while (!isSo()) await new Promise(resolve => setTimeout(resolve, 2));
}

const lanLog = () => running.installation.log.filter(({ at }) => at === 'lan').map(({ what, details }) => [what, details]);

beforeAll(async () => {
  mqtt.reconnectMs = 50;
  jest.spyOn(console, 'error').mockImplementation(() => {});
  running = await startInstallation({ paceMs: 2 });
  ({ host } = running.lan.gateways.get(home.uid)!);
  Object.assign(settings, running.settings);
  const meshes = home.meshes.map(({ meshId, password, name, uid }) => ({ meshId, pwd: password, name, uid }));
  Object.assign(AppGlobals, { UUID: home.uid, HOME_MESH_LIST: meshes, AUTHORITY: 'owner', MESH_DEMO: 0, ALL_DEVICES: [] });
  replaceBridge(phoneBridge(running.world));
  QxBleApi.API_set_mesh_info(downstairs.meshId, downstairs.password, downstairs.name, true);
  QxBleApi.on('allDevices', devices => (AppGlobals.ALL_DEVICES = devices));
  QxBleApi.on('onDataGenerated', ({ uuid, data }) => void MultiMqttClientUtil.mqttPublic(uuid ? `/mesh/${uuid}/rx` : '/home/rx', data));
});

afterAll(async () => {
  MultiMqttClientUtil.mqttClose();
  await running.installation.stop();
});

test('a gateway that serves two meshes of the home becomes the transport to both', async () => {
  await HomeMeshService.getMeshNum(host, '');
  await until(() => AppGlobals.ALL_DEVICES.length === deviceCount);
  expect([statuses, AppGlobals.ALL_DEVICES_NUM, RemoteUtil.IS_CONNECT_BY_BLE, RemoteUtil.MQTT_SET_DATA_TRANSMIT_BY_BLE]).toEqual([[1], deviceCount, false, false]);
  expect(GatewayAppProtocol.MESH_NUMBER.map(({ meshId, meshNum }) => [meshId, meshNum]).sort()).toEqual([
    [downstairs.meshId, downstairs.devices.length], [upstairs.meshId, upstairs.devices.length],
  ]);
  expect(lanLog()[0]).toEqual(['/home/rx', '181,7']);
});

test('a command reaches its lamp, and the answer comes back', async () => {
  const { btAddr } = upstairs.devices.find(({ name }) => name === 'Attic lamp')!;
  const answered = new Promise(resolve => QxBleApi.on('onOnoffStatus', resolve));
  QxBleApi.onoffSet(btAddr.split(':').map(pair => parseInt(pair, 16)).reverse(), 0, 1, 0, 0, 2);
  await answered;
  expect(running.world.device(btAddr).units[0].state.level).toBeGreaterThan(0);
  expect(lanLog().at(-1)?.[0]).toBe(`/mesh/${upstairs.meshId}/rx`);
});

test('a lost broker connection is reported and restored', async () => {
  const { door } = running.lan.gateways.get(home.uid)!.broker;
  statuses.length = 0;
  door.shut();
  await until(() => statuses.length > 0);
  expect(await MultiMqttClientUtil.mqttPublic('/home/rx', [3, 1, 2, 3, 4, 32, 9])).toBe(false);
  door.open();
  await until(() => statuses.at(-1) === 1);
  expect(new Set(statuses)).toEqual(new Set([0, 1]));
});

test('lamps and gateways get firmware by their own commands, and nothing is lost with the connection', async () => {
  running.installation.log.length = 0;
  const { door } = running.lan.gateways.get(home.uid)!.broker;
  const versionOf = (appId: number) => [...running.world.meshes.get(downstairs.meshId)!.devices.values()].find(({ state }) => state.appId === appId)!.state.version;
  const upgrade = (appId: number) => new MeshUpgrade({ folder: '/ota/', name: `${appId}_3_1.bin`, image: new Uint8Array(1) }, appId).progress;
  const [lamp, gateway] = [models.whiteLamp.appId, models.gateway.appId];

  statuses.length = 0;
  door.shut();
  await until(() => statuses.length > 0);
  const lamps = upgrade(lamp);
  await until(() => lamps.get().percent === 100);
  expect(lamps.get().status).toBe('sending');
  door.open();
  await until(() => lamps.get().status === 'sent' && versionOf(lamp).major === 3);
  expect(versionOf(gateway).major).toBe(2);

  const gateways = upgrade(gateway);
  await until(() => gateways.get().status === 'sent' && versionOf(gateway).major === 3);
  const commands = lanLog().map(([, text]) => /^181,(15|16|20|21),/.exec(String(text))?.[1]).filter(Boolean);
  expect(commands).toEqual(['15', ...Array<string>(10).fill('16'), '20', ...Array<string>(10).fill('21')]);

  const lost = upgrade(lamp);
  MultiMqttClientUtil.mqttClose();
  expect(lost.get().status).toBe('failed');
  MultiMqttClientUtil.mqttStart(`mqtt://${host}`);
  await until(() => statuses.at(-1) === 1);
});

test('the virtual experience ignores messages of the previous home', async () => {
  const heard = jest.spyOn(RemoteUtil, 'appLayerRecvData').mockImplementation(() => {});
  const otherPhone = await new Promise<MqttConnection>(resolve => {
    const connection = mqtt.connect(`mqtt://${host}:${settings.lanPorts[1883]}`, '', { connected: () => resolve(connection), lost: () => {}, message: () => {} });
  });
  const say = () => otherPhone.publish('/home/rx', 'b50301020304aa');
  await say();
  await until(() => heard.mock.calls.length === 1);
  AppGlobals.MESH_DEMO = 1;
  await say();
  await new Promise(resolve => setTimeout(resolve, 30));
  AppGlobals.MESH_DEMO = 0;
  expect(heard).toHaveBeenCalledTimes(1);
  otherPhone.close();
  heard.mockRestore();
});

describe('messages of gateways', () => {
  let told: unknown[][];

  beforeEach(() => {
    told = [];
    const note = (name: string) => (...values: unknown[]) => void told.push([name, ...values]);
    jest.spyOn(RemoteUtil, 'appLayerRecvData').mockImplementation(note('home'));
    jest.spyOn(RemoteUtil, 'appLayerRecvDataByMeshId').mockImplementation(note('mesh'));
    jest.spyOn(RemoteUtil, 'setDevicesNum').mockImplementation(note('count'));
    jest.spyOn(PingUtil, 'pingDataDelay').mockImplementation(note('ping'));
    GatewayAppProtocol.MESH_NUMBER = [{ meshId: upstairs.meshId, meshNum: 4, num: 0 }];
  });
  afterEach(() => jest.restoreAllMocks());

  const topic = `/mesh/${upstairs.meshId}/tx`;

  test.each([
    ['a new count', topic, 'b8050c00', [['ping', 12], ['count', 12]]],
    ['a count on a longer topic', `/mesh/${upstairs.meshId}/gw/tx`, 'b8050c00', [['ping', 12], ['count', 12]]],
    ['the same count as an event', topic, 'b8050400', [['ping', 4], ['count', 4]]],
    ['the same count as an answer', topic, 'b7070400', [['count', 4]]],
    ['a truncated count', topic, 'b805', []],
    ['a count of another home', '/mesh/9999/tx', 'b8050c00', []],
    ['a frame', topic, 'b80b0102030405062009', [['mesh', [3, 255, 255, 255, 255, 20, 1, 2, 3, 4, 5, 6, 32, 9], upstairs.meshId]]],
    ['a command by another phone', '/home/rx', 'b50301020304aa', [['home', [3, 1, 2, 3, 4, 32, 170]]]],
    ['the app\'s own decimal text', '/home/rx', '181,3,1,2,3,4', []],
    ['a single byte', topic, 'b8', []],
    ['an odd length', topic, 'b8050', []],
  ])('are forwarded or ignored: %s', (_, from, text, expected) => {
    receive(from, text);
    expect(told).toEqual(expected);
  });
});
