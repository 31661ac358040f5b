import { preferredLocale } from '../platform/locale';
import { chineseMessages, loadChinese, type ChineseScript } from './messages/chinese';
import { EnglishMessages, type MessageKey } from './messages/en';

export type { MessageKey };

/** All other locale tags use English. */
const translations: Record<string, ChineseScript | undefined> = { 'zh-CN': 'Hans', 'zh-Hans': 'Hans', 'zh-HK': 'Hant', 'zh-TW': 'Hant', 'zh-Hant': 'Hant' };

/** The script of the tag, or of the tag without its last subtags. */
function scriptOf(locale: string): ChineseScript | undefined {
  for (let tag = locale; tag; tag = tag.slice(0, Math.max(0, tag.lastIndexOf('-')))) {
    if (translations[tag]) return translations[tag];
  }
  return undefined;
}

/** All texts of the app. A new `locale` applies to later look-ups; texts on screen change when they are rendered again. */
export const MessageCatalog = {
  locale: preferredLocale(),

  /** Loads the texts of a locale. Must be awaited before `locale` is set to it. */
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

/** Locale tags by language number, which is how the user's choice is stored and announced. */
const locales: Record<number, string | undefined> = { 1: 'zh-Hans-US', 2: 'en-US', 3: 'zh-Hant-US' };

/** The tag of a language number, as stored ("1") or as announced (1); undefined for anything else. */
export function languageLocale(language: string | number): string | undefined {
  return locales[Number(language)];
}

/** Language number of the texts that are shown now. */
export function languageNumber(): 1 | 2 | 3 {
  const script = scriptOf(MessageCatalog.locale);
  return script === 'Hans' ? 1 : script === 'Hant' ? 3 : 2;
}
