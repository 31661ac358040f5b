import { AppState } from 'react-native';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor, isLoggedIn } from '../../../core/conditions';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { isAndroid } from '../../../platform/os';
import type { Welcome } from './Welcome';

const SPLASH_MS = 1000;

/** Refreshes what may have changed while the app was in the background. */
export class Foreground {
  private wasAway = false;

  constructor(private readonly page: Welcome) {}

  listen(): void {
    const subscription = AppState.addEventListener('change', state => {
      if (state === 'background') {
        this.wasAway = true;
        AppGlobals.NEXT_APP_STATE = 'background';
      } else if (state === 'active') {
        AppGlobals.NEXT_APP_STATE = 'active';
        if (this.wasAway) this.returned();
        this.wasAway = false;
      }
    });
    this.page.addCleanup(() => subscription.remove());
  }

  private returned(): void {
    const hasAccount = isLoggedIn() && !isVisitor();
    // A QR scan with the camera doesn't count as being in the background, and the virtual home knows no other homes.
    if (!hasAccount || PingUtil.SCAN_QR_BY_BACK || isDemo()) return;
    void this.page.transports.refresh();
    if (!isAndroid) return;
    this.page.setState({ isSplash: true });
    this.page.after('foreground', SPLASH_MS, () => this.page.leave());
  }
}
