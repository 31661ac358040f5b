import type { Bytes } from './bytes';

/**
 * Hexadecimal texts. A Bluetooth address reads "A1:B2:C3:D4:E5:F6", upper case; frames hold its six
 * bytes in the reverse order.
 */

type Missing = null | undefined;

const digits = (byte: number): string => (byte & 0xff).toString(16).padStart(2, '0');
const upperDigits = (byte: number): string => digits(byte).toUpperCase();

/** The characters in pairs; null for an odd number of them. */
function pairs(text: string): string[] | null {
  return text.length % 2 ? null : text.match(/../gs) ?? [];
}

const reversed = (bytes: Bytes, start: number, end: number): number[] =>
  Array.from({ length: Math.max(0, end - start) }, (_, i) => bytes[end - 1 - i]);

export function byte2HexStr(bytes: Bytes | Missing): string | null {
  return bytes?.length ? bytes.map(digits).join('') : null;
}

/** The address text of the frame bytes from `start` up to, not including, `end`. */
export function byte2HexStrInv(bytes: Bytes, start: number, end: number): string {
  return reversed(bytes, start, end).map(upperDigits).join(':');
}

export function byteToHexStr(bytes: Bytes, start: number, end: number): string {
  return reversed(bytes, start, end).map(upperDigits).join('');
}

export function byte2BtAddr(bytes: Bytes): string {
  return byte2HexStrInv(bytes, 0, bytes.length);
}

/** The bytes of an address text in its own order; null for a text without ":". */
export function hexStringToBytes(btAddr: string | Missing): number[] | null {
  return btAddr?.includes(':') ? btAddr.split(':').map(pair => parseInt(pair, 16)) : null;
}

/** The bytes of an address text as frames hold them; null for a text without ":". */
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

/** Runs of up to `n` letters, digits and "_", joined: 12 typed digits become an address text. */
export function strInsert(text: string, n: number, separator: string): string {
  return (text.match(new RegExp(`\\w{1,${n}}`, 'g')) ?? []).join(separator);
}

export function tenTo16(value: number): string {
  return value.toString(16).padStart(2, '0');
}
