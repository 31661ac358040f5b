import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isLoggedIn } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { LoadingKind } from '../../core/LoadingKind';
import { sameSessionCheck, session } from '../../core/session';
import type { Shape } from '../../core/shape';
import { network } from '../../platform/network';
import { encrypt } from '../tokenCipher';
import { isAccountService, isCloud, isLogin, mustNotBeSent } from './addresses';
import { attempt, outcomeOf, type Attempt, type RequestSpec } from './attempt';
import { ServerErrors } from '../services/ServerErrors';
import { applyHomeDetails, forgetMissingHome } from './homeDetails';
import { failure, type FailureReason, type Outcome, type ServerReply } from './outcome';

const TIMEOUT_MS = 20_000;

async function sendOnce<Reply>(method: RequestSpec['method'], address: string, body?: string, shape?: Shape<Reply>): Promise<Attempt<Reply>> {
  if (mustNotBeSent(address)) return { ...failure<Reply>('demo'), answered: false };
  const isSameSession = sameSessionCheck();
  const result = await attempt<Reply>({ method, address, body, timeoutMs: TIMEOUT_MS, shape });
  if (!result.answered && result.reason === 'expired' && isAccountService(address) && isSameSession()) events.emit('token_out_time', 0);
  return result;
}

let checking: Promise<unknown> | undefined;

/** Other services send the same status for a missing right as for an expired session. The account service tells them apart, and opens the log-in. */
export function checkSession(reason: FailureReason): void {
  if (reason !== 'expired' || !isLoggedIn() || session.hasExpired) return;
  checking ??= sendOnce('GET', AppGlobals.GET_HOME_LIST).finally(() => (checking = undefined));
}

/** The public geocoding service has a success mark of its own. */
function isAccepted(address: string, reply: ServerReply): boolean {
  const isGeocoding = [AppGlobals.SEARCH_URL, AppGlobals.GET_LOCATION].some(url => address.startsWith(url));
  return reply?.result === true || (isGeocoding && reply?.info === 'OK');
}

/** A response to a request of an earlier session counts as expired. `shape` is what the caller relies on in the reply. */
export async function get<Reply = ServerReply>(address: string, shape?: Shape<Reply>): Promise<Outcome<Reply>> {
  const isSameSession = sameSessionCheck();
  const result = await sendOnce<Reply>('GET', address, undefined, shape);
  const isSent = result.answered || result.reason !== 'demo';
  // A gateway, the catalogue, a public service or a request of an earlier session says nothing about the account.
  if (isSent && isAccountService(address) && isSameSession()) events.emit('network_error', result.answered ? 0 : 1);
  if (!result.answered) return outcomeOf(result);
  if (isCloud(address) && !isSameSession()) return failure('expired');
  const reply = result.reply as ServerReply;
  const isCurrentHome = address === AppGlobals.GET_HOME_DETAILS + AppGlobals.UUID;
  if (!isAccepted(address, reply)) {
    if (isCurrentHome && reply?.error === ServerErrors.HOME_NOT_FOUND) forgetMissingHome();
    return failure('refused', { error: reply?.error ?? '', reply: result.reply });
  }
  if (isCurrentHome) applyHomeDetails(reply);
  return { ok: true, reply: result.reply };
}

/** `takesSession` is called after a log-in was accepted; only if it returns true, the new token replaces the current one. */
export async function postJson<Reply = ServerReply>(address: string, body: object, takesSession = () => true): Promise<Outcome<Reply>> {
  const lock = { homeUid: AppGlobals.UUID, seconds: AppGlobals.HOME_LOCK_SECOND, loginDeviceUid: AppGlobals.PHONE_IMEI };
  const result = await sendOnce<Reply>('POST', address, JSON.stringify(address === AppGlobals.HOME_LOCK ? lock : body));
  const isLoggedIn = result.answered && isLogin(address) && (result.reply as ServerReply)?.result === true;
  if (isLoggedIn && takesSession()) openSession(result.header('skyfern-id'));
  return outcomeOf(result);
}

/** If the log-in brings no token, the current one stays. */
function openSession(token: string | null): void {
  session.begin();
  if (!token) return;
  AppGlobals.SKYFERN_ID = encrypt(token);
  ConfigStore.putValue('token', AppGlobals.SKYFERN_ID);
}

export async function put<Reply = ServerReply>(address: string, body: object): Promise<Outcome<Reply>> {
  const result = await sendOnce<Reply>('PUT', address, JSON.stringify(body));
  if (address === AppGlobals.MOVE_HOME || address === AppGlobals.OWNER_MOVE_HOME) events.emit('loading', LoadingKind.NONE);
  return outcomeOf(result);
}

async function remove<Reply = ServerReply>(address: string): Promise<Outcome<Reply>> {
  return outcomeOf(await sendOnce<Reply>('DELETE', address));
}
export { remove as delete };

/** Whether the phone is on a network. */
export async function getNetInfo(): Promise<boolean> {
  return (await network.state()).isConnected;
}

/** To be called before a change that must reach the server: shows a message without a network. The virtual experience needs none. */
export async function hasNetwork(): Promise<boolean> {
  return isDemo() || (await getNetInfo()) || refuse('check_net');
}
