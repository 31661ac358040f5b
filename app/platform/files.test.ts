import { startInstallation } from '../../sim/start';
import { files } from './files.web';

/** A browser's database that accepts a file, but has no room for it when the transaction ends. */
function withoutRoom(): IDBFactory {
  const later = (target: Record<string, unknown>, event: string, delayMs = 0) => {
    setTimeout(() => (target[event] as (() => void) | undefined)?.(), delayMs);
    return target;
  };
  const put = () => later({ result: 'firmware' }, 'onsuccess');
  const transaction = () => later({ objectStore: () => ({ put }), error: new Error('no room') }, 'onabort', 10);
  return { open: () => later({ result: { transaction, close: () => {} } }, 'onsuccess') } as unknown as IDBFactory;
}

test('a download that the browser can\'t store fails', async () => {
  globalThis.indexedDB = withoutRoom();
  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response(new Uint8Array([1, 2, 3])));
  await expect(files.download('https://catalogue/firmware', 'firmware')).rejects.toThrow('no room');
});

test('a download fails on an error status, an empty file and a truncated one', async () => {
  const { installation } = await startInstallation();
  const route = '/catalogue/images/';
  installation.faults.push({ route, kind: 'status', value: 404, times: 1 }, { route, kind: 'status', value: 200, times: 1 }, { route, kind: 'cut', times: 1 });
  const download = () => files.download(`${installation.url}${route}5_1_0.bin`, 'firmware');
  await expect(download()).rejects.toThrow('404');
  await expect(download()).rejects.toThrow('empty');
  await expect(download()).rejects.toThrow('terminated');
  await installation.stop();
});
