import type { RouteName } from './routes';
import { loadAhead } from './RouteView';
import type { Screen } from './Screen';

const HOME_SCREENS: readonly RouteName[] = ['Main', 'Page1'];
/** The requests that the person waits for go first. */
const LOAD_AHEAD_MS = 400;

/** Gets the home's code while the person still looks at the screen before it. */
export function loadHomeAhead(page: Screen<object>): void {
  page.after('loadAhead', LOAD_AHEAD_MS, () => HOME_SCREENS.forEach(loadAhead));
}
