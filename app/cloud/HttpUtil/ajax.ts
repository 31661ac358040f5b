import { logError } from '../../core/log';
import { settings } from '../../core/settings';
import { cloudReply } from '../replies';
import { joinAddress, mustNotBeSent } from './addresses';
import { attempt, attemptRepeatedly, forgetReads, type Attempt, type RequestSpec } from './attempt';
import { failure, type Failure, type FailureReason, type ReplyStatus } from './outcome';
import { checkSession } from './plain';

/** Base addresses of the newer cloud service, and the gateway's paths for one maker's air systems. */
export const ApiUrlConfig = {
  get BASE_URL_NEW() {
    return settings.baseUrlNew;
  },
  get BASE_URL_NEW_V5() {
    return settings.baseUrlNewV5;
  },
  IRACC_POST_GET: ':9090/3rd/airCondition/IraccsIP',
  IRACC_GET_AIR: ':9090/3rd/airCondition/queryIraccsStatus',
  IRACC_POST_BIND: ':9090/3rd/airCondition/IraccsBind',
  IRACC_POST_CONTROL: ':9090/3rd/airCondition/IraccsControl',
  IRACC_POST_NAME: ':9090/3rd/airCondition/IraccsDevices',
};

export interface AjaxOptions {
  baseURL?: string;
  headers?: Record<string, string>;
  method?: 'get' | 'put' | 'post' | 'delete';
  /** Query of a GET or DELETE, body of a PUT or POST. */
  data?: object;
  /** The home that the request is for, where it names one. */
  homeUid?: string;
  /** For requests that must not be executed twice: called before the request is sent again. */
  findCreated?: FindCreated;
}

/** Finds out if a request without a response was executed. Resolves with its result, null if it wasn't, or undefined if that is unknown. */
export type FindCreated = (read: <Data>(path: string, query: object) => Promise<AjaxReply<Data>>) => Promise<AjaxReply | null | undefined>;

/**
 * Response of the newer service: its data, or a text in `error`. A request without a usable response ends in the same form,
 * with the reason in `failure`.
 */
export type AjaxReply<Data = Record<string, unknown>> = Partial<Data> & ReplyStatus & { failure?: FailureReason };

/** Sends to the newer service, at most five times. The promise always resolves; test `error` first. */
export function ajax<Data = Record<string, unknown>>(
  path: string,
  second: Pick<AjaxOptions, 'baseURL' | 'data'> = {},
  options: AjaxOptions = {},
): Promise<AjaxReply<Data>> {
  return send(path, second, options) as Promise<AjaxReply<Data>>;
}

/**
 * By request, the search for a record whose creation never got a response. The next try starts with it: its own search would ignore
 * the record if the phone has loaded it since.
 */
const unanswered = new Map<string, FindCreated>();

async function send(path: string, second: Pick<AjaxOptions, 'baseURL' | 'data'>, options: AjaxOptions): Promise<AjaxReply> {
  const method = options.method ?? 'get';
  const hasQuery = method === 'get' || method === 'delete';
  const address = joinAddress(second.baseURL ?? options.baseURL ?? ApiUrlConfig.BASE_URL_NEW, path);
  const body = method === 'post' ? (options.data ?? second.data) : options.data;
  if (mustNotBeSent(address, options.homeUid)) return asReply(failure('demo'));

  const text = hasQuery ? undefined : body && JSON.stringify(body);
  const key = `${address} ${text}`;
  const earlier = unanswered.get(key);
  // Only one of several simultaneous requests may find the record.
  unanswered.delete(key);
  const findCreated = earlier ?? options.findCreated;

  const usual = { headers: options.headers, timeoutMs: 10_000, shape: cloudReply };
  const read = async <Data>(other: string, query: object): Promise<AjaxReply<Data>> => {
    // A running request may have been answered before the server created the record.
    forgetReads();
    const found = joinAddress(options.baseURL ?? ApiUrlConfig.BASE_URL_NEW, other) + queryOf(query);
    const result = await attempt<AjaxReply<Data>>({ ...usual, method: 'GET', address: found });
    return result.answered ? result.reply : asReply(result) as AjaxReply<Data>;
  };
  const outcome = async (): Promise<Attempt<AjaxReply> | undefined> => {
    const found = await findCreated?.(read);
    if (found === null) return undefined;
    return found ? { answered: true, status: 200, reply: found, header: () => null } : { answered: false, ...failure('timeout') };
  };
  const result = await attemptRepeatedly<AjaxReply>(
    {
      ...usual,
      method: method.toUpperCase() as RequestSpec['method'],
      address: hasQuery ? address + queryOf(options.data) : address,
      body: text,
    },
    { attempts: 5, pauseMs: 5000, onFailed: checkSession, outcome: findCreated && outcome, isRepeated: !!earlier },
  );
  if (result.answered) return result.reply;
  if (findCreated) unanswered.set(key, findCreated);
  logError(`ajax ${method} ${path}`, result.reason);
  return asReply(result);
}

const asReply = ({ error, reason }: Pick<Failure<unknown>, 'error' | 'reason'>): AjaxReply => ({ error, failure: reason });

/** Leaves out fields that are not set. */
function queryOf(data: object = {}): string {
  const pairs = Object.entries(data)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`);
  return pairs.length ? `?${pairs.join('&')}` : '';
}

/** Sends the requests of the resource tables. */
export const ApiRequest = {
  get: <Data>(path: string, options?: AjaxOptions) => ajax<Data>(path, {}, { ...options, method: 'get' }),
  put: <Data>(path: string, second?: AjaxOptions, options?: AjaxOptions) => ajax<Data>(path, second, { ...options, method: 'put' }),
  post: <Data>(path: string, second?: AjaxOptions, options?: AjaxOptions) => ajax<Data>(path, second, { ...options, method: 'post' }),
  delete: <Data>(path: string, options?: AjaxOptions) => ajax<Data>(path, {}, { ...options, method: 'delete' }),
};
