import { AppGlobals } from '../../core/AppGlobals';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { isForDemoHome } from './addresses';
import { attempt, outcomeOf, type RequestSpec } from './attempt';
import { callBack, type Callback, type ServerReply } from './callback';
import { failure, type Outcome } from './outcome';

const TIMEOUT_MS = 2000;

/** Some gateways lack these two services, though they answer everything else. */
function isOptional(address: string): boolean {
  const music = `http://${AppGlobals.HOMEKIT_IP}:${AppGlobals.HOMEKIT_MUSIC_PORT}${AppGlobals.GET_MUSIC_BRISELL}`;
  return address === music || address.includes(':8070/uart/v2/HomeUid');
}

/**
 * Asks the home gateway on the LAN once, and notes whether it answers there. Calls back on every
 * answer, without a reply when its status is not OK.
 */
async function send<Reply>(
  method: RequestSpec['method'],
  address: string,
  body: object | '' | undefined,
  callback?: Callback<Reply | undefined>,
): Promise<Outcome<Reply>> {
  if (isForDemoHome(address)) return failure('demo');
  const result = await attempt<Reply>({ method, address, body: JSON.stringify(body), timeoutMs: TIMEOUT_MS });
  const isRefused = !result.answered && result.status !== undefined && result.reason !== 'unreadable';
  if (result.answered || (isRefused && method === 'GET')) RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  else if (!isRefused && !(method === 'GET' && isOptional(address))) RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  if (result.answered) callBack(callback, result.reply);
  else if (isRefused) callBack(callback, undefined);
  return outcomeOf(result);
}

export function gateWayGet<Reply = ServerReply>(address: string, _body?: unknown, callback?: Callback<Reply | undefined>): Promise<Outcome<Reply>> {
  return send('GET', address, undefined, callback);
}

export function gateWayPostJson<Reply = ServerReply>(address: string, body: object | '', callback?: Callback<Reply | undefined>): Promise<Outcome<Reply>> {
  return send('POST', address, body, callback);
}

export function gateWayPut<Reply = ServerReply>(address: string, body: object | '', callback?: Callback<Reply | undefined>): Promise<Outcome<Reply>> {
  return send('PUT', address, body, callback);
}
