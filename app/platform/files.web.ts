import { fileNameOf, type UserFile } from './fileName';
import { completion, resultOf } from './indexedDb';
import { type Progress, progressReports } from './progress';

const FILES = 'files';
const SILENCE_MS = 15_000;
/** Time that a browser may need to start the download. */
const DOWNLOAD_MS = 60_000;

async function inStore<Result>(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest<Result>): Promise<Result> {
  const opening = indexedDB.open('lumeno-files', 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(FILES);
  const database = await resultOf(opening);
  try {
    const transaction = database.transaction(FILES, mode);
    const [result] = await Promise.all([resultOf(ask(transaction.objectStore(FILES))), completion(transaction)]);
    return result;
  } finally {
    database.close();
  }
}

/** Resolves with the response's bytes. Rejects if the server stops sending for a while. */
async function bytesOf(url: string, report: (done: number, total: number) => void): Promise<Uint8Array> {
  const stop = new AbortController();
  let silence = setTimeout(() => stop.abort(), SILENCE_MS);
  try {
    // `new URL` rejects an empty or incomplete address, which `fetch` would take for a page of this app.
    const response = await fetch(new URL(url), { signal: stop.signal });
    if (response.status !== 200 || !response.body) throw new Error(`${url} answers ${response.status}`);
    const total = Number(response.headers.get('content-length'));
    const chunks: Uint8Array[] = [];
    let length = 0;
    const reader = response.body.getReader();
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      clearTimeout(silence);
      silence = setTimeout(() => stop.abort(), SILENCE_MS);
      chunks.push(part.value);
      length += part.value.length;
      report(length, total);
    }
    if (!length) throw new Error(`${url} is empty`);
    return new Uint8Array(await new Blob(chunks as BlobPart[]).arrayBuffer());
  } finally {
    clearTimeout(silence);
  }
}

/** A browser has no folders; single files lie in its database. */
export const files = {
  documents: 'file:///documents',

  names(_folder: string): string[] {
    return [];
  },

  async exists(path: string): Promise<boolean> {
    return (await inStore('readonly', store => store.count(path))) > 0;
  },

  async read(path: string): Promise<Uint8Array> {
    const bytes = await inStore<Uint8Array | undefined>('readonly', store => store.get(path));
    if (!bytes) throw new Error(`no file ${path}`);
    return bytes;
  },

  async download(url: string, path: string, onProgress?: Progress): Promise<void> {
    const bytes = await bytesOf(url, progressReports(onProgress));
    await inStore('readwrite', store => store.put(bytes, path));
  },

  /** Saves the file in the browser's download folder. */
  async saveForUser({ title, extension, type, content }: UserFile): Promise<void> {
    const url = URL.createObjectURL(new Blob([content], { type }));
    Object.assign(document.createElement('a'), { href: url, download: fileNameOf(title, extension) }).click();
    setTimeout(() => URL.revokeObjectURL(url), DOWNLOAD_MS);
  },
};
