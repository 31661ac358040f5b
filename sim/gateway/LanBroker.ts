import { Aedes } from 'aedes';
import { BLUETOOTH_FRAME, commandToRelay, GatewayAppProtocol } from '../../app/mesh/transport/GatewayAppProtocol';
import type { Installation } from '../installation';
import { MqttListener } from '../mqttListener';
import type { GatewayMesh, MeshRelay } from '../relay';

const {
  TYPE_CMD, TYPE_RESPONSE, TYPE_EVENT, OPCODE_CMD_OTA_CMD, OPCODE_CMD_OTA_DATA, OPCODE_CMD_OTA_CMD_GATEWAY, OPCODE_CMD_OTA_DATA_GATEWAY, OPCODE_CMD_GET_MESH_NUM, OPCODE_EVT_MESH_NUM_CHANGED, OPCODE_EVT_RECV_MESH_DATA, OPCODE_EVT_RECV_MAC_MESH_DATA,
} = GatewayAppProtocol;

export interface LanBroker {
  /** Tests shut it to simulate a broker that is down. */
  door: MqttListener;
}

const hex = (bytes: readonly number[]) => Buffer.from(bytes).toString('hex');

const lowHigh = (count: number) => [count & 255, count >> 8];

/** Returns the event with which a gateway reports a frame from its mesh. */
function eventOf(relay: readonly number[]): number[] {
  const opcode = relay[5] === BLUETOOTH_FRAME ? OPCODE_EVT_RECV_MAC_MESH_DATA : OPCODE_EVT_RECV_MESH_DATA;
  return [TYPE_EVENT, opcode, ...relay.slice(6)];
}

/**
 * The LAN's MQTT broker, to which the gateways of all meshes of a home are connected. Gateways read
 * commands as decimal text and write hexadecimal text.
 */
export async function startLanBroker(installation: Installation, mesh: MeshRelay & Pick<GatewayMesh, 'takeFirmware'>, meshIds: () => readonly string[]): Promise<LanBroker> {
  const broker = await Aedes.createBroker();
  const counts = new Map<string, number>();

  const tell = (meshId: string, frame: readonly number[]) =>
    broker.publish({ cmd: 'publish', topic: `/mesh/${meshId}/tx`, payload: hex(frame), qos: 1, retain: false, dup: false }, () => {});

  function obey(meshId: string, command: number[]): void {
    if (command[0] === TYPE_CMD && command[1] === OPCODE_CMD_GET_MESH_NUM) {
      counts.set(meshId, mesh.deviceCount(meshId));
      return tell(meshId, [TYPE_RESPONSE, OPCODE_CMD_GET_MESH_NUM, ...lowHigh(mesh.deviceCount(meshId))]);
    }
    const [, opcode, ...content] = command;
    const isForGateways = opcode === OPCODE_CMD_OTA_CMD_GATEWAY || opcode === OPCODE_CMD_OTA_DATA_GATEWAY;
    if (opcode === OPCODE_CMD_OTA_CMD || opcode === OPCODE_CMD_OTA_CMD_GATEWAY) return mesh.takeFirmware({ isForGateways, file: Buffer.from(content).toString() }, meshId);
    if (opcode === OPCODE_CMD_OTA_DATA || isForGateways) return mesh.takeFirmware({ isForGateways }, meshId);
    const frame = commandToRelay(command);
    if (frame) mesh.receiveFrame(frame, meshId);
  }

  // Subscriptions receive all messages in the order in which they were sent.
  for (const topics of ['/home/rx', '/mesh/+/rx']) {
    broker.subscribe(topics, ({ topic, payload }, done) => {
      done();
      const text = payload.toString();
      installation.record('lan', topic, text);
      const [, named] = /^\/mesh\/([^/]+)/.exec(topic) ?? [];
      const command = text.split(',').map(Number);
      for (const meshId of meshIds()) if (!named || named === meshId) void installation.handle('lan', () => obey(meshId, command));
    }, () => {});
  }

  mesh.onFrame((frame, meshId) => {
    if (!meshIds().includes(meshId)) return;
    tell(meshId, eventOf(frame));
    const count = mesh.deviceCount(meshId);
    if (counts.has(meshId) && counts.get(meshId) !== count) {
      counts.set(meshId, count);
      tell(meshId, [TYPE_EVENT, OPCODE_EVT_MESH_NUM_CHANGED, ...lowHigh(count)]);
    }
  });

  const door = new MqttListener(broker);
  installation.onStop(() => door.stop());
  return { door };
}
