import { type Field, type Frame, list, u16 } from '../../core/frame';
import { stringToByteWithin } from '../BleUtil/encodings';

/** A Bluetooth address: an upper-case string in the app, six bytes in reverse order in the frame. */
export const btAddress: Field<string> = {
  write(out, text) {
    const pairs = text.split(':');
    for (let i = 5; i >= 0; i--) out.push(parseInt(pairs[i], 16) & 0xff);
  },
  read: input => Array.from({ length: 6 }, () => input.byte().toString(16).padStart(2, '0').toUpperCase()).reverse().join(':'),
};

/** Items up to the end of the frame, without a truncated last one. */
export const wholeItems = <Value>(item: Field<Value>): Field<Value[]> => ({
  write: list(item).write,
  read(input) {
    const values: Value[] = [];
    while (input.left > 0 && !input.isCut) {
      const value = item.read(input);
      if (!input.isCut) values.push(value);
      else if (!input.left) {
        input.isCut = false;
        break;
      }
    }
    return values;
  },
});

/** A negative number already is a mask, for several units. */
export const unitMask = (unit: number): number => (unit < 0 ? unit : 1 << unit);

/** One unit of a device, sent as a bit mask. If several bits are set, the lowest unit is read. */
export const unitBit: Field<number> = {
  write: (out, unit) => u16.write(out, unitMask(unit)),
  read(input) {
    const mask = u16.read(input);
    return mask ? 31 - Math.clz32(mask & -mask) : 0;
  },
};

/** A block preceded by its length, which includes the type byte. */
export const typedBlock = (type: number): Field<number[]> => ({
  write: (out, value) => void out.push(value.length + 1, type, ...value.map(byte => byte & 0xff)),
  read(input) {
    const length = input.byte();
    if (input.byte() !== type || length < 1) input.isCut = true;
    return input.isCut ? [] : Array.from({ length: length - 1 }, () => input.byte());
  },
});

const LONGEST_TEXT = 255;

/** A string preceded by its number of bytes. Strings from devices have one byte per character. */
export const countedText: Field<string> = {
  write(out, text) {
    const encoded = stringToByteWithin(text, LONGEST_TEXT);
    out.push(encoded.length, ...encoded);
  },
  read: input => String.fromCharCode(...Array.from({ length: input.byte() }, () => input.byte())),
};

/** Pads a frame with zeros, as some devices accept it only in full length. */
export const filled = (made: number[], length: number): number[] => [...made, ...new Array<number>(length - made.length).fill(0)];

/** Reads a frame of known length; extra bytes mean that it is a different frame. */
export function readWhole<Value>(declared: Frame<Value>, received: readonly number[] | undefined): Value | undefined {
  const value = declared.read(received);
  return value !== undefined && declared.make(value).length === received?.length ? value : undefined;
}
