/** @jest-environment node */
import { newPerson, until } from '../e2e/app';
import { expectAtMost } from './measure';

const STARTS = 5;

test('the app opens on the home, where a lamp can be switched', async () => {
  const person = await newPerson({ paceMs: 100 });
  const { page, running } = person;
  await person.comeHome();

  const pictures: number[] = [];
  const lamps: number[] = [];
  for (let i = 0; i < STARTS; i++) {
    running.installation.log.length = 0;
    const openedAt = Date.now();
    await page.reload({ waitUntil: 'commit' });
    await person.tap('Ceiling lamp', 'switch');
    await until(() => person.reached('bridge', 'onoffSet').length > 0, 'the lamp is switched');
    lamps.push(Date.now() - openedAt);
    pictures.push(await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime));
    await until(() => person.reached('bridge', 'storagePingCheck').length > 0, 'all devices have answered');
  }
  expectAtMost('First picture after opening the page', Math.min(...pictures), 1000, 'ms');
  expectAtMost('First lamp switched after opening the page, of which 2000 ms are a fixed wait', Math.min(...lamps), 3000, 'ms');
});
