import { ConfigStore, homeKey } from './ConfigStore';
import type { AppKey, HomeKeyName, StoredKey } from './storedKeys';

const put = (key: StoredKey, value: unknown) => ConfigStore.putValue(key, typeof value === 'string' ? value : JSON.stringify(value));

/** For tests. Stores texts as they are and documents as JSON; these need only the fields that the test uses. */
export function storeKeys(entries: Partial<Record<AppKey, unknown>>): void {
  for (const [key, value] of Object.entries(entries)) put(key as AppKey, value);
}

/** For tests. Like `storeKeys`, for the values of one home. */
export function storeHome(uid: string, entries: Partial<Record<HomeKeyName, unknown>>): void {
  for (const [name, value] of Object.entries(entries)) put(homeKey(uid, name as HomeKeyName), value);
}
