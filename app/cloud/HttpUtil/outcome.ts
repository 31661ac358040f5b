import { MessageCatalog } from '../../core/MessageCatalog';

/**
 * `refused`: the server answered and its reply says no. `status`: answered with another status than
 * OK. `expired`: the session is over. `unreadable`: answered, but not with JSON. `timeout`,
 * `unreachable`: no answer. `demo`: not sent, because there is no home on a server.
 */
export type FailureReason = 'refused' | 'status' | 'expired' | 'unreadable' | 'timeout' | 'unreachable' | 'demo';

/** What every reply may carry beside its data: `result` in the older services, `error` in all. */
export interface ReplyStatus {
  result?: unknown;
  error?: string | null;
}

/** A reply whose members the caller did not name. */
export type ServerReply = ReplyStatus & { body?: unknown; [member: string]: unknown };

export interface Failure<Reply> {
  ok: false;
  reason: FailureReason;
  /** Message for the user: the server's own text if there is one. Never empty. */
  error: string;
  status?: number;
  reply?: Reply;
}

/** Result of a request. Every function that sends one resolves with it and never rejects. */
export type Outcome<Reply> = { ok: true; reply: Reply } | Failure<Reply>;

export function failure<Reply>(reason: FailureReason, details: Partial<Failure<Reply>> = {}): Failure<Reply> {
  const isOffline = reason === 'timeout' || reason === 'unreachable';
  return { ok: false, reason, ...details, error: details.error || MessageCatalog.t(isOffline ? 'check_net' : 'toast29') };
}

/** A reply with a text under `error`, or with `result` false, is a refusal. */
export function toOutcome<Reply>(reply: Reply): Outcome<Reply> {
  const { result, error } = (reply ?? {}) as ReplyStatus;
  if (error || result === false) return failure('refused', { error: error ? String(error) : '', reply });
  return { ok: true, reply };
}
