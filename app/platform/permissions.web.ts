/** A browser stands in for Android 13. */
export const systemVersion = 33;

/** The browser itself asks when camera or position are first used. */
export async function requestPermissions(names: readonly string[]): Promise<Set<string>> {
  return new Set(names);
}
