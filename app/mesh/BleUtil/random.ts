import { randomBytes } from '../../platform/random';
import { byte2int } from './bytes';

/** Random integer from 0 up to, but not including, `end`. */
function randomBelow(end: number): number {
  return (byte2int([...randomBytes(4)], 0) >>> 0) % end;
}

/** Leaves out characters that are easily confused, such as 0 and O. */
const ALPHABET = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678';

export function randomString(length?: number): string {
  return Array.from({ length: length || 32 }, () => ALPHABET[randomBelow(ALPHABET.length)]).join('');
}

export function generateUniqueId(): string {
  return `id-${Date.now()}-${randomBelow(10_000)}`;
}

const fourDigits = (): string => Array.from({ length: 4 }, () => randomBelow(10)).join('');

/** Four-digit password for a new mesh. */
export function randPwd(): string {
  const password = fourDigits();
  return password === '0000' ? fourDigits() : password;
}

/** Address for a demo device. */
export function randomMac(): string {
  const drawn = Array.from({ length: 3 }, () => randomBelow(255).toString(16).toUpperCase().padStart(2, '0'));
  return ['11', '22', '33', ...drawn].join(':');
}
