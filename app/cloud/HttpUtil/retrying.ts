import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { logError } from '../../core/log';
import type { Shape } from '../../core/shape';
import { isAccountService, mustNotBeSent } from './addresses';
import { attemptRepeatedly, outcomeOf, type RequestSpec } from './attempt';
import { failure, type Outcome, type ServerReply } from './outcome';
import { checkSession } from './plain';

const ATTEMPTS = 6;
const PAUSE_MS = 2000;
const TIMEOUT_MS = 10_000;

async function send<Reply>(method: RequestSpec['method'], address: string, body?: object, shape?: Shape<Reply>): Promise<Outcome<Reply>> {
  if (mustNotBeSent(address)) return failure('demo');
  const result = await attemptRepeatedly<Reply>(
    // Serialised now, so that later changes to the caller's object don't affect a resend.
    { method, address, body: body && JSON.stringify(body), timeoutMs: TIMEOUT_MS, shape },
    {
      attempts: ATTEMPTS,
      pauseMs: PAUSE_MS,
      onFailed(reason) {
        checkSession(reason);
        const isAway = reason === 'timeout' || reason === 'unreachable';
        // Until a gateway's address is known, only the other request functions report that the cloud doesn't answer.
        if (isAway && AppGlobals.HOMEKIT_IP !== '' && isAccountService(address)) events.emit('network_error', 1);
      },
    },
  );
  if (!result.answered) logError(`HttpUtil ${method} ${address.split('?')[0]}`, result.reason);
  else if (result.status === 200 && isAccountService(address)) events.emit('network_error', 0);
  return outcomeOf(result);
}

/** `shape` is what the caller relies on in the reply. */
export function newGet<Reply = ServerReply>(address: string, shape?: Shape<Reply>): Promise<Outcome<Reply>> {
  return send('GET', address, undefined, shape);
}

/** Adds the current home and mesh to the body, except where the request belongs to neither. */
export function newPostJson<Reply = ServerReply>(address: string, body: object): Promise<Outcome<Reply>> {
  const isHomeless = address === AppGlobals.APP_INFO || address.includes('v3/homeLocationMesh');
  return send('POST', address, isHomeless ? body : withHome(body));
}

export function newPut<Reply = ServerReply>(address: string, body: object): Promise<Outcome<Reply>> {
  return send('PUT', address, withHome(body));
}

export function newDelete<Reply = ServerReply>(address: string): Promise<Outcome<Reply>> {
  return send('DELETE', address);
}

/** Callers find both fields in their own object afterwards. */
const withHome = (body: object) => Object.assign(body, { homeUid: AppGlobals.UUID, meshId: AppGlobals.MESH_ID });
