import { BLUETOOTH_FRAME, VIRTUAL_FRAME } from '../transport/GatewayAppProtocol';

/** Mesh frames for a device that the phone is directly connected to: the bridge creates them, the app writes them. */

export const PROFILE_SERVICE = '88121427-11e2-52a2-4615-ff00dec16800';
export const PROFILE_CHARACTERISTIC = '88121427-11e2-52a2-4615-ff00dec16801';

const ascii = (text: string) => [...text].map(letter => letter.charCodeAt(0));
const WITHOUT_LOAD = ascii('taverlynProfile');
const WITH_LOAD = ascii('taverlynProfileV2');

/** Offset of the message in a frame of this kind, and of the two bytes that only switches with a load need. */
const layouts: Readonly<Record<number, { message: number; selection: number } | undefined>> = {
  [VIRTUAL_FRAME]: { message: 15, selection: 7 },
  [BLUETOOTH_FRAME]: { message: 24, selection: 14 },
};
const SHORTEST_HEADER = 15;

/** Undefined for a truncated frame. */
export function profilePacket(frame: readonly number[], hasLoad: boolean): number[] | undefined {
  const prefix = hasLoad ? WITH_LOAD : WITHOUT_LOAD;
  const layout = layouts[frame[5]];
  if (frame.length < (layout?.message ?? SHORTEST_HEADER)) return undefined;
  // Frames of any other kind are replaced by zeros.
  if (!layout) return [...prefix, ...Array<number>(frame.length - SHORTEST_HEADER + (hasLoad ? 2 : 0)).fill(0)];
  const { message, selection } = layout;
  return [...prefix, ...(hasLoad ? frame.slice(selection, selection + 2) : []), ...frame.slice(message)];
}

/** The content after the prefix; undefined if it is another kind of packet. */
export function readProfilePacket(packet: readonly number[]): number[] | undefined {
  const begins = (prefix: readonly number[]) => prefix.every((byte, i) => packet[i] === byte);
  if (begins(WITH_LOAD)) return packet.slice(WITH_LOAD.length + 2);
  return begins(WITHOUT_LOAD) ? packet.slice(WITHOUT_LOAD.length) : undefined;
}

/** Only newer switches with a load answer this; the content of the answer doesn't matter. */
export const profileProbe = (): number[] => [...WITH_LOAD, 0, 0, 0, 0];
