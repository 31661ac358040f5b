import type { BridgeDevice } from '../../app/core/types/mesh';
import type { CallName } from '../../app/mesh/QxBleApi/types';
import { BLUETOOTH_FRAME, NO_VIRTUAL_ADDRESS, RELAY_KIND, VIRTUAL_FRAME } from '../../app/mesh/transport/GatewayAppProtocol';

/** Encodes mesh messages as frames that brokers can carry. Only the bridge and the mesh read their content. */

/** A call from a phone to the mesh. */
export type Command = [name: CallName, ...values: unknown[]];

/** What a device reports to every phone. `record` is the device's state afterwards. */
export interface Report {
  event?: string;
  payload?: unknown;
  record?: BridgeDevice;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Brokers don't read the whole header of a frame, so the rest is zeros. On a direct link, part of it is left out. */
const HEADER = Array<number>(11).fill(0);

function frameTo(address: readonly number[], message: Command | Report): number[] {
  const content = [...HEADER, ...encoder.encode(JSON.stringify(message))];
  const bytes = address.map(byte => byte & 0xff);
  if (bytes.length === 6) return [RELAY_KIND, ...NO_VIRTUAL_ADDRESS, BLUETOOTH_FRAME, ...bytes, VIRTUAL_FRAME, ...content];
  return [RELAY_KIND, ...(bytes.length === 4 ? bytes : NO_VIRTUAL_ADDRESS), VIRTUAL_FRAME, ...content];
}

export function commandFrame(command: Command): number[] {
  const [, to] = command;
  return frameTo(Array.isArray(to) ? to as number[] : [], command);
}

export const reportFrame = (from: readonly number[], report: Report): number[] => frameTo(from, report);

const read = (frame: readonly number[]) => readContent(frame.slice((frame[5] & 0xff) === BLUETOOTH_FRAME ? 13 : 6));

/** Undefined if the content is not a message of this mesh. */
export function readContent(content: readonly number[]): Command | Report | undefined {
  try {
    return JSON.parse(decoder.decode(Uint8Array.from(content.slice(content.findIndex(byte => byte !== 0))))) as Command | Report;
  } catch {
    return undefined;
  }
}

/** The bytes before the message name the recipient. If they are damaged, the frame reaches nobody. */
export function readCommand(frame: readonly number[]): Command | undefined {
  const message = read(frame);
  const isWhole = Array.isArray(message) && String(commandFrame(message)) === String(frame.map(byte => byte & 0xff));
  return isWhole ? message : undefined;
}

export function readReport(frame: readonly number[]): Report | undefined {
  const message = read(frame);
  return message && typeof message === 'object' && !Array.isArray(message) ? message : undefined;
}
