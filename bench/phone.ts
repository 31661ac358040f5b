import type { Page } from 'playwright-core';
import { medianOf } from './measure';

/** How much slower a phone's processor is than this machine's. */
export const PHONE = 6;
let slower = 1;

/** The browser holds back the page's own work; the network and the simulated installation keep their pace. */
export async function slowDown(page: Page, times = PHONE): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: times });
  slower = times;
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

/** Milliseconds of a fixed piece of work in the page, of the kinds that the app has: a list is drawn, and a document read. */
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

/** The same on the machine for which the limits are written. */
const USUAL_MS = 17;

/**
 * Measures so many times. `atMost` gives a limit the time by which the fixed piece of work took longer meanwhile, be it that this
 * machine is slower or that it has other work; `fixedMs` of it are a wait that no machine draws out.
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
