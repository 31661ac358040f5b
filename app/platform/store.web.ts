import { completion, resultOf } from './indexedDb';
import { randomBytes } from './random';
import type { StoreBackend } from './storeBackend';

const ENTRIES = 'config';
const KEYS = 'keys';

let database: IDBDatabase;

async function put(name: string, key: string, value: unknown): Promise<void> {
  const transaction = database.transaction(name, 'readwrite');
  transaction.objectStore(name).put(value, key);
  await completion(transaction);
}

async function secretKey(): Promise<Uint8Array> {
  const kept = await resultOf(database.transaction(KEYS).objectStore(KEYS).get('store'));
  if (kept) return kept as Uint8Array;
  const key = randomBytes(32);
  await put(KEYS, 'store', key);
  return key;
}

/** IndexedDB, because a large home's caches pass the few megabytes that `localStorage` holds. */
export const store: StoreBackend = {
  async open() {
    const request = indexedDB.open('lumeno', 1);
    request.onupgradeneeded = () => {
      request.result.createObjectStore(ENTRIES);
      request.result.createObjectStore(KEYS);
    };
    database = await resultOf(request);
    const entries = database.transaction(ENTRIES).objectStore(ENTRIES);
    const [keys, values] = await Promise.all([resultOf(entries.getAllKeys()), resultOf(entries.getAll())]);
    return { entries: keys.map((key, i): [string, string] => [key as string, values[i] as string]), secretKey: await secretKey() };
  },

  write: (key, value) => put(ENTRIES, key, value),
};
