import { getLocales } from 'expo-localization';

/** The phone's first preferred language as a tag, such as "zh-Hans-CN". */
export function preferredLocale(): string {
  return getLocales()[0].languageTag;
}

/** A phone reads and draws texts in its own language's way. */
export function tellLocale(_locale: string): void {}
