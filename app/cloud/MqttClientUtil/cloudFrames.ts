/** Mesh frames as the cloud carries them: cut down to address and message. Pure; both ends use it. */

/** What a message of the cloud's command and event topics holds. */
export const CloudOpCode = {
  /** To the server: a frame for a virtual address. From the server: a message without an address. */
  MESH: 0,
  /** To the server: a frame for a Bluetooth address. From the server: the number of devices. */
  MAC_OR_COUNT: 1,
  /** To the server: asks for the number of devices. From the server: a frame from a virtual address. */
  ASK_COUNT_OR_VIRTUAL: 2,
  /** From the server: a frame from a Bluetooth address. */
  FROM_MAC: 3,
} as const;

export interface CloudCommand {
  opCode: number;
  cmd: number[];
}

const RELAY = 3;
const VIRTUAL = 32;
const MAC = 20;
const NO_ADDRESS = [255, 255, 255, 255];

/** Byte 5 tells how the frame is addressed. Neither it nor the mark after a Bluetooth address travels. */
export function toCloud(frame: number[]): CloudCommand {
  const bytes = frame.map(byte => byte & 0xff);
  return bytes[5] === MAC
    ? { opCode: CloudOpCode.MAC_OR_COUNT, cmd: [...bytes.slice(6, 12), ...bytes.slice(13)] }
    : { opCode: CloudOpCode.MESH, cmd: [...bytes.slice(1, 5), ...bytes.slice(6)] };
}

const withMark = (cmd: number[], addressLength: number) =>
  cmd.length > addressLength ? [...cmd.slice(0, addressLength), VIRTUAL, ...cmd.slice(addressLength)] : cmd;

/** The frame for the mesh bridge; undefined for what carries none. */
export function fromCloud({ opCode, cmd }: CloudCommand): number[] | undefined {
  switch (opCode) {
    case CloudOpCode.MESH:
      return [RELAY, ...NO_ADDRESS, VIRTUAL, ...cmd];
    case CloudOpCode.ASK_COUNT_OR_VIRTUAL:
      return [RELAY, ...withMark(cmd, 4)];
    case CloudOpCode.FROM_MAC:
      return [RELAY, ...NO_ADDRESS, MAC, ...withMark(cmd, 6)];
    default:
      return undefined;
  }
}
