import { AppGlobals } from '../core/AppGlobals';
import type { Screen } from '../core/Screen';

/** For a page of this home's things: those of the next home have the same numbers. */
export function closeWithHome(page: Screen<object>): void {
  const home = AppGlobals.UUID;
  // Without asking whether to leave, as "back" does.
  page.on('create', () => void (AppGlobals.UUID === home || page.navigation.pop(1)));
}
