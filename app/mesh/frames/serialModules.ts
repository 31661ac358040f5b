import { type Field, frame, restBytes, u16, u8 } from '../../core/frame';
import { VENDOR_OP_BLE_MODULE } from './operations';
import { ANSWER_ACCEPTED, ANSWER_VALUE, on, statusSetting } from './setting';

/** RS-485 modules, which take what they hear on their wired line for key presses. */

/** The line carries rates in tens. */
const rate: Field<number> = { write: (out, bitsPerSecond) => u16.write(out, bitsPerSecond / 10), read: input => 10 * u16.read(input) };
export const FASTEST_RATE = 655350;

/** Bits by their code, the rate in bits a second. Parity: 1 none, 2 even, 3 odd. */
const line = on(VENDOR_OP_BLE_MODULE, statusSetting([6, 7, 8], { baudRate: rate, dataBits: u8, parity: u8, stopBits: u8 }));
export type SerialLine = typeof line.unset;
const WHOLE_LINE = line.answer(line.unset).length;

/** Some modules tell less of it: what is missing counts as 0. */
function readLine(data: readonly number[]): ReturnType<typeof line.read> {
  const isShort = data[1] === ANSWER_VALUE && data.length > 2;
  return line.read(isShort ? Array.from({ length: Math.max(WHOLE_LINE, data.length) }, (_, place) => data[place] ?? 0) : data);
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

/** Of an entry that is cut short only the button is known: it is not free. */
export type ToldEvent = SerialEvent & { isCut?: boolean };

const LAST_PACKET = 0x80;
const packet = frame([5, ANSWER_VALUE], { number: u8, slice: restBytes });
const verdict = frame([5], { status: u8 });

/** The button counts to the length of its entry. */
const entryOf = ({ button, heard }: SerialEvent): number[] => [heard.length + 1, button, ...heard];

/** Entry by entry: an odd one keeps nobody from the others. */
function readEntries(table: readonly number[]): ToldEvent[] {
  const events: ToldEvent[] = [];
  for (let start = 0; start < table.length; start += table[start] + 1) {
    const [button, ...heard] = table.slice(start + 1, start + 1 + table[start]);
    const isCut = start + table[start] >= table.length;
    if (button !== undefined) events.push(isCut ? { button, heard, isCut } : { button, heard });
  }
  return events;
}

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
  readTable: readEntries,
  table: (events: SerialEvent[]): number[] => events.flatMap(entryOf),
  answerStatus: (status: number): number[] => verdict.make({ status }),
  /** Whether the module has taken what was written; undefined for another answer. */
  verdict(data: readonly number[]): boolean | undefined {
    const status = verdict.read(data)?.status;
    return status === undefined || status === ANSWER_VALUE ? undefined : status === ANSWER_ACCEPTED;
  },
};
