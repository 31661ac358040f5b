import type { StoreBackend } from '../core/ConfigStore';
import { randomBytes } from './random';

const ENTRIES = 'config';
const KEYS = 'keys';

let database: IDBDatabase;

const done = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

async function secretKey(): Promise<Uint8Array> {
  const kept = await done(database.transaction(KEYS).objectStore(KEYS).get('store'));
  if (kept) return kept as Uint8Array;
  const key = randomBytes(32);
  await done(database.transaction(KEYS, 'readwrite').objectStore(KEYS).put(key, 'store'));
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
    database = await done(request);
    const entries = database.transaction(ENTRIES).objectStore(ENTRIES);
    const [keys, values] = await Promise.all([done(entries.getAllKeys()), done(entries.getAll())]);
    return { entries: keys.map((key, i): [string, string] => [key as string, values[i] as string]), secretKey: await secretKey() };
  },

  write(key, value) {
    return new Promise((resolve, reject) => {
      const transaction = database.transaction(ENTRIES, 'readwrite');
      transaction.objectStore(ENTRIES).put(value, key);
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
  },
};
