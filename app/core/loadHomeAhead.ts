import { CommonActions } from '@react-navigation/native';
import { navigation } from './navigation';
import { loadAhead } from './RouteView';
import type { Screen } from './Screen';

/** A delay, so that requests that the user waits for go first. */
const AHEAD_MS = 400;

const loadHome = async () => (await Promise.all([loadAhead('Main'), loadAhead('Page1')])).every(Boolean);

/** Loads the code of the home while the user still looks at the screen before it. */
export function loadHomeAhead(page: Screen<object>): void {
  page.after('ahead', AHEAD_MS, () => void loadHome());
}

/** Also renders the home, behind this screen. Its logic doesn't start before it is opened. */
export function drawHomeAhead(page: Screen<object>): void {
  page.after('ahead', AHEAD_MS, async () => {
    if (await loadHome() && page.isFocused && navigation.isReady()) navigation.dispatch(CommonActions.preload('Main'));
  });
}
