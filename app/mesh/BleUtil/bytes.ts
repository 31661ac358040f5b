import { profileNumbers } from '../../core/AppGlobals/protocol';
import { log } from '../../core/log';

/** Helpers for frame byte arrays, little-endian. Bytes may be signed, as the mesh bridge delivers them. */

export type Bytes = readonly number[];

// result codes of the vendor frame builders
export const QX_OK = 0;
export const QX_BT_ERR = 1;
export const QX_BT_ALREADY_CONNECTED = 2;
export const QX_INTERNAL_ERR = 3;
export const QX_INPUT_ERR = 4;

export const { UNIT0 } = profileNumbers;

function write(value: number, count: number, array: number[], offset: number): void {
  if (offset < 0 || offset + count > array.length) return;
  for (let i = 0; i < count; i++) array[offset + i] = (value >> (8 * i)) & 0xff;
}

/** Does nothing if the value would not fit in the array. */
export function short2byte(value: number, array: number[], offset: number): void {
  write(value, 2, array, offset);
}

/** Does nothing if the value would not fit in the array. */
export function int2byte(value: number, array: number[], offset: number): void {
  write(value, 4, array, offset);
}

export function byte2short(bytes: Bytes, offset: number): number {
  return (bytes[offset] & 0xff) | ((bytes[offset + 1] & 0xff) << 8);
}

/** Signed. */
export function byte2int(bytes: Bytes, offset: number): number {
  return byte2short(bytes, offset) | (byte2short(bytes, offset + 2) << 16);
}

/** Encodes two numbers, rounded to two decimals, as 32-bit floats in signed bytes. */
export function float2IntArray(a: number, b: number): number[] {
  const view = new DataView(new ArrayBuffer(8));
  [a, b].forEach((value, i) => view.setFloat32(4 * i, Number(value.toFixed(2)), true));
  return Array.from({ length: 8 }, (_, i) => view.getInt8(i));
}

export function byte2float(bytes: Bytes): string {
  const view = new DataView(new ArrayBuffer(4));
  for (let i = 0; i < 4; i++) view.setUint8(i, bytes[i]);
  return view.getFloat32(0, true).toFixed(2);
}

/** Copies the whole range, or nothing if it doesn't fit in the source or the target. */
export function arrayCopy<Item>(
  source: readonly Item[] | undefined, sourcePos: number, target: Item[] | undefined, targetPos: number, length: number,
): void {
  if (!source || !target || sourcePos + length > source.length || targetPos + length > target.length) return;
  for (let i = 0; i < length; i++) target[targetPos + i] = source[sourcePos + i];
}

/** Compares as strings, so 5 equals "5". */
export function arrSame(a: readonly (number | string)[], b: readonly (number | string)[]): boolean {
  return a.length === b.length && a.every((item, i) => String(item) === String(b[i]));
}

/** Compares the first `length` bytes of `a` with those of `b` from `offset` on. */
export function byteEqual(a: Bytes, b: Bytes, offset: number, length: number): boolean {
  for (let i = 0; i < length; i++) if (a[i] !== b[offset + i]) return false;
  return true;
}

export { byteEqual as arrSameLength };

export function isBitSet(value: number, bit: number): boolean {
  return ((value >> bit) & 1) === 1;
}

export function setBit(value: number, bit: number): number {
  return value | (1 << bit);
}

/** Checksum at the end of bus gateway frames. The initial value cancels their leading 0xFE. */
export function checkSum(bytes: Bytes): number {
  const sum = bytes.reduce((mixed, byte) => mixed ^ (byte & 0xff), 0xfe);
  log('BleUtil checkSum', sum.toString(16));
  return sum;
}
