import { Loading } from '../../core/feedback';
import type { Screen } from '../../core/Screen';

const TIP = 3;
const SLOT = 'loggingIn';

/** Shows "logging in" until `hideLoggingIn`, but no longer than the screen stays open or the time given. */
export function showLoggingIn(page: Screen<object>, longestMs = 10_000): void {
  Loading.show(TIP);
  page.after(SLOT, longestMs, () => Loading.hidden());
  page.endWith(() => hideLoggingIn(page));
}

/** A second press, before the overlay covers the button, begins nothing. */
export const isLoggingIn = (page: Screen<object>): boolean => page.isPending(SLOT);

export function hideLoggingIn(page: Screen<object>): void {
  if (!page.isPending(SLOT)) return;
  page.cancel(SLOT);
  Loading.hidden();
}
