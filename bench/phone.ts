import type { Page } from 'playwright-core';
import { medianOf } from './measure';

/** How much slower a phone's processor is than this machine's. */
export const PHONE = 6;

/** The browser holds back the page's own work; the network and the simulated installation keep their pace. */
export async function slowDown(page: Page, times = PHONE): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: times });
}

/** Megabytes that the app holds, without what only waits to be cleared up. */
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

interface Eye {
  see(selector: string, known?: Place): Promise<Place>;
}

/** Runs in the page, where the helpers of newer syntax are not at hand. */
function openEye(): void {
  const eye: Eye = {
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
export const watch = (page: Page) => page.addInitScript(openEye);

/** Waits until it stands still where a finger can touch it, or, when that place is known, until it lies there. */
export const see = (page: Page, selector: string, known?: Place): Promise<Place> =>
  page.evaluate(wanted => (window as unknown as { eye: Eye }).eye.see(wanted.selector, wanted.known), { selector, known });

/**
 * Milliseconds from the finger's release on one thing until the frame that shows another. What lies under the finger itself
 * (`isUnderFinger`) has no place to find, for which the eye would wait a frame more.
 */
export async function timeOfTap(page: Page, tapped: string, shown: string, isUnderFinger = false): Promise<number> {
  const { x, y } = await see(page, tapped);
  await page.evaluate(({ selector, known }) => {
    const time = new Promise<number>(resolve => {
      window.addEventListener('pointerup', ({ timeStamp }) => {
        void (window as unknown as { eye: Eye }).eye.see(selector, known).then(() => setTimeout(() => resolve(performance.now() - timeStamp)));
      }, { once: true, capture: true });
    });
    Object.assign(window, { time });
  }, { selector: shown, known: isUnderFinger ? { x, y } : undefined });
  await page.mouse.click(x, y);
  return page.evaluate(() => (window as unknown as { time: Promise<number> }).time);
}

/** Milliseconds of a fixed piece of work in the page, which other work on the machine draws out. */
const yardstick = (page: Page) => page.evaluate(() => {
  const start = performance.now();
  for (let i = 0, sum = 0; i < 2e6; i++) sum += Math.sqrt(i + sum);
  return performance.now() - start;
});

const DRAWN_OUT = 1.25;
const PAUSE_MS = 250;
const PAUSES = 20;

/** Measures so many times, and leaves out what other work on the machine has disturbed, unless that goes on and on. */
export async function inCalm<Result>(page: Page, times: number, run: () => Promise<Result>): Promise<Result[]> {
  const usual: number[] = [];
  const isCalm = async () => {
    const ms = await yardstick(page);
    usual.push(ms);
    return ms < medianOf(usual) * DRAWN_OUT;
  };
  for (let i = 0; i < 9; i++) await isCalm();

  const results: Result[] = [];
  for (let attempt = 1; results.length < times; attempt++) {
    for (let pause = 0; pause < PAUSES && !(await isCalm()); pause++) await page.waitForTimeout(PAUSE_MS);
    const result = await run();
    if ((await isCalm()) || attempt > times) results.push(result);
  }
  return results;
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
