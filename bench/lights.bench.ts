/** @jest-environment ./e2e/environment.js */
import type { Page } from 'playwright-core';
import { newPerson, type Person } from '../e2e/app';
import { homeOfLamps } from './home';
import { expectAtMost, expectMedian } from './measure';
import { lampTile, longestFrame, repeated, slowDown, timeOfTap, watch } from './phone';

const LAMPS = 1000;
const IN_ROOM = 300;

/** Time for the lamps to report, and to answer one more request. */
const REPORTS_MS = 2000;

interface Fiber {
  memoizedProps?: { tile?: { name: string } };
  child?: Fiber;
  sibling?: Fiber;
}

/**
 * Returns the names of the tiles that were rendered since the last call.
 * Runs in the page, so its code must not need helper functions from the compiler.
 */
const renderedTiles = (page: Page) => page.evaluate(() => {
  const memory = window as unknown as { drawn?: Map<string, unknown> };
  const before = memory.drawn;
  const drawn = (memory.drawn = new Map<string, unknown>());
  const visit = (fiber: Fiber | undefined) => {
    for (let at = fiber; at; at = at.sibling) {
      if (at.memoizedProps?.tile) drawn.set(at.memoizedProps.tile.name, at.child?.memoizedProps);
      visit(at.child);
    }
  };
  const root = document.getElementById('root') as unknown as Record<string, { stateNode: { current: Fiber } }>;
  visit(root[Object.keys(root).find(key => key.startsWith('__reactContainer'))!].stateNode.current);
  return Array.from(drawn.keys()).filter(name => before?.get(name) !== drawn.get(name));
});

async function scroll({ page }: Person, deltaY: number): Promise<void> {
  await page.mouse.move(150, 500);
  for (let i = 0; i < 100; i++) {
    await page.mouse.wheel(0, deltaY);
    await page.waitForTimeout(16);
  }
}

test('the lights tab of a large home reacts quickly to taps and scrolling', async () => {
  const home = homeOfLamps(LAMPS, IN_ROOM);
  const person = await newPerson({ homes: [home] });
  await watch(person.page);
  await person.comeHome();
  await person.tap('Light', 'tab');
  await person.find('Lamp 1', 'switch').waitFor();
  await person.page.waitForTimeout(REPORTS_MS);
  await slowDown(person.page);

  const taps = await repeated(person.page, 12, async () => {
    const lamp = lampTile('Lamp 3');
    const isLit = await person.page.locator(lamp).last().getAttribute('aria-checked') === 'true';
    const ms = await timeOfTap(person.page, lamp, `${lamp}[aria-checked=${!isLit}]`, true);
    await person.page.waitForTimeout(300);
    return ms;
  });
  await person.page.waitForTimeout(REPORTS_MS);
  expectMedian(`On a phone a tap on one of ${LAMPS} lamps is visible after`, taps.results, taps.atMost(100), 'ms');

  const { btAddr } = home.meshes[0].devices.find(({ name }) => name === 'Lamp 3')!;
  const [unit] = person.running.world.device(btAddr).units;
  if (!unit.isOn) await person.tap('Lamp 3', 'switch');
  await person.page.waitForTimeout(REPORTS_MS);
  await renderedTiles(person.page);
  unit.changeByHand({ level: 20_000 });
  await person.page.waitForTimeout(REPORTS_MS);
  const redrawn = await renderedTiles(person.page);
  expectAtMost('Tiles that the report of one lamp draws anew', redrawn.length, 1, redrawn.join(', '));
  expect(redrawn).toEqual(['Lamp 3']);

  let deltaY = -100;
  const frames = await repeated(person.page, 4, () => longestFrame(person.page, () => scroll(person, (deltaY = -deltaY))));
  expectMedian(`On a phone the longest frame while a room of ${IN_ROOM} tiles scrolls`, frames.results, frames.atMost(150), 'ms');
});
