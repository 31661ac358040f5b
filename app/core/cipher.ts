import { chacha20poly1305 } from '@noble/ciphers/chacha';
import { bytesToHex, bytesToUtf8, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils';
import { randomBytes } from '../platform/random';

const NONCE_LENGTH = 12;
/** At least a nonce and an authentication tag. A cleared value ("0") doesn't match. */
const sealedText = /^[0-9a-f]{56,}$/i;

/** Decrypts texts of earlier app versions. Loaded on demand, as computing its tables takes a tenth of the start-up time. */
const formerCipher = () => (require('@noble/ciphers/aes') as typeof import('@noble/ciphers/aes')).gcm;

/** Returns a fresh nonce followed by the encrypted text, as hexadecimal digits. */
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
      // Encrypted with another cipher: try the next one.
    }
  }
  return undefined;
}
