/** @jest-environment node */
import { newPerson, until } from '../e2e/app';
import { forget } from '../e2e/store';
import { homes, type SimHome } from '../sim/data/homes';
import { homeOfLamps } from './home';
import { expectMedian } from './measure';
import { findBy, giveFinger, memoryOf, PHONE_IS_SLOWER, slowDown, timeOfTap } from './phone';

const STARTS = 5;

/** By then the first answers of the mesh and the other tabs' code have come. */
const SETTLED_MS = 3000;

interface Case {
  home: SimHome;
  lamp: string;
  /** In the lights tab only. */
  otherLamp: string;
  slower: number;
  isForgotten?: boolean;
  /** The most that each may take. */
  picture: number;
  lampMs: number;
  firstTab: number;
  tab: number;
  memory: number;
}

const small = { home: homes[0], lamp: 'Ceiling lamp', otherLamp: 'Floor lamp' };
const large = { home: homeOfLamps(1000, 300), lamp: 'Lamp 1', otherLamp: 'Lamp 5' };
const onPhone = { slower: PHONE_IS_SLOWER };

test.each<[string, Case]>([
  ['on this machine', { ...small, slower: 1, picture: 400, lampMs: 2700, firstTab: 100, tab: 100, memory: 20 }],
  ['on a phone', { ...small, ...onPhone, picture: 1300, lampMs: 4200, firstTab: 500, tab: 250, memory: 20 }],
  ['on a phone, with 1,000 lamps', { ...large, ...onPhone, picture: 1300, lampMs: 4500, firstTab: 900, tab: 500, memory: 25 }],
  ['on a phone, with 1,000 lamps that it has forgotten', { ...large, ...onPhone, isForgotten: true, picture: 1300, lampMs: 4500, firstTab: 900, tab: 500, memory: 25 }],
])('the app opens on the home, where a lamp can be switched: %s', async (where, { home, lamp, otherLamp, slower, isForgotten, ...most }) => {
  const person = await newPerson({ paceMs: 100, homes: [home] });
  const { page, running } = person;
  await person.comeHome();
  await giveFinger(page);
  await slowDown(page, slower);

  const pictures: number[] = [];
  const lamps: number[] = [];
  const firstTabs: number[] = [];
  const tabs: number[] = [];
  let place: { x: number; y: number } | undefined;
  for (let i = 0; i <= STARTS; i++) {
    if (isForgotten) await forget(person, home.uid);
    running.installation.log.length = 0;
    const openedAt = Date.now();
    await page.reload({ waitUntil: 'commit' });
    const { x, y } = await findBy(page, lamp, place);
    await page.mouse.click(x, y);
    await until(() => person.reached('bridge', 'onoffSet').length > 0, 'the lamp is switched');
    const lampMs = Date.now() - openedAt;
    const picture = await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime);
    await page.waitForTimeout(SETTLED_MS);
    const firstTab = await timeOfTap(page, 'Light', otherLamp);
    await timeOfTap(page, 'Home', 'ALL ON');
    const tab = await timeOfTap(page, 'Light', otherLamp);
    // The first start shows where the lamp is.
    if (place) {
      pictures.push(picture);
      lamps.push(lampMs);
      firstTabs.push(firstTab);
      tabs.push(tab);
    }
    place ??= { x, y };
  }
  const memory = await memoryOf(page);
  process.stdout.write(`${where}\n`);
  expectMedian('  first picture', pictures, most.picture, 'ms');
  expectMedian('  first lamp switched, of which 2000 ms are a fixed wait', lamps, most.lampMs, 'ms');
  expectMedian('  the lights tab, first', firstTabs, most.firstTab, 'ms');
  expectMedian('  the lights tab, again', tabs, most.tab, 'ms');
  expectMedian('  memory', [memory], most.memory, 'MB');
});
