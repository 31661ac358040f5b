import { getLocales } from 'expo-localization';

/** The phone's first preferred language as a tag, such as "zh-Hans-CN". */
export function preferredLocale(): string {
  return getLocales()[0].languageTag;
}

/** Not needed on phones, which read out and render texts by the system's language. */
export function setPageLanguage(_locale: string): void {}
