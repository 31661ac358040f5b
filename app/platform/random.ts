import { getRandomValues } from 'expo-crypto';

/** Bytes fit for keys and nonces. */
export function randomBytes(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  // Hermes has no `crypto` of its own.
  if (globalThis.crypto?.getRandomValues) globalThis.crypto.getRandomValues(bytes);
  else getRandomValues(bytes);
  return bytes;
}
