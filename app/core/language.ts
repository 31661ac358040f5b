import { AppGlobals, loadingTips } from './AppGlobals';
import { MessageCatalog } from './MessageCatalog';

/** The locale tags by language number, the value under which the person's choice is stored and announced. */
const locales: Record<number, string> = { 1: 'zh-Hans-US', 2: 'en-US', 3: 'zh-Hant-US' };

/** The tag of a language number, as stored ("1") or as announced (1); undefined for anything else. */
export function languageLocale(language: string | number): string | undefined {
  return locales[Number(language)];
}

/**
 * Switches the app's texts to the language, and with them the two that are kept in `AppGlobals`. Without a valid
 * number the language stays.
 */
export function applyLanguage(language: string | number): void {
  MessageCatalog.locale = languageLocale(language) ?? MessageCatalog.locale;
  AppGlobals.LOADING_TIPS = loadingTips();
  AppGlobals.DEMO_NET_NAME = MessageCatalog.t('vr_demo');
}
