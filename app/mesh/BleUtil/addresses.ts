import type { Bytes } from './bytes';

/**
 * Hex string conversions. A Bluetooth address reads "A1:B2:C3:D4:E5:F6", upper case; frames hold its six
 * bytes in reverse order.
 */

type Missing = null | undefined;

const digits = (byte: number): string => (byte & 0xff).toString(16).padStart(2, '0');
const upperDigits = (byte: number): string => digits(byte).toUpperCase();

/** Splits the string into pairs of characters; null for an odd length. */
function pairs(text: string): string[] | null {
  return text.length % 2 ? null : text.match(/../gs) ?? [];
}

const reversed = (bytes: Bytes, start: number, end: number): number[] =>
  Array.from({ length: Math.max(0, end - start) }, (_, i) => bytes[end - 1 - i]);

export function byte2HexStr(bytes: Bytes | Missing): string | null {
  return bytes?.length ? bytes.map(digits).join('') : null;
}

/** Address string of the frame bytes from `start` up to, but not including, `end`. */
export function byte2HexStrInv(bytes: Bytes, start: number, end: number): string {
  return reversed(bytes, start, end).map(upperDigits).join(':');
}

export function byteToHexStr(bytes: Bytes, start: number, end: number): string {
  return reversed(bytes, start, end).map(upperDigits).join('');
}

export function byte2BtAddr(bytes: Bytes): string {
  return byte2HexStrInv(bytes, 0, bytes.length);
}

/** Bytes of an address string in the order written; null if it has no ":". */
export function hexStringToBytes(btAddr: string | Missing): number[] | null {
  return btAddr?.includes(':') ? btAddr.split(':').map(pair => parseInt(pair, 16)) : null;
}

/** Bytes of an address string in frame order (reversed); null if it has no ":". */
export function hexStringToBytesInv(btAddr: string | Missing): number[] | null {
  return hexStringToBytes(btAddr)?.reverse() ?? null;
}

export function str2Bytes(hex: string): number[] | null {
  return pairs(hex)?.map(pair => parseInt(pair, 16)) ?? null;
}

export function byteArrayToHexArray(bytes: Bytes): string[] {
  return bytes.map(digits);
}

export function decimalArrayToHexArrayStr(bytes: Bytes): string {
  return byteArrayToHexArray(bytes).join(' ');
}

export { decimalArrayToHexArrayStr as bytes2Str };

/** Decimal digits without a separator. */
export function bytesToStr(list: readonly (number | string)[]): string {
  return list.join('');
}

export function str2BtAddr(hex: string): string | null {
  return pairs(hex.toUpperCase())?.join(':') ?? null;
}

export function reverseStr2BtAddr(hex: string): string | null {
  return pairs(hex.toUpperCase())?.reverse().join(':') ?? null;
}

export function btAddr2Str(btAddr: string | Missing): string | null {
  return btAddr?.includes(':') ? btAddr.replaceAll(':', '') : null;
}

/** Joins runs of up to `n` word characters with the separator: turns 12 typed digits into an address string. */
export function strInsert(text: string, n: number, separator: string): string {
  return (text.match(new RegExp(`\\w{1,${n}}`, 'g')) ?? []).join(separator);
}

export function tenTo16(value: number): string {
  return value.toString(16).padStart(2, '0');
}
