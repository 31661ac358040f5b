import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { sameSession, session } from '../../core/session';
import { network } from '../../platform/network';
import { encrypt } from '../tokenCipher';
import { isCloud, isForDemoHome, isLogin } from './addresses';
import { attempt, outcomeOf, type Attempt, type RequestSpec } from './attempt';
import { callBack, type Callback, type ServerReply } from './callback';
import { applyHomeDetails, forgetMissingHome } from './homeDetails';
import { failure, type Outcome } from './outcome';

const TIMEOUT_MS = 20_000;

async function sendOnce<Reply>(method: RequestSpec['method'], address: string, body?: string): Promise<Attempt<Reply>> {
  if (isForDemoHome(address)) return { ...failure<Reply>('demo'), answered: false };
  const isSameSession = sameSession();
  const result = await attempt<Reply>({ method, address, body, timeoutMs: TIMEOUT_MS });
  if (!result.answered && result.reason === 'expired' && isSameSession()) events.emit('token_out_time', 0);
  return result;
}

/** The public geocoding service has a success mark of its own. */
function isAccepted(address: string, reply: ServerReply): boolean {
  const isGeocoding = [AppGlobals.SEARCH_URL, AppGlobals.GET_LOCATION].some(url => address.startsWith(url));
  return reply?.result === true || (isGeocoding && reply?.info === 'OK');
}

/** Calls back only with an accepted reply. What the account before had asked for is nobody's any more. */
export async function get<Reply = ServerReply>(address: string, _body?: unknown, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  const isSameSession = sameSession();
  const result = await sendOnce<Reply>('GET', address);
  const isSent = result.answered || result.reason !== 'demo';
  // A gateway or a public service says nothing about the cloud.
  if (isSent && isCloud(address)) events.emit('network_error', result.answered ? 0 : 1);
  if (!result.answered) return outcomeOf(result);
  if (isCloud(address) && !isSameSession()) return failure('expired');
  const reply = result.reply as ServerReply;
  const isCurrentHome = address === AppGlobals.GET_HOME_DETAILS + AppGlobals.UUID;
  if (!isAccepted(address, reply)) {
    if (isCurrentHome && reply?.error === 'home not found') forgetMissingHome();
    return failure('refused', { error: reply?.error ?? '', reply: result.reply });
  }
  callBack(callback, result.reply);
  if (isCurrentHome) applyHomeDetails(reply);
  return { ok: true, reply: result.reply };
}

/** Calls back with every reply of an OK status, refusals included. */
export async function postJson<Reply = ServerReply>(address: string, body: object, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  const lock = { homeUid: AppGlobals.UUID, seconds: AppGlobals.HOME_LOCK_SECOND, loginDeviceUid: AppGlobals.PHONE_IMEI };
  const result = await sendOnce<Reply>('POST', address, JSON.stringify(address === AppGlobals.HOME_LOCK ? lock : body));
  if (result.answered) {
    if (isLogin(address) && (result.reply as ServerReply)?.result === true) openSession(result.header('skyfern-id'));
    callBack(callback, result.reply);
  }
  return outcomeOf(result);
}

/** A log-in without a token leaves the one that there is. */
function openSession(token: string | null): void {
  session.begin();
  if (!token) return;
  AppGlobals.SKYFERN_ID = encrypt(token);
  ConfigStore.putValue('token', AppGlobals.SKYFERN_ID);
}

/** Calls back on every answer: without a reply when its status is not OK. */
export async function put<Reply = ServerReply>(address: string, body: object, callback?: Callback<Reply | undefined>): Promise<Outcome<Reply>> {
  const result = await sendOnce<Reply>('PUT', address, JSON.stringify(body));
  if (result.answered) callBack(callback, result.reply);
  else if (result.status !== undefined && result.reason !== 'unreadable') callBack(callback, undefined);
  if (address === AppGlobals.MOVE_HOME || address === AppGlobals.OWNER_MOVE_HOME) events.emit('loading', LoadingKind.NONE);
  return outcomeOf(result);
}

async function remove<Reply = ServerReply>(address: string, body?: string, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  const result = await sendOnce<Reply>('DELETE', address, body || undefined);
  if (result.answered) callBack(callback, result.reply);
  return outcomeOf(result);
}
export { remove as delete };

/** Whether the phone is on a network; a platform that cannot tell counts as connected. */
export async function getNetInfo(callback?: Callback<boolean>): Promise<boolean> {
  const isConnected = await network.state().then(state => state.isConnected, () => true);
  callBack(callback, isConnected);
  return isConnected;
}
