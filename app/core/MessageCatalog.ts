import { preferredLocale } from '../platform/locale';
import { EnglishMessages, type MessageKey } from './messages';

export type { MessageKey };

type Messages = Record<MessageKey, string>;

const translations: Record<string, Messages> = {
  en: EnglishMessages,
};

/** The table of the tag, or of the tag without its last subtags; English when there is none. */
function messagesOf(locale: string): Messages {
  for (let tag = locale; tag; tag = tag.slice(0, Math.max(0, tag.lastIndexOf('-')))) {
    if (translations[tag]) return translations[tag];
  }
  return EnglishMessages;
}

/** Every text that the app shows, in the language of `locale`. Texts already drawn stay until drawn again. */
export const MessageCatalog = {
  locale: preferredLocale(),

  t(key: MessageKey): string {
    return messagesOf(MessageCatalog.locale)[key] ?? `[${MessageCatalog.locale}: ${key}]`;
  },
};
