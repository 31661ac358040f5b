import { setStringAsync } from 'expo-clipboard';

/** Resolves with false if the text was not copied, as a browser may refuse it. */
export const copyText = (text: string): Promise<boolean> => setStringAsync(text).catch(() => false);
