import { utf8ToBytes } from '@noble/ciphers/utils';
import { AppGlobals } from '../core/AppGlobals';
import { seal, unseal } from '../core/cipher';
import { isVisitor } from '../core/conditions';
import { HomeKitModel } from '../core/homeKitModel';
import { settings } from '../core/settings';

function tokenKey(): Uint8Array {
  const given = utf8ToBytes(settings.storeKey);
  return Uint8Array.from({ length: 32 }, (_, i) => given[i % given.length]);
}

/** Encrypts the session token and the password, which are encrypted in memory too. An empty text stays empty. */
export const encrypt = (clear: string): string => (clear ? seal(clear, tokenKey()) : '');

/** The decrypted session token, for the app's own cloud only. Empty without a session. */
export const sessionToken = (): string => unseal(AppGlobals.SKYFERN_ID, tokenKey()) ?? '';

/**
 * The session token for devices that access the cloud on the user's behalf. Empty in a home that is not the account's, even if the
 * user is logged in.
 */
export const tokenForDevices = (): string => (isVisitor() || HomeKitModel.IS_HOME_KIT_MODEL ? '' : sessionToken());
