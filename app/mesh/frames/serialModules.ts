import { type Field, frame, list, restBytes, u16, u8 } from '../../core/frame';
import { VENDOR_OP_BLE_MODULE } from './operations';
import { ANSWER_ACCEPTED, ANSWER_VALUE, on, statusSetting } from './setting';

/** RS-485 modules, which take what they hear on their wired line for key presses. */

/** The line carries rates in tens. */
const rate: Field<number> = { write: (out, bitsPerSecond) => u16.write(out, bitsPerSecond / 10), read: input => 10 * u16.read(input) };
export const FASTEST_RATE = 655350;

/** Bits by their code, the rate in bits a second. Parity: 1 none, 2 even, 3 odd. */
const line = on(VENDOR_OP_BLE_MODULE, statusSetting([6, 7, 8], { baudRate: rate, dataBits: u8, parity: u8, stopBits: u8 }));
export type SerialLine = typeof line.unset;
export const serialLine = {
  ...line,
  isSilent: true,
  verdict(data: readonly number[], written: SerialLine): boolean | undefined {
    const now = line.read(data)?.value;
    return (now && String(line.set(now)) === String(line.set(written))) || undefined;
  },
};
/** Data bits by their code. */
export const dataBitsOf = (code: number): number => code + 6;

/** While it learns, the module tells every frame that it hears on its line. */
export const learning = frame([1], { isOn: u8 });
const learned = frame([2, ANSWER_ACCEPTED], { heard: restBytes });
const SHORTEST_FRAME = 2;
export function readLearned(data: readonly number[]): number[] | undefined {
  const heard = learned.read(data)?.heard;
  return heard && heard.length >= SHORTEST_FRAME ? heard : undefined;
}
export const learnedAnswer = (heard: number[]): number[] => learned.make({ heard });

// events: what the module hears, and the button that it takes it for

export interface SerialEvent {
  button: number;
  heard: number[];
}

const LAST_PACKET = 0x80;
const packet = frame([5, ANSWER_VALUE], { number: u8, slice: restBytes });
const verdict = frame([5], { status: u8 });

/** The button counts to the length of its entry. */
const entry: Field<SerialEvent> = {
  write: (out, { button, heard }) => void out.push(heard.length + 1, button, ...heard),
  read(input) {
    const length = input.byte();
    if (!length) input.isCut = true;
    return { button: input.byte(), heard: Array.from({ length: Math.max(0, length - 1) }, () => input.byte()) };
  },
};
const wholeTable = frame([], { events: list(entry) });

/** The table of a module's events comes in packets that end anywhere, also within an entry. */
export const serialEvents = {
  operation: VENDOR_OP_BLE_MODULE,
  get: (): number[] => [3],
  /** Without a frame the event is forgotten. */
  set: frame([4], { button: u8, heard: restBytes }),
  /** Undefined for anything but a packet of the table. */
  readPacket(data: readonly number[]): { number: number; isLast: boolean; slice: number[] } | undefined {
    const read = packet.read(data);
    return read && { number: read.number & ~LAST_PACKET, isLast: (read.number & LAST_PACKET) > 0, slice: read.slice };
  },
  packet: (number: number, isLast: boolean, slice: number[]): number[] => packet.make({ number: number | (isLast ? LAST_PACKET : 0), slice }),
  /** Undefined when it does not end with an entry. */
  readTable: (table: readonly number[]): SerialEvent[] | undefined => wholeTable.read(table)?.events,
  table: (events: SerialEvent[]): number[] => wholeTable.make({ events }),
  answerStatus: (status: number): number[] => verdict.make({ status }),
  /** Whether the module has taken what was written; undefined for another answer. */
  verdict(data: readonly number[]): boolean | undefined {
    const status = verdict.read(data)?.status;
    return status === undefined || status === ANSWER_VALUE ? undefined : status === ANSWER_ACCEPTED;
  },
};
