import { newPerson, type Person } from './app';

/** An empty app of the same libraries has 938 kB. */
const LARGEST_FIRST_LOAD = (938 + 600) * 1000;

/** Puts a value where the app keeps its own. */
const keep = (person: Person, entry: { key: string; value: string }) => person.page.evaluate(({ key, value }) => new Promise<void>((resolve, reject) => {
  const opening = indexedDB.open('lumeno');
  opening.onsuccess = () => {
    const writing = opening.result.transaction('config', 'readwrite');
    writing.objectStore('config').put(value, key);
    writing.oncomplete = () => resolve();
    writing.onabort = () => reject(writing.error);
  };
}), entry);

test.each([
  ['en-US', 'Agree and use', /^(__expo-metro-runtime|index)-/],
  ['zh-TW', '同意並使用', /^(__expo-metro-runtime|index|zhHant)-/],
])('the first load of a phone in %s carries the start screen and its own language, nothing else', async (locale, consent, files) => {
  const person = await newPerson({ locale });
  const loaded: { file: string; size: Promise<number> }[] = [];
  person.page.on('response', response => {
    const file = new URL(response.url()).pathname.split('/').pop()!;
    if (file.endsWith('.js')) loaded.push({ file, size: response.body().then(body => body.length) });
  });
  await person.open();
  await person.sees(consent);
  await person.page.waitForLoadState('networkidle');
  expect(loaded.filter(({ file }) => !files.test(file))).toEqual([]);
  const sizes = await Promise.all(loaded.map(({ size }) => size));
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThan(LARGEST_FIRST_LOAD);
});

test('a chosen language, and a theme that hides a tab, hold at the next start', async () => {
  const person = await newPerson();
  person.running.catalogue.hiddenTabs = ['curtain'];
  await person.open();
  await person.sees('Agree and use');
  await keep(person, { key: 'language', value: '3' });
  await person.page.reload();
  await person.tap('同意並使用');
  await person.tap('虛擬體驗');
  await person.tap('取消');
  await person.find('首頁', 'tab').waitFor();
  expect(await person.page.getByRole('tab').allInnerTexts()).toEqual(['首頁', '燈光', '感測器', '我的']);
});

test('what the browser has no room for is told, and the old value stays', async () => {
  const person = await newPerson();
  const browser = await person.context.newCDPSession(person.page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin: person.running.installation.url, quotaSize: 1 });
  await person.open();
  await person.tap('Agree and use');
  await person.sees('Operation failed');
  await person.page.reload();
  await person.sees('Agree and use');
});

test('a document of 4 MB outlives the page', async () => {
  const person = await newPerson();
  person.running.catalogue.appUpgrade = { exists: true, downloadUrl: `https://lumeno.example/${'a'.repeat(4_000_000)}`, major: 9, minor: 0, revision: 0 };
  await person.open();
  await person.tap('Agree and use');
  await person.find('Virtual experience').waitFor();
  await person.page.reload();
  await person.sees(/New Version: 9.0.0/);
  // An offer that is known is not made again.
  await person.page.reload();
  await person.find('Virtual experience').waitFor();
  expect(await person.page.getByText(/New Version/).count()).toBe(0);
});
