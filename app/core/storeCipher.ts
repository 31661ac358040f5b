import { chacha20poly1305 } from '@noble/ciphers/chacha';
import { bytesToHex, bytesToUtf8, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils';
import { randomBytes } from '../platform/random';

const MARK = 'enc1:';
const NONCE_LENGTH = 12;

export const isEnciphered = (text: string): boolean => text.startsWith(MARK);

/** ChaCha20-Poly1305 with a fresh nonce for each text. AES would first compute its tables, which takes a tenth of the start. */
export function encipher(text: string, key: Uint8Array): string {
  const nonce = randomBytes(NONCE_LENGTH);
  return MARK + bytesToHex(nonce) + bytesToHex(chacha20poly1305(key, nonce).encrypt(utf8ToBytes(text)));
}

/** Undefined when the text was made with another key or is damaged. */
export function decipher(text: string, key: Uint8Array): string | undefined {
  if (!isEnciphered(text)) return undefined;
  try {
    const bytes = hexToBytes(text.slice(MARK.length));
    return bytesToUtf8(chacha20poly1305(key, bytes.slice(0, NONCE_LENGTH)).decrypt(bytes.slice(NONCE_LENGTH)));
  } catch {
    return undefined;
  }
}
