import { files } from './files.web';

/** A browser's database that takes a file and has no room for it when the change is to last. */
function withoutRoom(): IDBFactory {
  const later = (target: Record<string, unknown>, event: string, delayMs = 0) => {
    setTimeout(() => (target[event] as (() => void) | undefined)?.(), delayMs);
    return target;
  };
  const put = () => later({ result: 'firmware' }, 'onsuccess');
  const transaction = () => later({ objectStore: () => ({ put }), error: new Error('no room') }, 'onabort', 10);
  return { open: () => later({ result: { transaction, close: () => {} } }, 'onsuccess') } as unknown as IDBFactory;
}

test('a download that the browser does not keep has failed', async () => {
  globalThis.indexedDB = withoutRoom();
  jest.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(new Uint8Array([1, 2, 3])));
  await expect(files.download('https://catalogue/firmware', 'firmware')).rejects.toThrow('no room');
});
