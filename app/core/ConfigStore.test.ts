import type { StoreBackend } from '../platform/storeBackend';
import { ConfigStore, homeKey, isUnset, readJson, writeJson } from './ConfigStore';
import type { LocalMesh } from './types/localHome';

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

test('absent, "0" and empty values count as unset, and each home has its own values', async () => {
  await ConfigStore.open(memory().backend, () => {});
  expect(ConfigStore.getValue('theme')).toBe(0);
  const [own, other] = [homeKey('u1', 'homeGroup'), homeKey('u2', 'homeGroup')];
  writeJson(own, { groups: [] });
  ConfigStore.putValue('apperance', '0');
  ConfigStore.putValue(other, '');
  expect(readJson(own)).toEqual({ groups: [] });
  for (const key of ['theme', 'apperance', other] as const) {
    expect(isUnset(ConfigStore.getValue(key))).toBe(true);
    expect(readJson(key)).toBeUndefined();
  }
});

test('passwords, keys and tokens are only stored encrypted, including those from earlier versions', async () => {
  const SECRET = 'hunter22';
  const home = { uuid: 'h', name: 'Home', homes: [{ meshId: '1', password: SECRET, name: 'Area' }] };
  const { kept, backend } = memory([['homeList', JSON.stringify([home])], ['phone', 'a@b.c'], ['token', '0']]);
  const readable = () => [...kept].filter(([, value]) => value.includes(SECRET)).map(([key]) => key);
  await ConfigStore.open(backend, () => {});
  expect([readJson('homeList'), readable(), kept.get('phone'), kept.get('token')]).toEqual([[home], [], 'a@b.c', '0']);

  for (const key of ['password', 'token'] as const) ConfigStore.putValue(key, SECRET);
  writeJson('homeMesh', [{ homeUid: 'h', meshId: '1', password: SECRET, name: 'Area' }]);
  writeJson('data', { data: [{ uuid: 'h', name: '', location: '', authority: '', netData: [{ password: SECRET } as LocalMesh] }] });
  await Promise.resolve();
  expect([kept.size, readable()]).toEqual([6, []]);
  await ConfigStore.open(backend, () => {});
  expect([ConfigStore.getValue('password'), readJson('homeList'), readJson('data')?.data[0].netData]).toEqual([SECRET, [home], [{ password: SECRET }]]);
});

test('a failed write is reported unless a newer one follows, and its value is kept until the app closes', async () => {
  const refused: string[] = [];
  const { backend } = memory([['language', 'old'], ['themeUid', 'old']]);
  await ConfigStore.open(backend, key => refused.push(key));
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  backend.full = true;
  ConfigStore.putValue('language', 'new');
  ConfigStore.putValue('language', 'new too');
  ConfigStore.putValue('themeUid', 'new');
  backend.full = false;
  ConfigStore.putValue('themeUid', 'newer');
  await new Promise(setImmediate);
  expect([ConfigStore.getValue('language'), ConfigStore.getValue('themeUid'), refused]).toEqual(['new too', 'newer', ['language']]);
  await ConfigStore.open(backend, () => {});
  expect(ConfigStore.getValue('language')).toBe('old');
  errors.mockRestore();
});
