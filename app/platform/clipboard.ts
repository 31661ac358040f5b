import { setStringAsync } from 'expo-clipboard';

/** Whether the platform has taken it. A browser may refuse. */
export const copyText = (text: string): Promise<boolean> => setStringAsync(text).catch(() => false);
