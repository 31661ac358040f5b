import { chacha20poly1305 } from '@noble/ciphers/chacha';
import { bytesToHex, bytesToUtf8, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils';
import { settings } from '../core/settings';
import { randomBytes } from '../platform/random';

const NONCE_LENGTH = 12;

function tokenKey(): Uint8Array {
  const given = utf8ToBytes(settings.storeKey);
  return Uint8Array.from({ length: 32 }, (_, i) => given[i % given.length]);
}

/** Session token and password as the app holds them, in memory too. An empty text stays empty. */
export function encrypt(clear: string): string {
  if (!clear) return '';
  const nonce = randomBytes(NONCE_LENGTH);
  return bytesToHex(nonce) + bytesToHex(chacha20poly1305(tokenKey(), nonce).encrypt(utf8ToBytes(clear)));
}

/** Empty when nothing readable was enciphered; a cleared key ("0") reads so too. */
export function decrypt(enciphered: string): string {
  try {
    const bytes = hexToBytes(enciphered);
    return bytesToUtf8(chacha20poly1305(tokenKey(), bytes.slice(0, NONCE_LENGTH)).decrypt(bytes.slice(NONCE_LENGTH)));
  } catch {
    return '';
  }
}
