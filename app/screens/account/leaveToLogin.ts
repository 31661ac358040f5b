import { accountRequests } from '../../cloud/account/accountRequests';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import type { Navigator, Screen } from '../../core/Screen';
import { sameSession } from '../../core/session';
import { leaveAccount } from '../../home/roads/leaveAccount';
import { BusyTip, hideBusy, showBusy } from './busy';

/** Nothing of the account is left, and no screen of it lies below the log-in. */
export function leaveToLogin(navigation: Navigator): void {
  leaveAccount();
  navigation.popToTop();
  navigation.navigate('Login');
}

/** The session ends on the server first; a refusal leaves the person logged in. The other look asks nobody. */
export async function logOut(page: Screen<object>): Promise<void> {
  const isSameSession = sameSession();
  showBusy(page, BusyTip.PLEASE_WAIT);
  const error = AppGlobals.IS_THEME_IMAGE_LOCAL ? await accountRequests.logOut() : undefined;
  hideBusy(page);
  if (!isSameSession()) return;
  if (error !== undefined) return toastShort(error);
  leaveToLogin(page.navigation);
}
