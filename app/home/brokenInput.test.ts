import { getCidPidInfo, initDevicesFunction } from '../cloud/HttpUtil/catalogue';
import { gatewayAnswer, homeEvent, meshMessage } from '../cloud/MqttClientUtil/messages';
import { mqttStart } from '../cloud/MqttClientUtil/operations';
import { serverTopic, topicNames } from '../cloud/MqttClientUtil/topicNames';
import * as replies from '../cloud/replies';
import { climateGateway } from '../commands/climateGateway';
import { AppGlobals } from '../core/AppGlobals';
import { malformed, SeededRandom } from '../core/broken.fixture';
import { events } from '../core/events';
import type { Screen } from '../core/Screen';
import type { Shape } from '../core/shape';
import { loadProducts } from '../mesh/devices/PidCidCache';
import type { BridgeEventName } from '../mesh/QxBleApi';
import { payloads } from '../mesh/QxBleApi/payloads';
import { RemoteUtil } from '../mesh/transport/RemoteUtil';
import { mqtt } from '../platform/mqtt';
import { network } from '../platform/network';
import { AutoScene } from '../screens/automations/AutoScene/AutoScene';
import { LightsTab } from '../screens/lights/LightsTab/LightsTab';
import { recordingNavigator } from '../screens/screen.fixture';
import { Welcome } from '../screens/start/Welcome/Welcome';
import { joinMeshSyncData } from './data/homeDataSync';
import { hub } from './hub/hub.fixture';

/** Sends values of undeclared types to every listener of the running app. An uncaught error would end the run. */

let pages: Screen<object>[];
let receive: (topic: string, text: string) => void;
let random: SeededRandom;
const failures = new Set<string>();

function reportAll(): void {
  for (const [name, shape] of Object.entries<Shape<unknown>>(payloads)) hub.bridge.report(name as BridgeEventName, malformed(shape, random) as never);
}

beforeEach(() => {
  failures.clear();
  jest.spyOn(console, 'error').mockImplementation((where, error) => void failures.add(`${where} ${String((error as Error | undefined)?.stack)}`));
  jest.spyOn(network, 'onChange').mockReturnValue(() => {});
  jest.spyOn(mqtt, 'connect').mockImplementation((_address, _name, { message }) => {
    receive = message;
    return { isConnected: true, subscribe() {}, unsubscribe() {}, publish: async () => true, checkConnection() {}, close() {} };
  });
  loadProducts(AppGlobals.APPERANCE);
  random = new SeededRandom();
  pages = [Welcome, LightsTab, AutoScene].map(Page => new Page({}, recordingNavigator()));
  for (const page of pages) page.mount();
  hub.open();
});

afterEach(() => {
  for (const page of pages) page.unmount();
  jest.restoreAllMocks();
});

test('no listener throws on invalid reports of the bridge and the broker', () => {
  mqttStart();
  for (let round = 0; round < 100; round++) {
    reportAll();
    const { UUID: home } = AppGlobals;
    const messages: [string, Shape<unknown>][] = [[topicNames.REMOTE_TOPIC + home, meshMessage], [topicNames.HOME_TOPIC + home, homeEvent], [serverTopic(home, 'TX'), gatewayAnswer]];
    for (const [topic, shape] of messages) receive(topic, JSON.stringify(malformed(shape, random)) ?? '');
    hub.wait(500);
  }
  expect([...failures]).toEqual([]);
});

test('nothing throws on invalid answers of a server or a gateway', async () => {
  const { readReply } = replies;
  jest.spyOn(replies, 'readReply').mockImplementation((_, shape = replies.cloudReply) => {
    const reply = malformed(shape, random, 20) as Record<string, unknown> | undefined;
    // After an error, the rest of a reply isn't read.
    if (reply && random.below(8)) Object.assign(reply, { result: true, error: undefined });
    return readReply(JSON.stringify(reply ?? null), shape);
  });
  globalThis.fetch = async () => new Response('{}');
  const { units, names, bindings, gateways2, units2, names2, bindings2, freshAir } = climateGateway;
  for (let round = 0; round < 12; round++) {
    void joinMeshSyncData();
    void getCidPidInfo();
    void initDevicesFunction();
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
    for (const read of [units, names.read, bindings.read, gateways2.read, units2, names2.read, bindings2.read, freshAir]) void read();
    for (const resourceType of ['AirSystem', 'Device', 'DeviceUnit', 'DeviceUnitGroup', 'Group', 'Rhythm', 'Scene', 'meshAdvanceScene', 'Gateway', 'Home', 'Mesh']) {
      events.emit('push_emitter', { resourceType, action: random.of(['update', 'delete', 'online']) });
    }
    events.emit('custom_tab_bar', random.of([1, 2, 5]));
    reportAll();
    await jest.advanceTimersByTimeAsync(500);
  }
  expect([...failures]).toEqual([]);
}, 30_000);
