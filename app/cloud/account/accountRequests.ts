import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { pause } from '../../core/pause';
import { sameSessionCheck } from '../../core/session';
import { key, list, record, text } from '../../core/shape';
import type { HomeSummary } from '../../core/types/cloud';
import { failure, type Outcome } from '../HttpUtil/outcome';
import { get as httpGet, postJson as httpPostJson, put as httpPut, delete as httpDelete } from '../HttpUtil/plain';
import { newGet as httpNewGet } from '../HttpUtil/retrying';
import { reply } from '../replies';
import { ServerErrors } from '../services/ServerErrors';

const address = (path: string) => AppGlobals.BASE_URL + path;

/** Long enough for the phone to change to another network. */
const REPEAT_MS = 1000;

/** Retries once after a lost response, as a log-in depends on each of these requests. */
async function retryOnce<Reply>(ask: () => Promise<Outcome<Reply>>): Promise<Outcome<Reply>> {
  const isSameSession = sameSessionCheck();
  const outcome = await ask();
  if (outcome.ok || (outcome.reason !== 'timeout' && outcome.reason !== 'unreachable')) return outcome;
  await pause(REPEAT_MS);
  return isSameSession() ? ask() : outcome;
}

async function refusalOf(request: Promise<Outcome<unknown>>): Promise<string | undefined> {
  const outcome = await request;
  return outcome.ok ? undefined : outcome.error;
}

/** A reply that lacks what was asked for counts as a refusal. */
function partOf<Reply, Part>(outcome: Outcome<Reply>, read: (reply: Reply) => Part | undefined): Outcome<Part> {
  if (!outcome.ok) return failure(outcome.reason, { error: outcome.error, status: outcome.status });
  const part = read(outcome.reply);
  return part ? { ok: true, reply: part } : failure('refused');
}

const customer = reply({ body: record<{ customerType: string }>({ customerType: text }) });
/** A home without a mesh may come without its list of them. */
const homes = reply({
  body: list(record<HomeSummary>({ uuid: key, name: text, homes: list(record({ meshId: key, password: text, name: text })) })),
});

export const SHORTEST_PASSWORD = 8;

/** Requests that change the account resolve with the server's error, or with undefined if it has accepted. */
export const accountRequests = {
  /** The new session token is stored if `takesSession` returns true. */
  logIn: (name: string, pwd: string, takesSession: () => boolean) =>
    refusalOf(httpPostJson(address('api/login/v2'), { name, pwd }, takesSession)),

  register: (name: string, captcha: string, password: string) => refusalOf(httpPostJson(address('api/user/v1/register'), { captcha, name, password })),

  resetPassword(name: string, captcha: string, newPassword: string) {
    return name.includes('@')
      ? refusalOf(httpPut(address('api/user/v1/email/password/reset'), { captcha, email: name, newPassword }))
      : refusalOf(httpPut(address('api/user/v1/password/reset'), { captcha, mobile: name, newPassword }));
  },

  /** If the server has already ended the session, the user counts as logged out. */
  async logOut(): Promise<string | undefined> {
    const outcome = await httpNewGet(address('v3/login/logout'));
    return outcome.ok || outcome.reason === 'expired' ? undefined : outcome.error;
  },

  /** Ends the session without waiting for the server. Sent only once, as a retry would end the session of the next log-in. */
  endSession: () => void httpGet(address('v3/login/logout')),

  deleteAccount: () => refusalOf(httpDelete(address('api/user/v1'))),

  /** The kind of the account itself, whatever role the user has in a home. */
  async customerType(): Promise<Outcome<string>> {
    return partOf(await retryOnce(() => httpGet(address('api/customer/v1/detail'), customer)), ({ body }) => body?.customerType);
  },

  /** `isAwaited`: the user is waiting to get in, so a lost response is retried. Regular polling doesn't need that. */
  async homeList(isAwaited = false): Promise<Outcome<HomeSummary[]>> {
    const ask = () => httpGet(AppGlobals.GET_HOME_LIST, homes);
    return partOf(await (isAwaited ? retryOnce(ask) : ask()), ({ body }) => body);
  },
};

const knownErrors: [string, MessageKey][] = [
  [ServerErrors.USER_NOT_FOUND, 'user_not_found'],
  [ServerErrors.USER_PASSWORD_ERROR, 'user_pwd_error'],
];

/** Translates an error of the server, if the app knows it. */
export function accountError(error: string): string {
  if (error === ServerErrors.CAPTCHA_NOT_FOUND) return MessageCatalog.t('error_tips13');
  const known = knownErrors.find(([text]) => error.includes(text));
  return known ? MessageCatalog.t(known[1]) : error;
}
