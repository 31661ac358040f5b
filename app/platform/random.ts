import { getRandomValues } from 'expo-crypto';

/** Bytes fit for keys and nonces. */
export function randomBytes(length: number): Uint8Array {
  return getRandomValues(new Uint8Array(length));
}
