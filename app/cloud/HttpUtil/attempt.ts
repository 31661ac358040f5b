import { AppGlobals } from '../../core/AppGlobals';
import { atEndOf } from '../../core/lifetimes';
import { pause } from '../../core/pause';
import type { Shape } from '../../core/shape';
import { readReply } from '../replies';
import { ServerErrors } from '../services/ServerErrors';
import { headersFor, isCloud, isLogOut, originOf, reachable } from './addresses';
import { failure, toOutcome, type Failure, type FailureReason, type Outcome, type ReplyStatus } from './outcome';

export interface RequestSpec {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  address: string;
  /** JSON text. */
  body?: string;
  timeoutMs: number;
  headers?: Record<string, string>;
  /** What the callers rely on in the reply. */
  shape?: Shape<unknown>;
}

/** An answer with an OK status and readable JSON, whatever that JSON says. */
interface Answer<Reply> {
  answered: true;
  status: number;
  reply: Reply;
  header(name: string): string | null;
}

export type Attempt<Reply> = Answer<Reply> | (Failure<Reply> & { answered: false });

/** By server, the functions that restart the time-outs of its running requests, oldest first. */
const running = new Map<string, Set<() => void>>();

/**
 * Phones and browsers only send a few requests at the same time, and keep the others waiting. So each response restarts the time-outs
 * of all later requests to the same server. Returns a function to be called at the end of the request.
 */
function startTimeout(address: string, timeoutMs: number, giveUp: () => void): (isAnswered: boolean) => void {
  const server = originOf(address);
  let timer = setTimeout(giveUp, timeoutMs);
  const restart = () => {
    clearTimeout(timer);
    timer = setTimeout(giveUp, timeoutMs);
  };
  const requests = running.get(server) ?? new Set();
  running.set(server, requests.add(restart));
  return isAnswered => {
    clearTimeout(timer);
    const later = isAnswered ? [...requests].slice([...requests].indexOf(restart) + 1) : [];
    requests.delete(restart);
    for (const restartLater of later) restartLater();
  };
}

interface Received {
  status: number;
  text: string;
  header(name: string): string | null;
}

/** The time-out covers the reading of the response. */
async function exchange({ method, address, body, timeoutMs, headers }: RequestSpec): Promise<Received | FailureReason> {
  const abort = new AbortController();
  const end = startTimeout(address, timeoutMs, () => abort.abort());
  let isAnswered = false;
  try {
    const response = await fetch(reachable(address), {
      method,
      headers: { ...headersFor(address), ...headers },
      body,
      cache: 'no-store',
      signal: abort.signal,
    });
    const text = await response.text();
    isAnswered = true;
    return { status: response.status, text, header: name => response.headers.get(name) };
  } catch {
    return abort.signal.aborted ? 'timeout' : 'unreachable';
  } finally {
    end(isAnswered);
  }
}

/** A phone that slept during a request gets an old response. Its clock may also be set back meanwhile. */
const LONGEST_SHARED_MS = 10_000;

/** Running GET requests to the cloud, by session and address. */
const reads = new Map<string, { startedAt: number; response: ReturnType<typeof exchange> }>();

/** Call this when running requests may return what was there before a change, or may never get a response. */
export const forgetReads = (): void => reads.clear();
atEndOf('home', forgetReads);

/** Equal GET requests share a response, as each needless request delays the others. `isRepeated`: the first shared response was lost. */
function receive(request: RequestSpec, isRepeated = false): ReturnType<typeof exchange> {
  const { method, address, headers } = request;
  if (method !== 'GET') {
    forgetReads();
    return exchange(request).finally(forgetReads);
  }
  if (!isCloud(address) || headers) return exchange(request);
  const key = `${AppGlobals.SKYFERN_ID} ${address}`;
  const running = reads.get(key);
  if (running && Math.abs(Date.now() - running.startedAt) < LONGEST_SHARED_MS) {
    // A lost response of an earlier request says nothing about this one. All that have waited for it share the next one.
    return isRepeated ? running.response : running.response.then(received => (typeof received === 'string' ? receive(request, true) : received));
  }
  const response = exchange(request).finally(() => reads.get(key)?.response === response && reads.delete(key));
  reads.set(key, { startedAt: Date.now(), response });
  return response;
}

/** Sends once. Nothing here throws. */
export async function attempt<Reply>(request: RequestSpec): Promise<Attempt<Reply>> {
  const failed = (...details: Parameters<typeof failure<Reply>>) => ({ ...failure<Reply>(...details), answered: false as const });
  const received = await receive(request);
  if (typeof received === 'string') return failed(received);
  const { status, text, header } = received;
  if (status < 200 || status > 299) {
    return failed(status === 403 && isCloud(request.address) ? 'expired' : 'status', { status, error: errorText(text) });
  }
  try {
    return { answered: true, status, reply: readReply<Reply>(text, request.shape), header };
  } catch {
    return failed('unreadable', { status });
  }
}

interface Repetition<Reply> {
  attempts: number;
  pauseMs: number;
  /** Called after every failed attempt. */
  onFailed?(reason: FailureReason): void;
  /**
   * For requests that must not be executed twice: a failed attempt may have been executed, and only its response lost.
   * Resolves with its result, undefined if it wasn't executed, or a failure if that is unknown.
   */
  outcome?(): Promise<Attempt<Reply> | undefined>;
  /** The request was already sent by an earlier call. */
  isRepeated?: boolean;
}

/** Sends until an answer is OK or the attempts are used up. */
export async function attemptRepeatedly<Reply>(request: RequestSpec, { attempts, pauseMs, onFailed, outcome, isRepeated = false }: Repetition<Reply>): Promise<Attempt<Reply>> {
  for (let left = attempts - 1; ; left--) {
    const result = (isRepeated && (await outcome?.())) || (await attempt<Reply>(request));
    if (result.answered || result.reason === 'unreadable') return isGone(request, result, isRepeated) ? { ...result, reply: {} as Reply } : result;
    // An earlier attempt has ended the session. Another one would end that of the next log-in.
    if (result.reason === 'expired' && isLogOut(request.address)) return result;
    onFailed?.(result.reason);
    if (left === 0) {
      const late = await outcome?.();
      return late?.answered ? late : result;
    }
    await pause(pauseMs);
    isRepeated = true;
  }
}

/** For a home or an account this error may also mean that the user no longer has access to it. */
const mayMeanLostAccess = (error: string): boolean => [ServerErrors.HOME_NOT_FOUND, ServerErrors.USER_NOT_FOUND].some(known => known === error);

/** A record that an earlier attempt or another client has deleted is not found any more, which counts as success. */
function isGone({ method }: RequestSpec, result: Attempt<unknown>, isRepeated: boolean): boolean {
  const error = result.answered ? (result.reply as ReplyStatus | undefined)?.error : undefined;
  return method === 'DELETE' && !!error?.endsWith(' not found') && error !== ServerErrors.CAPTCHA_NOT_FOUND && (isRepeated || !mayMeanLostAccess(error));
}

/** The response to a rejected request may contain its reason as JSON. */
function errorText(text: string): string {
  try {
    const { error } = JSON.parse(text) as { error?: unknown };
    return typeof error === 'string' ? error : '';
  } catch {
    return '';
  }
}

export function outcomeOf<Reply>(result: Attempt<Reply>): Outcome<Reply> {
  if (result.answered) return toOutcome(result.reply);
  const { answered: _, ...outcome } = result;
  return outcome;
}
