import { perMesh } from '../../core/lifetimes';
import type { LanService } from '../../platform/discovery';

/** Frames of the home gateway on its LAN broker, and what the transport modules know about the gateways. */

const types = { TYPE_CMD: 181, TYPE_RESERVED: 182, TYPE_RESPONSE: 183, TYPE_EVENT: 184 } as const;

const commands = {
  OPCODE_CMD_GET_DEV_INFO: 1,
  OPCODE_CMD_FACTORY_RESET: 2,
  OPCODE_CMD_SEND_MESH_DATA_VIRTUAL: 3,
  OPCODE_CMD_SEND_MESH_DATA_MAC: 4,
  OPCODE_CMD_SEND_PHONE_DATA: 5,
  OPCODE_CMD_ADD_DEVICES_NEARBY: 6,
  OPCODE_CMD_GET_MESH_NUM: 7,
  OPCODE_CMD_GET_MAC: 8,
  OPCODE_CMD_GET_PUBKEY: 9,
  OPCODE_CMD_IP: 10,
  OPCODE_CMD_GET_SERVER_CONFIG: 11,
  OPCODE_CMD_SEND_MESH_DATA_SYNC_VIRTUAL: 12,
  OPCODE_CMD_SEND_MESH_DATA_SYNC_MAC: 13,
  OPCODE_CMD_OTA_CMD: 15,
  OPCODE_CMD_OTA_DATA: 16,
  OPCODE_CMD_OTA_CMD_GATEWAY: 20,
  OPCODE_CMD_OTA_DATA_GATEWAY: 21,
  OPCODE_CMD_GET_MESHID: 24,
  OPCODE_CMD_RGB_BREATH: 25,
  OPCODE_CMD_RGB_RED_BREATH: 26,
  OPCODE_CMD_FACTORY_ETH: 254,
  OPCODE_CMD_FACTORY: 255,
} as const;

const happenings = {
  OPCODE_EVT_SYSTEM_READY: 1,
  OPCODE_EVT_MESH_CHANGE: 2,
  OPCODE_EVT_RECV_MESH_DATA: 3,
  OPCODE_EVT_RECV_SINGLE_DATA: 4,
  OPCODE_EVT_MESH_NUM_CHANGED: 5,
  OPCODE_EVT_KEY_PRESSED: 6,
  OPCODE_EVT_PUB_KEY_CHANGED: 7,
  OPCODE_EVT_IP: 8,
  OPCODE_EVT_RESET_SETTING: 9,
  OPCODE_EVT_SERVER_CONFIG_CHANGED: 10,
  OPCODE_EVT_RECV_MAC_MESH_DATA: 11,
  OPCODE_EVT_CLEAR_HOMEKIT: 12,
  OPCODE_EVT_OTA_STATUS: 13,
  OPCODE_EVT_MESHID_CHANGED: 19,
  OPCODE_EVT_FACTORY_ETH: 254,
  OPCODE_EVT_FACTORY: 255,
} as const;

interface MeshNumber {
  meshId: string;
  /** Number of devices that the mesh's gateway reports. */
  meshNum: number;
  num: number;
}

export const GatewayAppProtocol = perMesh(() => ({
  MESH_NUMBER: [] as MeshNumber[],
  /** Meshes to ping again when the transport next becomes remote. */
  REPING_MESH: [] as string[],
}), {
  ...types,
  ...commands,
  ...happenings,
  /** Gateways found on the LAN; `name` is the uid of the home that they serve. */
  SCAN_GATEWAY_IPS: [] as LanService[],
});

/** Relay frames: frames of the mesh bridge that the app forwards when the phone's Bluetooth doesn't reach the mesh. */
export const RELAY_KIND = 3;
export const VIRTUAL_FRAME = 32;
export const BLUETOOTH_FRAME = 20;
const UPGRADE_COMMAND = 252;
const UPGRADE_DATA = 253;
export const NO_VIRTUAL_ADDRESS = [255, 255, 255, 255];

/** Part of a firmware update. Only the update itself knows which device the frame is for. */
export const isUpgradeFrame = (relay: readonly number[]): boolean => [UPGRADE_COMMAND, UPGRADE_DATA].includes(relay[5] & 0xff);

/** Converts a frame of the mesh bridge to a gateway command. Firmware for the gateway itself needs other commands than firmware for its mesh. */
export function relayToCommand(relay: readonly number[], isForGateway = false): number[] {
  const { TYPE_CMD } = GatewayAppProtocol;
  const frame = relay.map(byte => byte & 0xff);
  switch (frame[5]) {
    case BLUETOOTH_FRAME: return [TYPE_CMD, commands.OPCODE_CMD_SEND_MESH_DATA_MAC, ...frame.slice(6, 12), ...frame.slice(13)];
    case VIRTUAL_FRAME: return [TYPE_CMD, commands.OPCODE_CMD_SEND_MESH_DATA_VIRTUAL, ...frame.slice(1, 5), ...frame.slice(6)];
    case UPGRADE_COMMAND: return [TYPE_CMD, isForGateway ? commands.OPCODE_CMD_OTA_CMD_GATEWAY : commands.OPCODE_CMD_OTA_CMD, ...frame.slice(6)];
    case UPGRADE_DATA: return [TYPE_CMD, isForGateway ? commands.OPCODE_CMD_OTA_DATA_GATEWAY : commands.OPCODE_CMD_OTA_DATA, ...frame.slice(6)];
    default: return [TYPE_CMD];
  }
}

const withMark = (message: readonly number[]) => (message.length ? [VIRTUAL_FRAME, ...message] : []);

/** Relay frame of a command that another phone sent to the gateways; undefined if the command carries none. */
export function commandToRelay([type, opcode, ...rest]: readonly number[]): number[] | undefined {
  if (type !== GatewayAppProtocol.TYPE_CMD) return undefined;
  switch (opcode) {
    case commands.OPCODE_CMD_SEND_MESH_DATA_MAC:
    case commands.OPCODE_CMD_SEND_MESH_DATA_SYNC_MAC:
      return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, BLUETOOTH_FRAME, ...rest.slice(0, 6), ...withMark(rest.slice(6))];
    case commands.OPCODE_CMD_SEND_MESH_DATA_VIRTUAL:
    case commands.OPCODE_CMD_SEND_MESH_DATA_SYNC_VIRTUAL:
      return [RELAY_KIND, ...rest.slice(0, 4), ...withMark(rest.slice(4))];
    default: return undefined;
  }
}

/** Relay frame of what a gateway received in its mesh, whatever the type byte says. */
export function eventToRelay([, opcode, ...rest]: readonly number[]): number[] | undefined {
  switch (opcode) {
    case happenings.OPCODE_EVT_RECV_SINGLE_DATA:
      return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, BLUETOOTH_FRAME, ...rest.slice(0, 4), VIRTUAL_FRAME, ...rest.slice(4)];
    case happenings.OPCODE_EVT_RECV_MESH_DATA: return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, VIRTUAL_FRAME, ...rest];
    case happenings.OPCODE_EVT_RECV_MAC_MESH_DATA: return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, BLUETOOTH_FRAME, ...rest];
    default: return undefined;
  }
}
