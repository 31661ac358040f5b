import type { ChineseScript, chineseMessages as tables } from './chinese';

export const chineseMessages: typeof tables = {};

/** A browser fetches a table when its language is first shown. */
export async function loadChinese(script: ChineseScript): Promise<void> {
  chineseMessages[script] ??= script === 'Hans'
    ? (await import('./zhHans')).SimplifiedChineseMessages
    : (await import('./zhHant')).TraditionalChineseMessages;
}
