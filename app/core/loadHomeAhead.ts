import { CommonActions } from '@react-navigation/native';
import { navigation } from './navigation';
import { loadAhead } from './RouteView';
import type { Screen } from './Screen';

/** The requests that the person waits for go first. */
const AHEAD_MS = 400;

const loadHome = async () => (await Promise.all([loadAhead('Main'), loadAhead('Page1')])).every(Boolean);

/** Gets the home's code while the person still looks at the screen before it. */
export function loadHomeAhead(page: Screen<object>): void {
  page.after('ahead', AHEAD_MS, () => void loadHome());
}

/** Draws the home, too, behind this screen. It begins when it is opened; until then it only stands there. */
export function drawHomeAhead(page: Screen<object>): void {
  page.after('ahead', AHEAD_MS, async () => {
    if (await loadHome() && page.isFocused && navigation.isReady()) navigation.dispatch(CommonActions.preload('Main'));
  });
}
