import { preferredLocale } from '../platform/locale';
import { EnglishMessages, SimplifiedChineseMessages, TraditionalChineseMessages, type MessageKey } from './messages';

export type { MessageKey };

const translations: Record<string, Record<MessageKey, string>> = {
  en: EnglishMessages,
  'zh-CN': SimplifiedChineseMessages,
  'zh-Hans': SimplifiedChineseMessages,
  'zh-HK': TraditionalChineseMessages,
  'zh-TW': TraditionalChineseMessages,
  'zh-Hant': TraditionalChineseMessages,
};

/** The table of the tag, or of the tag without its last subtags; English when there is none. */
function messagesOf(locale: string): Record<MessageKey, string> {
  for (let tag = locale; tag; tag = tag.slice(0, Math.max(0, tag.lastIndexOf('-')))) {
    if (translations[tag]) return translations[tag];
  }
  return translations.en;
}

/** Every text that the app shows. A new `locale` counts for each later look-up; drawn texts stay until drawn again. */
export const MessageCatalog = {
  locale: preferredLocale(),

  t(key: MessageKey): string {
    return messagesOf(MessageCatalog.locale)[key] ?? `[${MessageCatalog.locale}: ${key}]`;
  },
};
