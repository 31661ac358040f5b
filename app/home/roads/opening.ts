import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isLoggedIn, isProvider, isVisitor } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { lacksPermissions } from '../../core/permissions';
import { session } from '../../core/session';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { hasStoredHome } from './storedHome';

/** Where the app opens. The start, the log-in and the home tab ask here, and each does what it is told. */

export function hasSession(): boolean {
  return !isUnset(ConfigStore.getValue('phone')) && !isUnset(ConfigStore.getValue('token'));
}

/** Who is logged in lands here: a provider chooses first whose home it shall be. */
export function screenOfAccount(): 'Main' | 'LoginNoHome' {
  return isProvider() && !RemoteUtil.IS_PROVIDER_REMOTE ? 'LoginNoHome' : 'Main';
}

/** What follows the start by itself. Undefined: the person chooses one of its ways in. */
export function screenAfterStart(): 'Login' | 'Main' | 'LoginNoHome' | undefined {
  if (!hasSession()) return undefined;
  return session.hasExpired ? 'Login' : screenOfAccount();
}

/**
 * Nobody but a provider sees any other dialog of the home tab before this question is answered. Whoever has gone from
 * their account's home to another's, or to the virtual one, has answered it there, or is a provider.
 */
export function awaitsPersonalVersion(): boolean {
  const isAway = isLoggedIn() && (isDemo() || isVisitor());
  return !isProvider() && !isAway && isUnset(ConfigStore.getValue('goToHomeApp'));
}

export type HomeOpening =
  /** The screen before has led the phone into it. */
  | 'enteredHome' | 'scannedHome'
  | 'virtualHome'
  /** Its owner has let the provider in. */
  | 'customersHome'
  | 'storedHome'
  /** Nothing to open: the person chooses from a list, or has no home yet. */
  | 'networks' | 'homes' | 'noHome'
  /** The account has homes and none was opened yet: the one where the person is, once the phone may look for it. */
  | 'permissions' | 'onlyHome' | 'nearbyHome';

/** A new account's first home opens by itself. */
export function opensFirstHome(opening: HomeOpening): boolean {
  return opening === 'permissions' || opening === 'onlyHome' || opening === 'nearbyHome';
}

/** What the home tab opens on. `from` names the screen that led there. */
export function homeOpening(from = ''): HomeOpening {
  if (from === 'CreateHome') return 'enteredHome';
  if (isDemo()) return 'virtualHome';
  if (from === 'Welcome' && isVisitor()) return 'networks';
  if (from === 'ScanQR') return 'scannedHome';
  // It is unset once the home is lost.
  if ((from === 'ProjectManagement' || from === 'Project') && !isUnset(ConfigStore.getValue('homeUid'))) return 'customersHome';
  if (isProvider()) return 'homes';
  if (!AppGlobals.HOME_LIST.length) return 'noHome';
  if (hasStoredHome()) return 'storedHome';
  if (lacksPermissions()) return 'permissions';
  return AppGlobals.HOME_LIST.length > 1 ? 'nearbyHome' : 'onlyHome';
}
