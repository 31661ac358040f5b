export function preferredLocale(): string {
  return navigator.language;
}
