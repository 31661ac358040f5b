import { awaited, Loading } from '../../core/feedback';
import type { Screen } from '../../core/Screen';

/** Places of texts in `LOADING_TIPS`. */
export const BusyTip = { PLEASE_WAIT: 0, LOGGING_IN: 3, CREATING: 6 } as const;

/** So long a request waits for its answer. */
export const ANSWER_MS = 20_000;

/** Ends the sign that the answer is still to come. */
const signs = new WeakMap<Screen<object>, () => void>();

const SLOT = 'busy';

/** Covers the app until `hideBusy`, but no longer than the time given: then the person may go on, and sees that an answer is still awaited. */
export function showBusy(page: Screen<object>, tip: number, longestMs = 10_000): void {
  endSign(page);
  Loading.show(tip);
  page.after(SLOT, longestMs, () => {
    Loading.hidden();
    void awaited(new Promise<void>(resolve => signs.set(page, resolve)));
  });
  page.endWith(() => hideBusy(page));
}

/** A second press, before the overlay covers the button, begins nothing. */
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
