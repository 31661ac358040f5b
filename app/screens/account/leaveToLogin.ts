import { accountRequests } from '../../cloud/account/accountRequests';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import type { Navigator, Screen } from '../../core/Screen';
import { sameSessionCheck } from '../../core/session';
import { leaveAccount } from '../../home/transports/leaveAccount';
import { BusyTip, hideBusy, showBusy } from './busy';

/** Removes the account's data and closes its screens, so that none lies below the log-in. */
export function leaveToLogin(navigation: Navigator): void {
  leaveAccount();
  navigation.popToTop();
  navigation.navigate('Login');
}

/** Ends the session on the server first; if that fails, the user stays logged in. A downloaded theme sends no request. */
export async function logOut(page: Screen<object>): Promise<void> {
  const isSameSession = sameSessionCheck();
  showBusy(page, BusyTip.PLEASE_WAIT);
  const error = AppGlobals.IS_THEME_IMAGE_LOCAL ? await accountRequests.logOut() : undefined;
  hideBusy(page);
  if (!isSameSession()) return;
  if (error !== undefined) return toastShort(error);
  leaveToLogin(page.navigation);
}

/** For a service provider's own page, which can be left without the server. */
export function logOutAtOnce(navigation: Navigator): void {
  accountRequests.endSession();
  leaveToLogin(navigation);
}
