import { chacha20poly1305 } from '@noble/ciphers/chacha';
import { bytesToHex, bytesToUtf8, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils';
import { randomBytes } from '../platform/random';

const NONCE_LENGTH = 12;
/** Nonce and seal at least. A cleared value ("0") is none. */
const sealedText = /^[0-9a-f]{56,}$/i;

/** What earlier versions of the app enciphered. Loaded only then: its tables take a tenth of the start to compute. */
const formerCipher = () => (require('@noble/ciphers/aes') as typeof import('@noble/ciphers/aes')).gcm;

/** A fresh nonce for each text, and then the text, in hexadecimal digits. */
export function seal(text: string, key: Uint8Array): string {
  const nonce = randomBytes(NONCE_LENGTH);
  return bytesToHex(nonce) + bytesToHex(chacha20poly1305(key, nonce).encrypt(utf8ToBytes(text)));
}

/** Undefined when the text was made with another key or is damaged. */
export function unseal(sealed: string, key: Uint8Array): string | undefined {
  if (!sealedText.test(sealed)) return undefined;
  for (const cipher of [() => chacha20poly1305, formerCipher]) {
    try {
      const bytes = hexToBytes(sealed);
      return bytesToUtf8(cipher()(key, bytes.slice(0, NONCE_LENGTH)).decrypt(bytes.slice(NONCE_LENGTH)));
    } catch {
      // Each cipher knows its own texts.
    }
  }
  return undefined;
}
