import type { Page } from 'playwright-core';

/** A phone's processor, seen from the machine that measures. */
export const PHONE_IS_SLOWER = 6;

export async function slowDown(page: Page, times: number): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: times });
}

/** Megabytes that the app holds, without what is only waiting to be cleared up. */
export async function memoryOf(page: Page): Promise<number> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('HeapProfiler.collectGarbage');
  const { usedSize } = await browser.send('Runtime.getHeapUsage');
  await browser.detach();
  return usedSize / 1e6;
}

interface Place {
  x: number;
  y: number;
}

interface Finger {
  /** The middle of what bears this name, once it is in the window and, unless it may move, stands still. */
  find(name: string, mayMove?: Place): Promise<Place>;
}

/** Runs in the page, where the helpers of newer syntax are not at hand. */
function watchPage(): void {
  const finger: Finger = {
    find: (name, mayMove) => new Promise(resolve => {
      let last = '';
      const look = () => {
        const shown = Array.from(document.querySelectorAll(`[aria-label="${name}"]`)).find(element => element.clientWidth > 0);
        if (shown) {
          const { left, top, width, height } = shown.getBoundingClientRect();
          const place = mayMove || { x: left + width / 2, y: top + height / 2 };
          const isThere = shown.contains(document.elementFromPoint(place.x, place.y));
          const now = `${Math.round(left)} ${Math.round(top)}`;
          if (isThere && (mayMove || now === last)) return resolve(place);
          last = now;
        }
        requestAnimationFrame(look);
      };
      look();
    }),
  };
  Object.assign(window, { finger });
}

export const giveFinger = (page: Page) => page.addInitScript(watchPage);

/** Waits until the finger can touch it; a place that is known is touched as soon as it lies there. */
export const findBy = (page: Page, name: string, known?: Place): Promise<Place> =>
  page.evaluate(({ name: wanted, known: place }) => (window as unknown as { finger: Finger }).finger.find(wanted, place), { name, known });

/** Milliseconds from the finger's release on one thing until the frame that shows another. */
export async function timeOfTap(page: Page, tapped: string, shown: string): Promise<number> {
  const { x, y } = await findBy(page, tapped);
  await page.evaluate(name => {
    const time = new Promise<number>(resolve => {
      window.addEventListener('pointerup', ({ timeStamp }) => {
        void (window as unknown as { finger: Finger }).finger.find(name).then(() => setTimeout(() => resolve(performance.now() - timeStamp)));
      }, { once: true, capture: true });
    });
    Object.assign(window, { time });
  }, shown);
  await page.mouse.click(x, y);
  return page.evaluate(() => (window as unknown as { time: Promise<number> }).time);
}
