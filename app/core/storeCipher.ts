import { seal, unseal } from './cipher';

const MARK = 'enc1:';

export const isEnciphered = (text: string): boolean => text.startsWith(MARK);

export const encipher = (text: string, key: Uint8Array): string => MARK + seal(text, key);

/** Undefined when the text was made with another key or is damaged. */
export const decipher = (text: string, key: Uint8Array): string | undefined =>
  (isEnciphered(text) ? unseal(text.slice(MARK.length), key) : undefined);
