import type { Person } from './app';

/** Puts a value where the app keeps its own. It is read at the next start. */
export const keep = (person: Person, entry: { key: string; value: string }) => person.page.evaluate(({ key, value }) => new Promise<void>((resolve, reject) => {
  const opening = indexedDB.open('lumeno');
  opening.onsuccess = () => {
    const writing = opening.result.transaction('config', 'readwrite');
    writing.objectStore('config').put(value, key);
    writing.oncomplete = () => resolve();
    writing.onabort = () => reject(writing.error);
  };
}), entry);

/** Waits until the app has kept a value; a page that closes earlier takes it along. */
export const isKept = (person: Person, key: string) => person.page.waitForFunction(name => new Promise<boolean>(resolve => {
  indexedDB.open('lumeno').onsuccess = opened => {
    const database = (opened.target as IDBOpenDBRequest).result;
    database.transaction('config').objectStore('config').getKey(name).onsuccess = found => {
      database.close();
      resolve((found.target as IDBRequest).result !== undefined);
    };
  };
}), key);

/** Takes away what the app keeps of a home. */
export const forget = (person: Person, homeUid: string) => person.page.evaluate(uid => new Promise<void>((resolve, reject) => {
  const opening = indexedDB.open('lumeno');
  opening.onsuccess = () => {
    const writing = opening.result.transaction('config', 'readwrite');
    writing.objectStore('config').delete(IDBKeyRange.bound(uid, `${uid}\uffff`));
    writing.oncomplete = () => resolve();
    writing.onabort = () => reject(writing.error);
  };
}), homeUid);
