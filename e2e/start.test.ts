import { waitForValue, newPerson, until, type Person } from './app';
import { keep, waitForStored } from './store';

/** An empty app of the same libraries has 938 kB. */
const LARGEST_FIRST_LOAD = (938 + 600) * 1000;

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
  await keep(person.page, { key: 'language', value: '3' });
  await person.reload();
  await person.tap('同意並使用');
  await person.tap('虛擬體驗');
  await person.tap('取消');
  await person.find('首頁', 'tab').waitFor();
  await waitForValue(() => person.page.getByRole('tab').allInnerTexts(), ['首頁', '燈光', '感測器', '我的']);
});

test('a full browser storage is reported, and nothing is kept after a reload', async () => {
  const person = await newPerson();
  const browser = await person.context.newCDPSession(person.page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin: person.running.installation.url, quotaSize: 1 });
  await person.open();
  await person.sees(/^The phone has no storage left/);
  await person.tap('Agree and use');
  await person.reload();
  await person.sees('Agree and use');
});

test('a document of 4 MB outlives the page', async () => {
  const person = await newPerson();
  person.running.catalogue.appUpgrade = { exists: true, downloadUrl: `https://lumeno.example/${'a'.repeat(4_000_000)}`, major: 9, minor: 0, revision: 0 };
  await person.open();
  await person.tap('Agree and use');
  await person.find('Virtual experience').waitFor();
  await person.reload();
  await person.sees(/New Version: 9.0.0/);
  await waitForStored(person.page, 'updateApk');
  // The app doesn't offer the same version again.
  await person.reload();
  await person.find('Virtual experience').waitFor();
  expect(await person.page.getByText(/New Version/).count()).toBe(0);
});

/** Puts the app into the background, calls `meanwhile`, and returns to the app. */
async function lookAway({ page }: Person, meanwhile: () => void): Promise<void> {
  const turnTo = (state: string) => page.evaluate(visibilityState => {
    Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);
  await turnTo('hidden');
  meanwhile();
  await turnTo('visible');
}

test('the app returns to the last home, asks for the log-in after each expired session, and drops a removed home', async () => {
  const person = await newPerson();
  const { cloud, installation } = person.running;
  await person.comeHome();

  installation.log.length = 0;
  await person.reload();
  await person.find('Ceiling lamp', 'switch').waitFor();
  await until(() => person.loggedRequests('bridge', 'storagePingCheck').length > 0, 'all devices have answered');
  expect(installation.log.filter(({ what }) => what === 'switchNet').map(({ details }) => details)).toEqual([['1001', '4711', 'Lakeside', true]]);
  expect(person.loggedRequests('bridge', 'pingDelay')).toHaveLength(1);

  for (let times = 0; times < 2; times++) {
    await lookAway(person, () => {
      cloud.data.sessions = {};
    });
    await person.logIn();
    await person.find('Ceiling lamp', 'switch').waitFor();
  }

  await lookAway(person, () => {
    cloud.data.homes = [];
  });
  await person.sees('Your account no longer has access to this family');
  await person.tap('Close');
  await person.sees('No family has been created under the current account');
  await person.sees('No network');
  expect(await person.find('Ceiling lamp', 'switch').count()).toBe(0);
});
