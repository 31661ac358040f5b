import { Loading, withProgress } from '../../core/feedback';
import type { Screen } from '../../core/Screen';

/** Indices into `LOADING_TIPS`. */
export const BusyTip = { PLEASE_WAIT: 0, LOGGING_IN: 3, CREATING: 6 } as const;

/** Timeout of a request to the server. */
export const ANSWER_MS = 20_000;

/** For each page, the function that ends its sign of a pending answer. */
const signs = new WeakMap<Screen<object>, () => void>();

const SLOT = 'busy';

/** Covers the app until `hideBusy`, at most for `longestMs`. After that the user can go on, and a sign shows that an answer is pending. */
export function showBusy(page: Screen<object>, tip: number, longestMs = 10_000): void {
  endSign(page);
  Loading.show(tip);
  page.after(SLOT, longestMs, () => {
    Loading.hidden();
    void withProgress(new Promise<void>(resolve => signs.set(page, resolve)));
  });
  page.addCleanup(() => hideBusy(page));
}

/** Check this before a request: the button may be pressed again before the overlay covers it. */
export const isBusy = (page: Screen<object>): boolean => page.isPending(SLOT);

export function hideBusy(page: Screen<object>): void {
  endSign(page);
  if (!page.isPending(SLOT)) return;
  page.cancel(SLOT);
  Loading.hidden();
}

function endSign(page: Screen<object>): void {
  signs.get(page)?.();
  signs.delete(page);
}
