import { startCloudBroker, type CloudBroker } from '../../../sim/cloud/broker';
import { serveCloud, type Cloud } from '../../../sim/cloud/rest';
import { HomeGateway } from '../../../sim/gateway/HomeGateway';
import { Installation } from '../../../sim/installation';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { settings } from '../../core/settings';
import type { HomeEventRecord } from '../../core/types/remote';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { mqtt } from '../../platform/mqtt';
import { GatewayHttpUtil } from '../GatewayHttpUtil';
import { encrypt } from '../tokenCipher';
import { ServerOpCode } from './cloudFrames';
import { receiveMeshMessage } from './meshMessages';
import { MqttClientUtil, MqttUtil } from '.';

const HOME = 'lakeside';
const bridge = RecordingBridge.install();
const installation = new Installation();
const reachedMesh: [frame: number[], meshId: string][] = [];
let sendFromMesh: (frame: number[], meshId: string) => void;
let cloud: Cloud;
let broker: CloudBroker;

beforeAll(async () => {
  mqtt.reconnectMs = 50;
  jest.spyOn(console, 'error').mockImplementation(() => {});
  await installation.listen(0);
  cloud = serveCloud(installation).cloud;
  cloud.data.sessions.phone = 'demo@lumeno.example';
  broker = await startCloudBroker(installation, cloud, {
    receiveFrame: (frame, meshId) => void reachedMesh.push([frame, meshId]),
    onFrame: listener => (sendFromMesh = listener),
    deviceCount: () => 12,
  });
  new HomeGateway(installation, HOME, () => []).attachTo(broker.broker);
  settings.mqttUrl = `${installation.url.replace('http', 'ws')}/mqtt`;
  Object.assign(AppGlobals, { UUID: HOME, MESH_DEMO: 0, SKYFERN_ID: encrypt('phone'), ALL_DEVICES_NUM: 0 });
});

afterAll(async () => {
  MqttClientUtil.mqttClose();
  await installation.stop();
});

const next = <Name extends Parameters<typeof events.on>[0]>(name: Name) =>
  new Promise<unknown>(resolve => {
    const off = events.on(name, payload => {
      off();
      resolve(payload);
    });
  });

async function until(isSo: () => boolean): Promise<void> {
  while (!isSo()) await new Promise(resolve => setTimeout(resolve, 5));
}

const subscriptions = () => installation.log.filter(({ what }) => what.startsWith('subscribe ')).map(({ what }) => what.slice(10));

test('through the cloud, the phone connects, counts the devices and exchanges frames', async () => {
  const counted = next('mesh_status');
  const pinged = jest.spyOn(PingUtil, 'pingDataDelay').mockImplementation(() => {});
  const received = jest.spyOn(RemoteUtil, 'appLayerRecvData').mockImplementation(() => {});
  MqttClientUtil.mqttStart();
  MqttUtil.startRemoteTopic(HOME);
  MqttUtil.startHomeTopic(HOME);
  expect(await counted).toBe(1);
  expect([AppGlobals.ALL_DEVICES_NUM, pinged.mock.calls]).toEqual([12, [[12]]]);
  // The same number starts another ping only while devices are still awaited, and never while the phone is joined at home.
  const { PING_FINISH } = PingUtil;
  for (const [PING_STATUS, JOIN_MESH, pings] of [[0, 0, 2], [PING_FINISH, 0, 2], [0, 1, 2]]) {
    Object.assign(PingUtil, { PING_STATUS });
    Object.assign(AppGlobals, { JOIN_MESH });
    receiveMeshMessage({ opCode: ServerOpCode.COUNT, cmd: [], meshNum: 12 });
    expect(pinged).toHaveBeenCalledTimes(pings);
  }
  AppGlobals.JOIN_MESH = 0;
  expect(bridge.sent()).toContainEqual(['storageEnable', HOME, true]);

  expect(await MqttClientUtil.mqttPublic([3, 1, 2, 3, 4, 32, 170])).toBe(true);
  expect(await MqttClientUtil.mqttPublic([3, 0, 0, 0, 0, 20, 1, 2, 3, 4, 5, 6, 32, 170])).toBe(true);
  expect(reachedMesh).toEqual([
    [[3, 1, 2, 3, 4, 32, 170], '1001'],
    [[3, 255, 255, 255, 255, 20, 1, 2, 3, 4, 5, 6, 32, 170], '1001'],
  ]);

  sendFromMesh([3, 255, 255, 255, 255, 20, 6, 5, 4, 3, 2, 1, 32, 9], '1001');
  await until(() => received.mock.calls.length > 0);
  expect(received.mock.calls).toEqual([[[3, 255, 255, 255, 255, 20, 6, 5, 4, 3, 2, 1, 32, 9]]]);
});

test('changes by other clients are reported, own changes aren\'t', async () => {
  const told = next('push_emitter');
  cloud.changed({ resourceType: 'Mesh', action: 'update', homeUid: HOME, writer: 'phone' });
  cloud.changed({ resourceType: 'Home', action: 'update', homeUid: HOME, writer: 'somebody' });
  expect(((await told) as HomeEventRecord).resourceType).toBe('Home');
});

test('parallel requests to the gateway through the cloud each get their own answer', async () => {
  const address = 'http://192.168.1.9:9090/scene/config';
  const text = JSON.stringify({ advancedScene: [{ id: 10000 }], schedule: [], devices: [] });
  const [written, counts] = await Promise.all([
    GatewayHttpUtil.tunnel('post', address, { config: text }),
    GatewayHttpUtil.tunnel('get', 'http:192.168.1.9:8098/api-gateway-mqtt/v1/meshS/numberS'),
  ]);
  expect([written, counts]).toMatchObject([{ ok: true, reply: { success: true } }, { ok: true, reply: { meshNumberS: [] } }]);
  expect(await GatewayHttpUtil.gateWayRequest('get', `${address}?homeUid=${HOME}`)).toMatchObject({ reply: { result: JSON.parse(text) } });
  expect(await GatewayHttpUtil.tunnel('get', 'http://192.168.1.9:9090/nothing')).toMatchObject({ ok: false, reason: 'status', status: 404 });
});

test('a lost connection is restored with its topics, and messages sent meanwhile count as failed', async () => {
  const before = subscriptions().length;
  const lost = next('broker_lost');
  broker.door.shut();
  await lost;
  // Every failed attempt would load the home again.
  const again = jest.fn();
  const end = events.on('broker_lost', again);
  await new Promise(resolve => setTimeout(resolve, 4 * mqtt.reconnectMs));
  end();
  expect(again).not.toHaveBeenCalled();
  expect(await MqttClientUtil.mqttPublic([3, 1, 2, 3, 4, 32, 99])).toBe(false);
  expect(await GatewayHttpUtil.tunnel('get', 'http://192.168.1.9:9090/scene/config')).toMatchObject({ reason: 'unreachable' });

  const back = next('broker_back');
  broker.door.open();
  await back;
  await until(() => subscriptions().length === before + 3);
  expect(subscriptions().slice(before)).toEqual([`server2app/event/${HOME}`, `server2app/homeEvent/${HOME}`, `server/${HOME}/TX`]);
  expect(await MqttClientUtil.mqttPublic([3, 1, 2, 3, 4, 32, 1])).toBe(true);
  expect(reachedMesh.map(([frame]) => frame.at(-1))).not.toContain(99);
  // Changes that were made meanwhile are not reported later, so everything is loaded again.
  expect(await next('push_emitter')).toEqual({ resourceType: 'Device', action: 'delete' });
});

test.each<[string, () => void]>([
  ['when the app returns', MqttClientUtil.checkCloudConnection],
  ['as soon as a lamp is switched', () => void MqttClientUtil.mqttPublic([3, 1, 2, 3, 4, 32, 1])],
])('a dead connection is replaced %s, while a working one is kept', async (_, use) => {
  const { checkMs, slowMs } = mqtt;
  // Long enough for a busy machine.
  Object.assign(mqtt, { checkMs: 500, slowMs: 500 });
  const before = subscriptions().length;
  use();
  await new Promise(resolve => setTimeout(resolve, 1.5 * mqtt.checkMs));
  expect(subscriptions().length).toBe(before);

  broker.door.cutOff();
  use();
  await until(() => subscriptions().length === before + 3);
  Object.assign(mqtt, { checkMs, slowMs });
  expect(await MqttClientUtil.mqttPublic([3, 1, 2, 3, 4, 32, 1])).toBe(true);
});

test('a dead connection is also replaced while the user does nothing', async () => {
  const { slowMs, watchMs } = mqtt;
  Object.assign(mqtt, { slowMs: 500, watchMs: 200 });
  const before = subscriptions().length;
  MqttClientUtil.mqttStart();
  MqttUtil.startRemoteTopic(HOME);
  MqttUtil.startHomeTopic(HOME);
  await until(() => subscriptions().length === before + 3);
  broker.door.cutOff();
  await until(() => subscriptions().length === before + 6);
  Object.assign(mqtt, { slowMs, watchMs });
});

test('changes made by others while the phone is still connecting are loaded afterwards', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() - 6000);
  MqttClientUtil.mqttStart();
  clock.mockRestore();
  MqttUtil.startRemoteTopic(HOME);
  MqttUtil.startHomeTopic(HOME);
  expect(await next('push_emitter')).toEqual({ resourceType: 'Device', action: 'delete' });
});

test('messages of another home, and what is no JSON, change nothing', async () => {
  const received = jest.spyOn(RemoteUtil, 'appLayerRecvData').mockClear();
  const publish = (topic: string, payload: string) =>
    new Promise<void>(resolve => broker.broker.publish({ cmd: 'publish', topic, payload, qos: 0, retain: false, dup: false }, () => resolve()));
  AppGlobals.UUID = 'elsewhere';
  await publish(`server2app/event/${HOME}`, '{"opCode":0,"cmd":[1]}');
  await MqttClientUtil.mqttPublicLog('x');
  AppGlobals.UUID = HOME;
  await publish(`server2app/event/${HOME}`, '{"opCode":');
  await publish(`server2app/event/${HOME}`, '{"opCode":0,"cmd":[2]}');
  await until(() => received.mock.calls.length > 0);
  expect(received.mock.calls).toEqual([[[3, 255, 255, 255, 255, 32, 2]]]);
});

test('the virtual experience sends nothing', async () => {
  AppGlobals.MESH_DEMO = 1;
  expect(await MqttClientUtil.mqttPublic([3, 1, 2, 3, 4, 32, 1])).toBe(false);
  expect(await GatewayHttpUtil.tunnel('get', 'http://192.168.1.9:9090/scene/config')).toMatchObject({ reason: 'demo' });
  AppGlobals.MESH_DEMO = 0;
});
