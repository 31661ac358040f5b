import { tellLocale } from '../platform/locale';
import { AppGlobals, loadingTips } from './AppGlobals';
import { ConfigStore } from './ConfigStore';
import { languageLocale, MessageCatalog } from './MessageCatalog';

/**
 * Switches the app's texts to the language, whose texts are at hand, and with them the two that are kept in
 * `AppGlobals`. Without a valid number the language stays.
 */
export function applyLanguage(language: string | number): void {
  MessageCatalog.locale = languageLocale(language) ?? MessageCatalog.locale;
  tellLocale(MessageCatalog.locale);
  AppGlobals.LOADING_TIPS = loadingTips();
  AppGlobals.DEMO_NET_NAME = MessageCatalog.t('vr_demo');
}

let choices = 0;

/**
 * The person's own choice, which holds from now on. Whoever offers it emits `setLanguage` afterwards, once all that
 * bears names in the old language is renewed. Fails, and changes nothing, when the texts cannot be fetched.
 */
export async function chooseLanguage(language: 1 | 2 | 3): Promise<void> {
  const choice = ++choices;
  await MessageCatalog.load(languageLocale(language)!);
  if (choice !== choices) return;
  ConfigStore.putValue('language', String(language));
  applyLanguage(language);
}
