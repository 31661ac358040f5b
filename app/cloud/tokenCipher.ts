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

/** Session token and password as the app holds them, in memory too. An empty text stays empty. */
export const encrypt = (clear: string): string => (clear ? seal(clear, tokenKey()) : '');

/** In the clear, for the app's own cloud. Empty without a session. */
export const sessionToken = (): string => unseal(AppGlobals.SKYFERN_ID, tokenKey()) ?? '';

/** For devices that speak with the cloud in the person's name. Those of a home that is not the account's get none, although the person may well be logged in. */
export const tokenForDevices = (): string => (isVisitor() || HomeKitModel.IS_HOME_KIT_MODEL ? '' : sessionToken());
