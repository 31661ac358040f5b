import type { StoreBackend } from '../platform/storeBackend';
import { ConfigStore, homeKey, isUnset, readJson, writeJson } from './ConfigStore';

function memory(entries: [string, string][] = []) {
  const kept = new Map(entries);
  const backend: StoreBackend & { full: boolean } = {
    full: false,
    open: async () => ({ entries: [...kept], secretKey: new Uint8Array(32).fill(7) }),
    write: async (key, value) => {
      if (backend.full) throw new Error('quota');
      kept.set(key, value);
    },
  };
  return { kept, backend };
}

test('absent, "0" and empty read as unset; keys are told apart exactly', async () => {
  await ConfigStore.open(memory().backend, () => {});
  expect(ConfigStore.getValue('never')).toBe(0);
  writeJson('homeKitData', { a: 1 });
  ConfigStore.putValue('homekitData', '0');
  ConfigStore.putValue(homeKey('u1', 'homeGroup'), '');
  expect(readJson('homeKitData')).toEqual({ a: 1 });
  for (const key of ['never', 'homekitData', 'u1homeGroup']) {
    expect(isUnset(ConfigStore.getValue(key))).toBe(true);
    expect(readJson(key)).toBeUndefined();
  }
});

test('a document with passwords is unreadable where it is kept, and a clear one from before still reads', async () => {
  const { kept, backend } = memory([['homeList', '[{"name":"old"}]']]);
  await ConfigStore.open(backend, () => {});
  expect(readJson('homeList')).toEqual([{ name: 'old' }]);
  ConfigStore.putValue('password', 'hunter22');
  await Promise.resolve();
  expect(kept.get('password')).not.toContain('hunter22');
  await ConfigStore.open(backend, () => {});
  expect(ConfigStore.getValue('password')).toBe('hunter22');
});

test('a refused write brings the old value back and is told, unless a newer one came', async () => {
  const refused: string[] = [];
  const { backend } = memory([['a', 'old'], ['b', 'old']]);
  await ConfigStore.open(backend, key => refused.push(key));
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  backend.full = true;
  ConfigStore.putValue('a', 'new');
  ConfigStore.putValue('a', 'new too');
  ConfigStore.putValue('b', 'new');
  backend.full = false;
  ConfigStore.putValue('b', 'newer');
  await new Promise(setImmediate);
  expect([ConfigStore.getValue('a'), ConfigStore.getValue('b'), refused]).toEqual(['old', 'newer', ['a']]);
  errors.mockRestore();
});
