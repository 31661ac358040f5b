import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID, isDemo } from '../../core/conditions';
import { settings } from '../../core/settings';
import { sessionToken } from '../tokenCipher';

export const originOf = (address: string): string => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase() ?? '';

export const isLogin = (address: string): boolean => address === `${AppGlobals.BASE_URL}api/login/v2`;

export const isLogOut = (address: string): boolean => address === `${AppGlobals.BASE_URL}v3/login/logout`;

/** True for the services that get the session token. */
export function isCloud(address: string): boolean {
  const { baseUrl, baseUrlNew, baseUrlNewV5, catalogueUrl } = settings;
  return [AppGlobals.BASE_URL, baseUrl, baseUrlNew, baseUrlNewV5, catalogueUrl].some(base => originOf(base) === originOf(address));
}

/** True for the services that show whether the account can be reached. The catalogue is none of them, even on the same host. */
export function isAccountService(address: string): boolean {
  const { baseUrl, catalogueUrl } = settings;
  return isCloud(address) && (!address.startsWith(catalogueUrl) || baseUrl.startsWith(catalogueUrl));
}

/** Built for each attempt. A gateway or a public service never gets the session token. */
export function headersFor(address: string): Record<string, string> {
  const headers = { 'Content-Type': 'application/json;charset=UTF-8' };
  return isCloud(address) && !isLogin(address) ? { ...headers, 'Skyfern-Id': sessionToken() } : headers;
}

/** The address at which a LAN gateway is reached, as its usual port may be mapped to another one. Some callers leave out "//". */
export function reachable(address: string): string {
  if (isCloud(address)) return address;
  return address.replace(/^(https?:)\/*([^/:]+:)(\d+)/i, (_, scheme, host, port) => `${scheme}//${host}${settings.lanPorts[port] ?? port}`);
}

/** Log-in, account, invitations, share codes, and the lists and numbers that belong to no home yet. */
const WITHOUT_HOME = new RegExp(
  [
    '/api/(login|customer|user|homeUserInvite|v1/captchas)/',
    '/v3/(login|customer|user|homeShareConfig/)',
    '/api/home(User)?/v1$',
    '/api-home/v5/homes$',
    '/home-api/v1/meshId$',
  ].join('|'),
);

const isPublic = (address: string): boolean =>
  [settings.catalogueUrl, settings.geocodingUrl].some(base => base !== '' && address.startsWith(base));

/**
 * True for requests that must not be sent. The virtual experience has no home on a server and no gateway, but a request may name the
 * real home (`home`) that the user opens from there. A visitor's home has no uid, and the server would answer that the session
 * has expired.
 */
export function mustNotBeSent(address: string, home = /[?&]homeUid=([^&]+)/.exec(address)?.[1]): boolean {
  if (home === '') return true;
  if (!isDemo()) return false;
  if (home !== undefined) return home === DEMO_HOME_UID;
  return !isPublic(address) && !WITHOUT_HOME.test(address.split('?')[0]);
}

/** Joins with exactly one slash. */
export function joinAddress(base: string, path: string): string {
  return `${base.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`;
}
