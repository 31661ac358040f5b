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
