import { MqttUtil } from '../../../cloud/MqttClientUtil/topics';
import { MeshUpgrade } from '../../../commands/firmware/MeshUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { settings } from '../../../core/settings';
import type { GatewayAppFrame, MeshRelayFrame } from '../../../core/types/remote';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { GatewayAppProtocol, isUpgradeFrame, relayToCommand } from '../../../mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { hasLanBroker, isOnLan, setTransport } from '../../../mesh/transport/transport';
import { mqtt, type MqttConnection } from '../../../platform/mqtt';
import { GateWayUtil } from '../../gateway/GateWayUtil';
import { receive } from './messages';

const TOPICS = ['/mesh/+/+/tx', '/mesh/+/tx', '/home/rx'];
const DEFAULT_PORT = '1883';

let connection: MqttConnection | undefined;
/** The address that was last passed to `mqttStart`. */
let chosen = '';

/** An address without a port means the default one, which the settings may map to another port. */
function brokerAddress(address: string): string {
  const [, host, port] = /^mqtt:\/\/([^:/]+):?(\d*)/.exec(address) ?? [];
  const known = port || DEFAULT_PORT;
  return `mqtt://${host}:${known === DEFAULT_PORT ? (settings.lanPorts[known] ?? known) : known}`;
}

/** Switches to the transport through the home's gateways. `address`: "mqtt://host:port". */
export function mqttStart(address: string): void {
  mqttClose();
  PingUtil.IS_MQTT_PING = false;
  chosen = address;
  connection = mqtt.connect(brokerAddress(address), '', { connected, lost, message });
}

/** The caller has to choose the next transport. */
export function mqttClose(): void {
  connection?.close();
  if (hasLanBroker()) MeshUpgrade.current?.lose();
}

export const isConnected = (): boolean => connection?.isConnected === true;

export const isChosen = (address: string | undefined): boolean => address === chosen;

function connected(): void {
  GatewayAppProtocol.MESH_NUMBER = [];
  GatewayAppProtocol.REPING_MESH = [];
  QxBleApi.API_clear_list();
  QxBleApi.storageEnable(AppGlobals.UUID, true);
  PingUtil.IS_FIRST_JOIN_MESH = true;
  PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
  setTransport('lan');
  // The phone may have joined one of these meshes over Bluetooth meanwhile.
  RemoteUtil.setMultiGatewayMeshIDs(AppGlobals.HOME_MESH_LIST);
  // Otherwise the cloud would report everything a second time.
  MqttUtil.closeRemoteTopic(AppGlobals.UUID);
  GateWayUtil.GET_HOME_UID_BTADDR = [];
  if (!isDemo()) events.emit('mesh_status', 1);
  for (const topic of TOPICS) connection?.subscribe(topic, 1);
  void getMeshNum();
  void MeshUpgrade.current?.carryOn();
}

function lost(): void {
  if (!isDemo() && hasLanBroker()) events.emit('mesh_status', 0);
}

function message(topic: string, text: string): void {
  // Ignored if the user has opened the demo home, or has switched the transport back to Bluetooth.
  if (!isDemo() && isOnLan()) receive(topic, text);
}

/** True once the broker has the text. In the demo home, nothing is sent. */
async function publish(topic: string, text: string): Promise<boolean> {
  return !isDemo() && !!connection && connection.publish(topic, text);
}

const asText = (frame: GatewayAppFrame) => frame.map(byte => byte & 0xff).join(',');

/** Sends a frame that the mesh bridge made, to one mesh's gateway or to all. Firmware goes out one frame at a time. */
export async function mqttPublic(topic: string, frame: MeshRelayFrame): Promise<boolean> {
  if (!isUpgradeFrame(frame)) return publish(topic, asText(relayToCommand(frame)));
  const { current } = MeshUpgrade;
  if (!current) return false;
  const text = asText(relayToCommand(frame, current.isForGateway));
  const to = current.isCarryingFrames ? MqttUtil.MULTI_SEND_TOPIC : topic;
  return current.carry(() => publish(to, text));
}

/** Asks every gateway how many devices its mesh has. */
export function getMeshNum(): Promise<boolean> {
  return publish(MqttUtil.MULTI_SEND_TOPIC, asText([GatewayAppProtocol.TYPE_CMD, GatewayAppProtocol.OPCODE_CMD_GET_MESH_NUM]));
}
