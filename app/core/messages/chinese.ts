import type { MessageKey } from './en';
import { SimplifiedChineseMessages } from './zhHans';
import { TraditionalChineseMessages } from './zhHant';

export type ChineseScript = 'Hans' | 'Hant';

/** The tables that are loaded; on a phone always both. */
export const chineseMessages: Partial<Record<ChineseScript, Record<MessageKey, string>>> = {
  Hans: SimplifiedChineseMessages,
  Hant: TraditionalChineseMessages,
};

export async function loadChinese(_script: ChineseScript): Promise<void> {}
