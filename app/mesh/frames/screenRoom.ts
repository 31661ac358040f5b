import { block, type Field, frame, list, u8 } from '../../core/frame';
import { stringToByteWithin } from '../BleUtil/encodings';
import { btAddress } from './fields';

/** What a panel with a screen shows for a room. */

/** Defines the icon and the control of an entry. */
export const ScreenKind = { SWITCH: 0, LEVEL: 1, CTL: 2, HSL: 3, HSL_CTL: 4, CURTAIN: 5, SCENE: 6, HVAC: 8 } as const;

const targets = {
  0: block({ btAddr: btAddress, unit: u8 }),
  1: block({ groupId: u8 }),
  2: block({ sceneId: u8, icon: u8 }),
  3: block({ roomId: u8 }),
};

export const ScreenTarget = { UNIT: 0, GROUP: 1, SCENE: 2, ROOM: 3 } as const;

type Target = keyof typeof targets;

/** Panels can't store groups and scenes with larger ids. */
export const fitsScreen = (id: number): boolean => id < 256;

/** The fields that address the target depend on its kind. */
export type ScreenEntry = {
  [Kind in Target]: { kind: number; target: Kind; name: string } & ((typeof targets)[Kind] extends Field<infer Value> ? Value : never)
}[Target];

/** The length byte counts all that follows it. */
const MAX_LENGTH = 255;

/** Decodes what `stringToByte` writes: each sequence is one UTF-16 code unit. */
function textOf(bytes: number[]): string {
  const units: number[] = [];
  for (const byte of bytes) {
    if ((byte & 0xc0) === 0x80) units.push(((units.pop() ?? 0) << 6) | (byte & 0x3f));
    else units.push(byte < 0x80 ? byte : byte & (byte < 0xe0 ? 0x1f : 0x0f));
  }
  return String.fromCharCode(...units);
}

const screenEntry: Field<ScreenEntry> = {
  write(out, entry) {
    const content = [entry.kind, entry.target];
    (targets[entry.target] as Field<ScreenEntry>).write(content, entry);
    content.push(...stringToByteWithin(entry.name, MAX_LENGTH - content.length));
    out.push(content.length, ...content);
  },
  read(input) {
    const length = input.byte();
    const start = input.position;
    const kind = input.byte();
    const target = input.byte() as Target;
    const address = targets[target] as Field<object> | undefined;
    const where = address?.read(input);
    const nameLength = length - (input.position - start);
    if (!where || nameLength < 0) input.isCut = true;
    const name = textOf(Array.from({ length: Math.max(0, nameLength) }, () => input.byte()));
    return { kind, target, name, ...where } as ScreenEntry;
  },
};

const whole = frame([], { entries: list(screenEntry) });
const single = frame([], { entry: screenEntry });

export const ScreenRoomFrame = {
  make: whole.make,
  /** Skips invalid entries: the length byte tells where the next one begins. */
  read(bytes: readonly number[]): { entries: ScreenEntry[] } {
    const entries: ScreenEntry[] = [];
    for (let start = 0, end = 0; start < bytes.length; start = end) {
      end = start + 1 + (bytes[start] & 0xff);
      const read = single.read(bytes.slice(start, end));
      if (read) entries.push(read.entry);
    }
    return { entries };
  },
};
