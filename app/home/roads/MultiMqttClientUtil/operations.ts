import { MqttUtil } from '../../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { settings } from '../../../core/settings';
import type { GatewayAppFrame, MeshRelayFrame } from '../../../core/types/remote';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { GatewayAppProtocol, relayToCommand } from '../../../mesh/road/GatewayAppProtocol';
import { PingUtil } from '../../../mesh/road/PingUtil';
import { hasLanBroker, isOnLan, takeRoad } from '../../../mesh/road/road';
import { mqtt, type MqttConnection } from '../../../platform/mqtt';
import { GateWayUtil } from '../../gateway/GateWayUtil';
import { receive } from './messages';

const TOPICS = ['/mesh/+/+/tx', '/mesh/+/tx', '/home/rx'];
const DEFAULT_PORT = '1883';
const UPGRADE_MODES = [252, 253];

let connection: MqttConnection | undefined;
/** Firmware frames go out one at a time: the first one is under way. */
let upgradeQueue: string[] = [];

/** An address without a port means the usual one, which may stand behind another. */
function brokerAddress(address: string): string {
  const [, host, port] = /^mqtt:\/\/([^:/]+):?(\d*)/.exec(address) ?? [];
  const known = port || DEFAULT_PORT;
  return `mqtt://${host}:${known === DEFAULT_PORT ? (settings.lanPorts[known] ?? known) : known}`;
}

/** Takes the road through the gateways of the home, "mqtt://host:port". */
export function mqttStart(address: string): void {
  mqttClose();
  upgradeQueue = [];
  PingUtil.IS_MQTT_PING = false;
  connection = mqtt.connect(brokerAddress(address), '', { connected, lost, message });
}

/** The caller chooses the next road. */
export function mqttClose(): void {
  connection?.close();
}

export const isConnected = (): boolean => connection?.isConnected === true;

function connected(): void {
  GatewayAppProtocol.MESH_NUMBER = [];
  GatewayAppProtocol.REPING_MESH = [];
  QxBleApi.API_clear_list();
  QxBleApi.storageEnable(AppGlobals.UUID, true);
  PingUtil.IS_FIRST_JOIN_MESH = true;
  PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
  takeRoad('lan');
  // The cloud would tell everything a second time.
  MqttUtil.closeRemoteTopic(AppGlobals.UUID);
  GateWayUtil.GET_HOME_UID_BTADDR = [];
  if (!isDemo()) events.emit('mesh_status', 1);
  for (const topic of TOPICS) connection?.subscribe(topic, 1);
  void getMeshNum();
  if (upgradeQueue.length) void publish(MqttUtil.MULTI_SEND_TOPIC, upgradeQueue[0]);
}

function lost(): void {
  if (!isDemo() && hasLanBroker()) events.emit('mesh_status', 0);
}

function message(topic: string, text: string): void {
  // The person has gone to the virtual experience, or has put the transport back on Bluetooth.
  if (!isDemo() && isOnLan()) receive(topic, text);
}

/** True once the broker has the text. The virtual experience sends nothing. */
async function publish(topic: string, text: string): Promise<boolean> {
  if (isDemo() || !connection) return false;
  const own = connection;
  const isDelivered = await own.publish(topic, text);
  if (isDelivered && own === connection) sendNextUpgradeFrame();
  return isDelivered;
}

/** Any delivery makes room for the next frame. */
function sendNextUpgradeFrame(): void {
  upgradeQueue.shift();
  if (upgradeQueue.length) void publish(MqttUtil.MULTI_SEND_TOPIC, upgradeQueue[0]);
}

const asText = (frame: GatewayAppFrame) => frame.map(byte => byte & 0xff).join(',');

/** Sends a frame that the mesh bridge made, to one mesh's gateway or to all. */
export async function mqttPublic(topic: string, frame: MeshRelayFrame): Promise<boolean> {
  const text = asText(relayToCommand(frame));
  if (!UPGRADE_MODES.includes(frame[5] & 0xff)) return publish(topic, text);
  if (!connection) return false;
  upgradeQueue.push(text);
  return upgradeQueue.length > 1 || publish(topic, text);
}

/** Asks every gateway how many devices its mesh has. */
export function getMeshNum(): Promise<boolean> {
  return publish(MqttUtil.MULTI_SEND_TOPIC, asText([GatewayAppProtocol.TYPE_CMD, GatewayAppProtocol.OPCODE_CMD_GET_MESH_NUM]));
}
