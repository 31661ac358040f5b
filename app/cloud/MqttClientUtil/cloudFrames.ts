import type { MeshRelayFrame } from '../../core/types/remote';
import { BLUETOOTH_FRAME, NO_VIRTUAL_ADDRESS, RELAY_KIND, VIRTUAL_FRAME } from '../../mesh/transport/GatewayAppProtocol';

/** Mesh frames as they are sent through the cloud: reduced to address and message. Pure functions, used by both ends. */

/** `opCode` of what the app sends. */
export const AppOpCode = { VIRTUAL: 0, BLUETOOTH: 1, ASK_COUNT: 2 } as const;

/** `opCode` of what the server sends. */
export const ServerOpCode = { NO_ADDRESS: 0, COUNT: 1, VIRTUAL: 2, BLUETOOTH: 3 } as const;

export interface CloudCmdMessage {
  opCode: number;
  cmd: number[];
}

/** Byte 5 is the kind of address. Neither this byte nor the mark after a Bluetooth address is sent. */
export function toCloud(frame: MeshRelayFrame): CloudCmdMessage {
  const bytes = frame.map(byte => byte & 0xff);
  return bytes[5] === BLUETOOTH_FRAME
    ? { opCode: AppOpCode.BLUETOOTH, cmd: [...bytes.slice(6, 12), ...bytes.slice(13)] }
    : { opCode: AppOpCode.VIRTUAL, cmd: [...bytes.slice(1, 5), ...bytes.slice(6)] };
}

const withMark = (cmd: number[], addressLength: number) =>
  cmd.length > addressLength ? [...cmd.slice(0, addressLength), VIRTUAL_FRAME, ...cmd.slice(addressLength)] : cmd;

const isBytes = (cmd: unknown): boolean => Array.isArray(cmd) && cmd.every(byte => Number.isInteger(byte) && byte >= -128 && byte <= 255);

/** The frame for the mesh bridge; undefined for messages without one. */
export function fromCloud({ opCode, cmd }: CloudCmdMessage): MeshRelayFrame | undefined {
  if (!isBytes(cmd)) return undefined;
  switch (opCode) {
    case ServerOpCode.NO_ADDRESS:
      return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, VIRTUAL_FRAME, ...cmd];
    case ServerOpCode.VIRTUAL:
      return [RELAY_KIND, ...withMark(cmd, 4)];
    case ServerOpCode.BLUETOOTH:
      return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, BLUETOOTH_FRAME, ...withMark(cmd, 6)];
    default:
      return undefined;
  }
}
