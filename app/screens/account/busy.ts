import { Loading } from '../../core/feedback';
import type { Screen } from '../../core/Screen';

/** Places of texts in `LOADING_TIPS`. */
export const BusyTip = { PLEASE_WAIT: 0, LOGGING_IN: 3 } as const;

/** So long a request waits for its answer. */
export const ANSWER_MS = 20_000;

const SLOT = 'busy';

/** Covers the app until `hideBusy`, but no longer than the screen stays open or the time given. */
export function showBusy(page: Screen<object>, tip: number, longestMs = 10_000): void {
  Loading.show(tip);
  page.after(SLOT, longestMs, () => Loading.hidden());
  page.endWith(() => hideBusy(page));
}

/** A second press, before the overlay covers the button, begins nothing. */
export const isBusy = (page: Screen<object>): boolean => page.isPending(SLOT);

export function hideBusy(page: Screen<object>): void {
  if (!page.isPending(SLOT)) return;
  page.cancel(SLOT);
  Loading.hidden();
}
