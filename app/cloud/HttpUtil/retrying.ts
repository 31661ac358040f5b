import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { logError } from '../../core/log';
import { isCloud, isForDemoHome } from './addresses';
import { attemptRepeatedly, outcomeOf, type Answer, type RequestSpec } from './attempt';
import { callBack, type Callback, type ServerReply } from './callback';
import { failure, type Outcome } from './outcome';

const ATTEMPTS = 6;
const PAUSE_MS = 2000;
const TIMEOUT_MS = 10_000;

async function send<Reply>(
  method: RequestSpec['method'],
  address: string,
  body: object | undefined,
  callback: Callback<Reply> | undefined,
): Promise<Outcome<Reply>> {
  if (isForDemoHome(address)) return failure('demo');
  const result = await attemptRepeatedly<Reply>(
    // The body is fixed now: a resend repeats what was asked, whatever the caller does to its object.
    { method, address, body: body && JSON.stringify(body), timeoutMs: TIMEOUT_MS },
    {
      attempts: ATTEMPTS,
      pauseMs: PAUSE_MS,
      onFailed() {
        // Until a gateway's address is known, only the other senders judge whether the cloud answers.
        if (AppGlobals.HOMEKIT_IP !== '' && isCloud(address)) events.emit('network_error', 1);
      },
    },
  );
  if (result.answered) succeeded(address, result, callback);
  else logError(`HttpUtil ${method} ${address.split('?')[0]}`, result.reason);
  return outcomeOf(result);
}

function succeeded<Reply>(address: string, { status, reply }: Answer<Reply>, callback: Callback<Reply> | undefined): void {
  if (status !== 200) return;
  if (isCloud(address)) events.emit('network_error', 0);
  callBack(callback, reply);
}

/** The second argument was meant for request options; callers pass "". */
export function newGet<Reply = ServerReply>(address: string, _options?: unknown, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  return send('GET', address, undefined, callback);
}

/** Adds the current home and mesh to the body, except where the request belongs to neither. */
export function newPostJson<Reply = ServerReply>(address: string, body: object, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  const isHomeless = address === AppGlobals.APP_INFO || address.includes('v3/homeLocationMesh');
  return send('POST', address, isHomeless ? body : withHome(body), callback);
}

export function newPut<Reply = ServerReply>(address: string, body: object, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  return send('PUT', address, withHome(body), callback);
}

export function newDelete<Reply = ServerReply>(address: string, _options?: unknown, callback?: Callback<Reply>): Promise<Outcome<Reply>> {
  return send('DELETE', address, undefined, callback);
}

/** Callers find both fields in their own object afterwards. */
const withHome = (body: object) => Object.assign(body, { homeUid: AppGlobals.UUID, meshId: AppGlobals.MESH_ID });
