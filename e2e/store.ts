import type { Page } from 'playwright-core';

/** Writes a value to the app's storage. The app reads it at its next start. */
export const keep = (page: Page, entry: { key: string; value: string }) => page.evaluate(({ key, value }) => new Promise<void>((resolve, reject) => {
  const opening = indexedDB.open('lumeno');
  opening.onsuccess = () => {
    const writing = opening.result.transaction('config', 'readwrite');
    writing.objectStore('config').put(value, key);
    writing.oncomplete = () => resolve();
    writing.onabort = () => reject(writing.error);
  };
}), entry);

/** Waits until the app has stored a value, which would be lost if the page closed earlier. */
export const waitForStored = (page: Page, key: string) => page.waitForFunction(name => new Promise<boolean>(resolve => {
  indexedDB.open('lumeno').onsuccess = opened => {
    const database = (opened.target as IDBOpenDBRequest).result;
    database.transaction('config').objectStore('config').getKey(name).onsuccess = found => {
      database.close();
      resolve((found.target as IDBRequest).result !== undefined);
    };
  };
}), key);

/** Deletes everything that the app has stored for a home. */
export const forget = (page: Page, homeUid: string) => page.evaluate(uid => new Promise<void>((resolve, reject) => {
  const opening = indexedDB.open('lumeno');
  opening.onsuccess = () => {
    const writing = opening.result.transaction('config', 'readwrite');
    writing.objectStore('config').delete(IDBKeyRange.bound(uid, `${uid}\uffff`));
    writing.oncomplete = () => resolve();
    writing.onabort = () => reject(writing.error);
  };
}), homeUid);

/** Each store of the app's database, with its entries. Bytes are lists of numbers. */
export type Kept = Record<string, [key: string, value: string | number[]][]>;

export const allKept = (page: Page) => page.evaluate(() => new Promise<Kept>((resolve, reject) => {
  indexedDB.open('lumeno').onsuccess = opened => {
    const database = (opened.target as IDBOpenDBRequest).result;
    const names = Array.from(database.objectStoreNames);
    const reading = database.transaction(names);
    const kept: Kept = {};
    names.forEach(name => {
      kept[name] = [];
      reading.objectStore(name).openCursor().onsuccess = found => {
        const cursor = (found.target as IDBRequest<IDBCursorWithValue | null>).result;
        if (!cursor) return;
        kept[name].push([cursor.key as string, typeof cursor.value === 'string' ? cursor.value : Array.from(cursor.value as Uint8Array)]);
        cursor.continue();
      };
    });
    reading.oncomplete = () => resolve(kept);
    reading.onabort = () => reject(reading.error);
  };
}));

/** Fills the app's storage before its first start, as if the app had stored the data itself. */
export const bringAlong = (page: Page, kept: Kept) => page.addInitScript(stores => {
  if (window !== top) return;
  const opening = indexedDB.open('lumeno', 1);
  opening.onupgradeneeded = () => Object.keys(stores).forEach(name => {
    const store = opening.result.createObjectStore(name);
    stores[name].forEach(entry => store.put(typeof entry[1] === 'string' ? entry[1] : new Uint8Array(entry[1]), entry[0]));
  });
  opening.onsuccess = () => opening.result.close();
}, kept);
