import type { Page } from 'playwright-core';
import { medianOf } from './measure';

/** How much slower a phone's processor is than this machine's. */
export const PHONE = 6;
let slower = 1;

/** Slows down the page's own work. The network and the simulated installation keep their speed. */
export async function slowDown(page: Page, times = PHONE): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: times });
  slower = times;
}

/** Returns the memory that the app uses, in MB, after garbage collection. */
export async function memoryOf(page: Page): Promise<number> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('HeapProfiler.collectGarbage');
  const { usedSize } = await browser.send('Runtime.getHeapUsage');
  return usedSize / 1e6;
}

export const lampTile = (name: string) => `[role=switch][aria-label="${name}"]`;

export interface Place {
  x: number;
  y: number;
}

interface Finder {
  see(selector: string, known?: Place): Promise<Place>;
}

/** Runs in the page, so its code must not need helper functions from the compiler. */
function installFinder(): void {
  const eye: Finder = {
    see: (selector, known) => new Promise(resolve => {
      let last = '';
      const look = () => {
        const element = Array.from(document.querySelectorAll(selector)).find(({ clientWidth }) => clientWidth > 0);
        if (element) {
          const { left, top, width, height } = element.getBoundingClientRect();
          const place = known || { x: left + width / 2, y: top + height / 2 };
          const now = `${Math.round(left)} ${Math.round(top)}`;
          const isThere = element.contains(document.elementFromPoint(place.x, place.y));
          if (isThere && (known || now === last)) return resolve(place);
          last = now;
        }
        requestAnimationFrame(look);
      };
      look();
    }),
  };
  Object.assign(window, { eye });
}

/** To be called before the page is opened. */
export const watch = (page: Page) => page.addInitScript(installFinder);

/** Waits until the element no longer moves and can be touched. With `known`, only waits until it lies at that place. */
export const see = (page: Page, selector: string, known?: Place): Promise<Place> =>
  page.evaluate(wanted => (window as unknown as { eye: Finder }).eye.see(wanted.selector, wanted.known), { selector, known });

/**
 * Returns the time in ms from the release of the finger on `tapped` until the frame that contains `shown`. `isUnderFinger`: `shown`
 * appears at the place of the tap. Searching for its place would take one more frame.
 */
export async function timeOfTap(page: Page, tapped: string, shown: string, isUnderFinger = false): Promise<number> {
  const { x, y } = await see(page, tapped);
  await page.evaluate(({ selector, known }) => {
    const time = new Promise<number>(resolve => {
      window.addEventListener('pointerup', ({ timeStamp }) => {
        void (window as unknown as { eye: Finder }).eye.see(selector, known).then(() => setTimeout(() => resolve(performance.now() - timeStamp)));
      }, { once: true, capture: true });
    });
    Object.assign(window, { time });
  }, { selector: shown, known: isUnderFinger ? { x, y } : undefined });
  await page.mouse.click(x, y);
  return page.evaluate(() => (window as unknown as { time: Promise<number> }).time);
}

/** Returns the time in ms for a fixed workload that resembles the app's: it renders a list, and parses a document. */
const yardstick = (page: Page) => page.evaluate(() => {
  const start = performance.now();
  const list = document.createElement('div');
  for (let i = 0; i < 1000; i++) list.appendChild(document.createElement('div')).innerHTML = `<span>Lamp ${i}</span><b>${i % 100} %</b>`;
  document.body.appendChild(list);
  const height = list.offsetHeight;
  list.remove();
  const text = JSON.stringify(Array.from({ length: 5000 }, (_, i) => ({ name: `Lamp ${i}`, level: i % 100, height })));
  for (let i = 0; i < 4; i++) JSON.parse(text);
  return performance.now() - start;
});

/** Time of `yardstick` on the machine for which the limits were chosen. */
const USUAL_MS = 17;

/**
 * Measures `times` times. `atMost` raises a limit by the factor by which `yardstick` took longer meanwhile, as this machine may be
 * slower, or busy. `fixedMs` is the part of the limit that is a mere wait, and isn't raised.
 */
export async function repeated<Result>(page: Page, times: number, run: () => Promise<Result>) {
  const results: Result[] = [];
  const work: number[] = [];
  for (let i = 0; i < times; i++) {
    results.push(await run());
    for (let turn = 0; turn < 5; turn++) work.push(await yardstick(page));
  }
  const slowness = Math.max(1, medianOf(work) / (USUAL_MS * slower));
  return { results, atMost: (ms: number, fixedMs = 0) => Math.round(fixedMs + (ms - fixedMs) * slowness) };
}

/** The longest time between two frames while a finger moves. */
export async function longestFrame(page: Page, move: () => Promise<void>): Promise<number> {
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
  await move();
  return page.evaluate(() => {
    const memory = window as unknown as { longest: number; watch: number };
    cancelAnimationFrame(memory.watch);
    return memory.longest;
  });
}
