import { ConfigStore, homeKey } from './ConfigStore';
import type { AppKey, HomeKeyName, StoredKey } from './storedKeys';

const put = (key: StoredKey, value: unknown) => ConfigStore.putValue(key, typeof value === 'string' ? value : JSON.stringify(value));

/** For tests: texts as they are, and of a document as much as the test looks at. */
export function storeKeys(entries: Partial<Record<AppKey, unknown>>): void {
  for (const [key, value] of Object.entries(entries)) put(key as AppKey, value);
}

/** The same for what a home has for itself. */
export function storeHome(uid: string, entries: Partial<Record<HomeKeyName, unknown>>): void {
  for (const [name, value] of Object.entries(entries)) put(homeKey(uid, name as HomeKeyName), value);
}
