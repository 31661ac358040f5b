/** @jest-environment node */
import type { Page } from 'playwright-core';
import { comeHome, type Person } from '../e2e/app';
import { homeOfLamps } from './home';
import { expectAtMost, medianOf } from './measure';

const LAMPS = 1000;
const IN_ROOM = 300;

/** Until lamps have reported, been asked once more and answered. */
const REPORTS_MS = 2000;

/** Milliseconds from the finger's release until the frame that shows the lamp switched. */
async function timeOfTap({ page }: Person, name: string): Promise<number> {
  const lamp = page.getByRole('switch', { name, exact: true });
  await lamp.evaluate(tile => {
    const shown = new Promise<number>(resolve => {
      let releasedAt = 0;
      window.addEventListener('pointerup', event => (releasedAt = event.timeStamp), { once: true, capture: true });
      const changes = new MutationObserver(() => {
        changes.disconnect();
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - releasedAt)));
      });
      changes.observe(tile, { attributes: true, attributeFilter: ['aria-checked'] });
    });
    Object.assign(window, { shown });
  });
  await lamp.click();
  return page.evaluate(() => (window as unknown as { shown: Promise<number> }).shown);
}

interface Fiber {
  memoizedProps?: { tile?: { name: string } };
  child?: Fiber;
  sibling?: Fiber;
}

/**
 * Remembers what each tile was last drawn from; answers the names of those that were drawn anew since.
 * Runs in the page, where the helpers of newer syntax are not at hand.
 */
const drawnAnew = (page: Page) => page.evaluate(() => {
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

/** The longest time between two frames while a finger scrolls. */
async function longestFrame({ page }: Person, deltaY: number): Promise<number> {
  await page.evaluate(() => {
    const memory = window as unknown as { longest: number; last: number; watch: number };
    Object.assign(memory, { longest: 0, last: performance.now() });
    const watch = (now: number) => {
      memory.longest = Math.max(memory.longest, now - memory.last);
      memory.last = now;
      memory.watch = requestAnimationFrame(watch);
    };
    memory.watch = requestAnimationFrame(watch);
  });
  await page.mouse.move(150, 500);
  for (let i = 0; i < 100; i++) {
    await page.mouse.wheel(0, deltaY);
    await page.waitForTimeout(16);
  }
  return page.evaluate(() => {
    const memory = window as unknown as { longest: number; watch: number };
    cancelAnimationFrame(memory.watch);
    return memory.longest;
  });
}

test('the lights tab of a large home answers the finger', async () => {
  const home = homeOfLamps(LAMPS, IN_ROOM);
  const person = await comeHome({ homes: [home] });
  await person.tap('Light', 'tab');
  await person.find('Lamp 1', 'switch').waitFor();
  await person.page.waitForTimeout(REPORTS_MS);

  const taps: number[] = [];
  for (let i = 0; i < 12; i++) {
    taps.push(await timeOfTap(person, `Lamp ${1 + (i % 4)}`));
    await person.page.waitForTimeout(300);
  }
  await person.page.waitForTimeout(REPORTS_MS);
  expectAtMost(`A tap on one of ${LAMPS} lamps is visible after`, Math.max(...taps), 100, 'ms');

  await drawnAnew(person.page);
  const { btAddr } = home.meshes[0].devices.find(({ name }) => name === 'Lamp 3')!;
  person.running.world.device(btAddr).units[0].changeByHand({ level: 20_000 });
  await person.page.waitForTimeout(REPORTS_MS);
  const redrawn = await drawnAnew(person.page);
  expectAtMost('Tiles that the report of one lamp draws anew', redrawn.length, 1, redrawn.join(', '));
  expect(redrawn).toEqual(['Lamp 3']);

  const frames = [await longestFrame(person, 100), await longestFrame(person, 100), await longestFrame(person, -150)];
  expectAtMost(`The longest frame while a room of ${IN_ROOM} tiles scrolls`, medianOf(frames), 50, 'ms');
});
