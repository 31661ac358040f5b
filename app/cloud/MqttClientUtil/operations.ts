import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { log, logError } from '../../core/log';
import { settings } from '../../core/settings';
import { fromJson, type Shape } from '../../core/shape';
import type { GatewayHttpRequest, MeshRelayFrame } from '../../core/types/remote';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isReachedByCloud } from '../../mesh/transport/transport';
import { mqtt, type MqttConnection } from '../../platform/mqtt';
import { sessionToken } from '../tokenCipher';
import { AppOpCode, toCloud, type CloudCmdMessage } from './cloudFrames';
import { HomeEventBatch } from './HomeEventBatch';
import { receiveMeshMessage } from './meshMessages';
import { gatewayAnswer, homeEvent, meshMessage } from './messages';
import { serverTopic, topicNames } from './topicNames';

const COMMAND_TOPIC = 'app2server/cmd';
/** If connecting takes longer, the home's lists may have been read long before, and changes since then were missed. */
const QUICK_MS = 5000;

let connection: MqttConnection | undefined;
/** Subscribed again on every connect. */
const topics = new Set<string>();
const homeEvents = new HomeEventBatch(notice => events.emit('push_emitter', notice));
let wasLost = false;

/** Connects to the cloud broker with the present session. What an earlier connection had subscribed is forgotten. */
export function mqttStart(): void {
  mqttClose();
  const startedAt = Date.now();
  connection = mqtt.connect(settings.mqttUrl, sessionToken(), {
    connected() {
      events.emit('network_error', 0);
      ConfigStore.putValue('wifiStatus', 'WIFI');
      topics.forEach(subscribe);
      if ((wasLost || Date.now() - startedAt > QUICK_MS) && topics.has(topicNames.HOME_TOPIC + AppGlobals.UUID)) homeEvents.addMissed();
      if (wasLost) events.emit('broker_back', 0);
      wasLost = false;
      if (!isUnset(AppGlobals.UUID)) QxBleApi.storageEnable(AppGlobals.UUID, true);
    },
    lost() {
      // Emitted once, not for every failed attempt, as its listeners load the whole home.
      if (!wasLost) events.emit('broker_lost', 0);
      wasLost = true;
      if (!isDemo() && isReachedByCloud()) events.emit('mesh_status', 0);
    },
    message: receive,
  });
}

export function mqttClose(): void {
  topics.clear();
  homeEvents.clear();
  connection?.close();
}

/** To be called when the connection may have been lost unnoticed. */
export const checkCloudConnection = (): void => connection?.checkConnection();

function subscribe(topic: string): void {
  if (!connection?.isConnected) return;
  connection.subscribe(topic, 0);
  if (topic.startsWith(topicNames.REMOTE_TOPIC)) void getMeshNum();
}

export function mqttSubscribe(topic: string): void {
  if (isDemo()) return;
  // The notices collected so far belong to the previous home.
  if (!topic.startsWith(topicNames.REMOTE_TOPIC)) homeEvents.clear();
  topics.add(topic);
  subscribe(topic);
}

export const reloadMissedChanges = (): void => homeEvents.addMissed();

export function mqttUnsubscribe(topic: string): void {
  topics.delete(topic);
  connection?.unsubscribe(topic);
}

/** True once the broker has the message. The virtual experience sends nothing. */
async function publish(topic: string, text: string): Promise<boolean> {
  if (isDemo() || !connection) return false;
  return connection.publish(topic, text);
}

function publishCommand({ opCode, cmd }: CloudCmdMessage): Promise<boolean> {
  const message = { ver: 1, token: sessionToken(), homeUid: AppGlobals.UUID, cmd, opCode };
  return publish(COMMAND_TOPIC, JSON.stringify(message));
}

/** Asks how many devices the home's mesh has. */
export function getMeshNum(): Promise<boolean> {
  QxBleApi.setPhoneVAddr([0, 0, 0, 0]);
  return publishCommand({ opCode: AppOpCode.ASK_COUNT, cmd: [] });
}

/** Sends a frame that the mesh bridge made to the home's mesh. */
export function mqttPublic(frame: MeshRelayFrame): Promise<boolean> {
  return publishCommand(toCloud(frame));
}

/** Hands a request to the gateway of the home. */
export function mqttPublicServer(envelope: GatewayHttpRequest | object, homeUid: string): Promise<boolean> {
  return publish(serverTopic(homeUid, 'RX'), JSON.stringify(envelope));
}

export function mqttPublicLog(text: string): Promise<boolean> {
  return publish(AppGlobals.LOG_TOPIC, `${JSON.stringify({ data: text })}\r\n`);
}

/** Ignores messages for other homes. */
function receive(topic: string, text: string): void {
  const uid = AppGlobals.UUID;
  const take = <Message>(shape: Shape<Message>, hear: (message: Message) => void) => {
    const message = fromJson(shape, text);
    if (message) hear(message);
    else log('MqttClientUtil not readable:', topic);
  };
  try {
    if (topic === topicNames.REMOTE_TOPIC + uid) take(meshMessage, receiveMeshMessage);
    else if (topic === topicNames.HOME_TOPIC + uid) take(homeEvent, event => homeEvents.add(event));
    else if (topic === serverTopic(uid, 'TX')) take(gatewayAnswer, answer => events.emit('mqtt_server_data', answer));
  } catch (error) {
    logError(`MqttClientUtil ${topic}`, error);
  }
}
