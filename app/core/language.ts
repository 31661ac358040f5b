import { setPageLanguage } from '../platform/locale';
import { AppGlobals, loadingTips } from './AppGlobals';
import { ConfigStore } from './ConfigStore';
import { languageLocale, MessageCatalog } from './MessageCatalog';

/**
 * Switches the app's texts, and the two that `AppGlobals` keeps, to a language whose texts are loaded. An invalid number changes
 * nothing.
 */
export function applyLanguage(language: string | number): void {
  MessageCatalog.locale = languageLocale(language) ?? MessageCatalog.locale;
  setPageLanguage(MessageCatalog.locale);
  AppGlobals.LOADING_TIPS = loadingTips();
  AppGlobals.DEMO_NET_NAME = MessageCatalog.t('vr_demo');
}

let choices = 0;

/**
 * Stores and applies the language that the user has chosen. The caller emits `setLanguage` afterwards, once everything with
 * names in the old language is renewed. Rejects, and changes nothing, if the texts can't be fetched.
 */
export async function chooseLanguage(language: 1 | 2 | 3): Promise<void> {
  const choice = ++choices;
  await MessageCatalog.load(languageLocale(language)!);
  if (choice !== choices) return;
  ConfigStore.putValue('language', String(language));
  applyLanguage(language);
}
