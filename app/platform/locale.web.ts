export function preferredLocale(): string {
  return navigator.language;
}

/** Browsers choose the shapes of Chinese characters, and the voice of a screen reader, by the page's language. */
export function setPageLanguage(locale: string): void {
  document.documentElement.lang = locale;
}
