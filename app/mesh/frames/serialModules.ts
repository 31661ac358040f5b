import { type Field, frame, restBytes, u16, u8 } from '../../core/frame';
import { VENDOR_OP_BLE_MODULE } from './operations';
import { ANSWER_ACCEPTED, ANSWER_VALUE, on, statusSetting } from './setting';

/** RS-485 modules, which translate frames on their wired line to key presses. */

/** The rate is sent divided by ten. */
const rate: Field<number> = { write: (out, bitsPerSecond) => u16.write(out, bitsPerSecond / 10), read: input => 10 * u16.read(input) };
export const FASTEST_RATE = 655350;

/** Data and stop bits as codes, baud rate in bits per second. Parity: 1 none, 2 even, 3 odd. */
const line = on(VENDOR_OP_BLE_MODULE, statusSetting([6, 7, 8], { baudRate: rate, dataBits: u8, parity: u8, stopBits: u8 }));
export type SerialLine = typeof line.unset;
const WHOLE_LINE = line.answer(line.unset).length;

/** Some modules leave out the last values, which then count as 0. */
function readLine(data: readonly number[]): ReturnType<typeof line.read> {
  const isShort = data[1] === ANSWER_VALUE && data.length > 2;
  return line.read(isShort ? Array.from({ length: Math.max(WHOLE_LINE, data.length) }, (_, index) => data[index] ?? 0) : data);
}

export const serialLine = {
  ...line,
  isSilent: true,
  read: readLine,
  verdict(data: readonly number[], written: SerialLine): boolean | undefined {
    const now = readLine(data)?.value;
    return (now && String(line.set(now)) === String(line.set(written))) || undefined;
  },
};
/** Number of data bits for a code. */
export const dataBitsOf = (code: number): number => code + 6;

/** While learning, the module reports every frame that it receives on its line. */
export const learning = frame([1], { isOn: u8 });
const learned = frame([2, ANSWER_ACCEPTED], { heard: restBytes });
const SHORTEST_FRAME = 2;
export function readLearned(data: readonly number[]): number[] | undefined {
  const heard = learned.read(data)?.heard;
  return heard && heard.length >= SHORTEST_FRAME ? heard : undefined;
}
export const learnedAnswer = (heard: number[]): number[] => learned.make({ heard });

// events: the frame that a module receives, and the button that it stands for

export interface SerialEvent {
  button: number;
  heard: number[];
}

/** Only the button of a truncated entry is known, but that button is taken. */
export type ToldEvent = SerialEvent & { isCut?: boolean };

const LAST_PACKET = 0x80;
const packet = frame([5, ANSWER_VALUE], { number: u8, slice: restBytes });
const verdict = frame([5], { status: u8 });

/** The length includes the button. */
const entryOf = ({ button, heard }: SerialEvent): number[] => [heard.length + 1, button, ...heard];

/** Reads entry by entry, so that a malformed one doesn't hide the others. */
function readEntries(table: readonly number[]): ToldEvent[] {
  const events: ToldEvent[] = [];
  for (let start = 0; start < table.length; start += table[start] + 1) {
    const [button, ...heard] = table.slice(start + 1, start + 1 + table[start]);
    const isCut = start + table[start] >= table.length;
    if (button !== undefined) events.push(isCut ? { button, heard, isCut } : { button, heard });
  }
  return events;
}

/** The table of a module's events comes in packets, which may end within an entry. */
export const serialEvents = {
  operation: VENDOR_OP_BLE_MODULE,
  get: (): number[] => [3],
  /** Without `heard`, deletes the event. */
  set: frame([4], { button: u8, heard: restBytes }),
  /** Undefined if the data is not a packet of the table. */
  readPacket(data: readonly number[]): { number: number; isLast: boolean; slice: number[] } | undefined {
    const read = packet.read(data);
    return read && { number: read.number & ~LAST_PACKET, isLast: (read.number & LAST_PACKET) > 0, slice: read.slice };
  },
  packet: (number: number, isLast: boolean, slice: number[]): number[] => packet.make({ number: number | (isLast ? LAST_PACKET : 0), slice }),
  readTable: readEntries,
  table: (events: SerialEvent[]): number[] => events.flatMap(entryOf),
  answerStatus: (status: number): number[] => verdict.make({ status }),
  /** Whether the module accepted a write; undefined for other answers. */
  verdict(data: readonly number[]): boolean | undefined {
    const status = verdict.read(data)?.status;
    return status === undefined || status === ANSWER_VALUE ? undefined : status === ANSWER_ACCEPTED;
  },
};
