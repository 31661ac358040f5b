import type { Navigator } from '../../core/Screen';
import { leaveAccount } from '../../home/roads/leaveAccount';

/** Nothing of the account is left, and no screen of it lies below the log-in. */
export function leaveToLogin(navigation: Navigator): void {
  leaveAccount();
  navigation.popToTop();
  navigation.navigate('Login');
}
