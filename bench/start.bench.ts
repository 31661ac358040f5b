/** @jest-environment ./e2e/environment.js */
import { newPerson, until } from '../e2e/app';
import { forget } from '../e2e/store';
import { homes, type SimHome } from '../sim/data/homes';
import { homeOfLamps } from './home';
import { expectAtMost, expectMedian } from './measure';
import { lampTile, memoryOf, PHONE, repeated, see, slowDown, timeOfTap, watch, type Place } from './phone';

const STARTS = 5;
/** How long the start screen stays. */
const WAIT_MS = 2000;
/** Time until the mesh has answered and the code of the other tabs is loaded. */
const SETTLED_MS = 2500;

const tab = (name: string) => `[role=tab][aria-label="${name}"]`;

const small = { home: homes[0], inHome: lampTile('Ceiling lamp'), inTab: lampTile('Floor lamp') };
const large = { home: homeOfLamps(1000, 300), inHome: lampTile('Lamp 1'), inTab: lampTile('Lamp 5') };

interface Case {
  where: string;
  home: SimHome;
  inHome: string;
  inTab: string;
  slower: number;
  isForgotten?: boolean;
  most: { picture: number; switched: number; firstTab: number; tab: number; memory: number };
}

test.each<Case>([
  { where: 'This machine', ...small, slower: 1, most: { picture: 300, switched: 2550, firstTab: 100, tab: 80, memory: 14 } },
  { where: 'A phone', ...small, slower: PHONE, most: { picture: 800, switched: 3200, firstTab: 250, tab: 200, memory: 14 } },
  { where: 'A phone, 1,000 lamps', ...large, slower: PHONE, most: { picture: 800, switched: 3200, firstTab: 300, tab: 250, memory: 17 } },
  { where: 'A phone, 1,000 lamps, empty cache', ...large, slower: PHONE, isForgotten: true, most: { picture: 800, switched: 3200, firstTab: 300, tab: 250, memory: 17 } },
])('the app opens on the home, where a lamp can be switched: $where', async ({ where, home, inHome, inTab, slower, isForgotten, most }) => {
  const person = await newPerson({ paceMs: 100, homes: [home] });
  const { page, running } = person;
  await person.comeHome();
  await watch(page);
  await slowDown(page, slower);

  /** With `known`, taps as soon as the lamp lies at that place, like a user who opens the app every day. */
  const open = async (known?: Place) => {
    if (isForgotten) await forget(person.page, home.uid);
    running.installation.log.length = 0;
    const openedAt = Date.now();
    await page.reload({ waitUntil: 'commit' });
    const place = await see(page, inHome, known);
    await page.mouse.click(place.x, place.y);
    await until(() => person.loggedRequests('bridge', 'onoffSet').length > 0, 'the lamp is switched');
    return { place, switched: Date.now() - openedAt };
  };

  const { place } = await open();
  const { results: starts, atMost } = await repeated(page, STARTS, async () => {
    const { switched } = await open(place);
    const picture = await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime);
    await page.waitForTimeout(SETTLED_MS);
    const firstTab = await timeOfTap(page, tab('Light'), inTab);
    await timeOfTap(page, tab('Home'), inHome);
    return { picture, switched, firstTab, tab: await timeOfTap(page, tab('Light'), inTab) };
  });
  const all = (name: keyof (typeof starts)[number]) => starts.map(start => start[name]);
  expectMedian(`${where}: first picture`, all('picture'), atMost(most.picture), 'ms');
  expectMedian(`${where}: first lamp switched, of which ${WAIT_MS} ms are a fixed wait`, all('switched'), atMost(most.switched, WAIT_MS), 'ms');
  expectMedian(`${where}: the lights tab for the first time`, all('firstTab'), atMost(most.firstTab), 'ms');
  expectMedian(`${where}: the lights tab again`, all('tab'), atMost(most.tab), 'ms');
  expectAtMost(`${where}: memory`, await memoryOf(page), most.memory, 'MB');
});
