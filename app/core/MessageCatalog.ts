import { preferredLocale } from '../platform/locale';
import { chineseMessages, loadChinese, type ChineseScript } from './messages/chinese';
import { EnglishMessages, type MessageKey } from './messages/en';

export type { MessageKey };

/** Every other tag reads English. */
const translations: Record<string, ChineseScript | undefined> = { 'zh-CN': 'Hans', 'zh-Hans': 'Hans', 'zh-HK': 'Hant', 'zh-TW': 'Hant', 'zh-Hant': 'Hant' };

/** The script of the tag, or of the tag without its last subtags. */
function scriptOf(locale: string): ChineseScript | undefined {
  for (let tag = locale; tag; tag = tag.slice(0, Math.max(0, tag.lastIndexOf('-')))) {
    if (translations[tag]) return translations[tag];
  }
  return undefined;
}

/** Every text that the app shows. A new `locale` counts for each later look-up; drawn texts stay until drawn again. */
export const MessageCatalog = {
  locale: preferredLocale(),

  /** Brings the tag's texts to hand. To be awaited before `locale` changes to it. */
  async load(locale: string): Promise<void> {
    const script = scriptOf(locale);
    if (script) await loadChinese(script);
  },

  t(key: MessageKey): string {
    const script = scriptOf(MessageCatalog.locale);
    const messages = (script && chineseMessages[script]) ?? EnglishMessages;
    return messages[key] ?? `[${MessageCatalog.locale}: ${key}]`;
  },
};

/** The locale tags by language number, the value under which the person's choice is stored and announced. */
const locales: Record<number, string | undefined> = { 1: 'zh-Hans-US', 2: 'en-US', 3: 'zh-Hant-US' };

/** The tag of a language number, as stored ("1") or as announced (1); undefined for anything else. */
export function languageLocale(language: string | number): string | undefined {
  return locales[Number(language)];
}

/** Of the texts that show now. */
export function languageNumber(): 1 | 2 | 3 {
  const script = scriptOf(MessageCatalog.locale);
  return script === 'Hans' ? 1 : script === 'Hant' ? 3 : 2;
}
