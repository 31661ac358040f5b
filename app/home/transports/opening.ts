import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isLoggedIn, isProvider, isVisitor } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { lacksPermissions } from '../../core/permissions';
import { session } from '../../core/session';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasStoredHome } from './storedHome';

/** Decides where the app opens. The start screen, the log-in and the home tab use these functions. */

export function hasSession(): boolean {
  return !isUnset(ConfigStore.getValue('phone')) && !isUnset(ConfigStore.getValue('token'));
}

/** The screen after log-in. Providers first choose whose home to open. */
export function screenOfAccount(): 'Main' | 'LoginNoHome' {
  return isProvider() && !RemoteUtil.IS_PROVIDER_REMOTE ? 'LoginNoHome' : 'Main';
}

/** The screen that follows the start automatically. If undefined, the user makes a choice on the start screen. */
export function screenAfterStart(): 'Login' | 'Main' | 'LoginNoHome' | undefined {
  if (!hasSession()) return undefined;
  return session.hasExpired ? 'Login' : screenOfAccount();
}

/**
 * True until the question about the personal version is answered; no other dialog of the home tab opens before. Providers aren't
 * asked. Users with an account who are in a visited or demo home have answered it before, or are providers.
 */
export function awaitsPersonalVersion(): boolean {
  const isAway = isLoggedIn() && (isDemo() || isVisitor());
  return !isProvider() && !isAway && isUnset(ConfigStore.getValue('goToHomeApp'));
}

export type HomeOpening =
  /** The previous screen has already led the phone into the home. */
  | 'enteredHome' | 'scannedHome'
  | 'virtualHome'
  /** The owner has given the provider access. */
  | 'customersHome'
  | 'storedHome'
  /** Nothing to open: the user chooses from a list, or has no home yet. */
  | 'networks' | 'homes' | 'noHome'
  /** The account has homes, but none was opened yet. Opens the one where the user is, once the phone may search for it. */
  | 'permissions' | 'onlyHome' | 'nearbyHome';

/** Whether a new account's first home opens automatically. */
export function opensFirstHome(opening: HomeOpening): boolean {
  return opening === 'permissions' || opening === 'onlyHome' || opening === 'nearbyHome';
}

/** What the home tab opens on. `from` names the screen that led there. */
export function homeOpening(from = ''): HomeOpening {
  if (from === 'CreateHome') return 'enteredHome';
  if (isDemo()) return 'virtualHome';
  if (from === 'Welcome' && isVisitor()) return 'networks';
  if (from === 'ScanQR') return 'scannedHome';
  // `homeUid` is unset once the home is lost.
  if ((from === 'ProjectManagement' || from === 'Project') && !isUnset(ConfigStore.getValue('homeUid'))) return 'customersHome';
  if (isProvider()) return 'homes';
  if (!AppGlobals.HOME_LIST.length) return 'noHome';
  if (hasStoredHome()) return 'storedHome';
  if (lacksPermissions()) return 'permissions';
  return AppGlobals.HOME_LIST.length > 1 ? 'nearbyHome' : 'onlyHome';
}
