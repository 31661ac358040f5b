import type { Bytes } from './bytes';

/**
 * Devices expect CESU-8: UTF-8 of each UTF-16 code unit, so a character outside the Basic Multilingual
 * Plane takes six bytes.
 */
export function stringToByte(text: string): number[] {
  const bytes: number[] = [];
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    if (unit < 0x80) bytes.push(unit);
    else if (unit < 0x800) bytes.push(0xc0 | (unit >> 6), 0x80 | (unit & 0x3f));
    else bytes.push(0xe0 | (unit >> 12), 0x80 | ((unit >> 6) & 0x3f), 0x80 | (unit & 0x3f));
  }
  return bytes;
}

/** Encodes as many whole characters as fit into `room` bytes. */
export function stringToByteWithin(text: string, room: number): number[] {
  const bytes: number[] = [];
  for (const character of text) {
    const added = stringToByte(character);
    if (bytes.length + added.length > room) break;
    bytes.push(...added);
  }
  return bytes;
}

/** Standard UTF-8 as signed bytes. */
export function strToUtf8Bytes(text: string): number[] {
  return Array.from(new Int8Array(new TextEncoder().encode(text)));
}

/** Throws for a character outside the Basic Multilingual Plane. */
export function strToUTF8(text: string): number[] {
  return text.split('').flatMap(unit => {
    const escaped = encodeURI(unit);
    return escaped === unit ? [unit.charCodeAt(0)] : escaped.slice(1).split('%').map(pair => parseInt(pair, 16));
  });
}

/** Decodes UTF-8. If a sequence is invalid, all bytes from 127 up stay percent-encoded. */
export function strToHexCharCode(bytes: Bytes): string {
  const escaped = bytes
    .map(byte => (byte < 127 ? String.fromCharCode(byte) : `%${byte.toString(16).toUpperCase().padStart(2, '0')}`))
    .join('');
  try {
    return decodeURIComponent(escaped);
  } catch {
    return escaped;
  }
}

export function convertByteArrayToUtf8(bytes: Bytes): string {
  return new TextDecoder().decode(new Uint8Array(bytes));
}

/** One character per byte, from `start` up to, but not including, `end`. */
export function byteToCode(bytes: Bytes, start: number, end: number): string {
  return String.fromCharCode(...bytes.slice(start, end));
}

export function binaryToStr(list: readonly string[]): string {
  return String.fromCharCode(...list.map(binary => parseInt(binary, 2)));
}

const BASE64 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

/** Decodes to one character per byte. If the padding is missing, the leftover bits add a character at the end. */
export function fromBase64(text: string): string {
  const characters = text.replaceAll('=', '').split('');
  const padding = text.length - characters.length;
  const bits = characters.map(character => BASE64.indexOf(character).toString(2).padStart(6, '0')).join('');
  return binaryToStr(bits.slice(0, bits.length - 2 * padding).match(/.{1,8}/g) ?? []);
}

export function isNumber(text: string): boolean {
  return /^\d+.?\d*$/.test(text);
}

export function isIntNum(text: string): boolean {
  return /^\d+$|^-[1-9]\d/.test(text);
}

export function isIntNum1(text: string): boolean {
  return /\d/.test(text);
}
