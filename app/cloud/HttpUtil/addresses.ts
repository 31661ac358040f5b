import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID, isDemo } from '../../core/conditions';
import { settings } from '../../core/settings';
import { sessionToken } from '../tokenCipher';

const originOf = (address: string): string => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase() ?? '';

export const isLogin = (address: string): boolean => address === `${AppGlobals.BASE_URL}api/login/v2`;

/** The services that the session token is for. */
export function isCloud(address: string): boolean {
  const { baseUrl, baseUrlNew, baseUrlNewV5, catalogueUrl } = settings;
  return [AppGlobals.BASE_URL, baseUrl, baseUrlNew, baseUrlNewV5, catalogueUrl].some(base => originOf(base) === originOf(address));
}

/** Only these tell whether the account can be reached. The catalogue may stand below the same host. */
export function isAccountService(address: string): boolean {
  const { baseUrl, catalogueUrl } = settings;
  return isCloud(address) && (!address.startsWith(catalogueUrl) || baseUrl.startsWith(catalogueUrl));
}

/** Built anew for each attempt: a gateway or a public service never sees the session token. */
export function headersFor(address: string): Record<string, string> {
  const headers = { 'Content-Type': 'application/json;charset=UTF-8' };
  return isCloud(address) && !isLogin(address) ? { ...headers, 'Skyfern-Id': sessionToken() } : headers;
}

/** Where a gateway of the LAN is asked: its usual port may stand behind another one. Some callers leave out "//". */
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
 * The virtual experience has no home on a server and no gateway: its requests stay in the phone. `home` is the one
 * that a request names, as for the meshes of the real home that a person goes to from there. That of a visitor has no
 * uid; the server would take each such request for one of an expired session.
 */
export function isForNoHome(address: string, home = /[?&]homeUid=([^&]+)/.exec(address)?.[1]): boolean {
  if (home === '') return true;
  if (!isDemo()) return false;
  if (home !== undefined) return home === DEMO_HOME_UID;
  return !isPublic(address) && !WITHOUT_HOME.test(address.split('?')[0]);
}

/** Joins with exactly one slash. */
export function joinAddress(base: string, path: string): string {
  return `${base.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`;
}
