import { logError } from '../../core/log';
import type { ReplyStatus } from './outcome';

/** A reply whose members the caller did not name. */
export type ServerReply = ReplyStatus & { body?: unknown; [member: string]: unknown };

export type Callback<Reply> = (reply: Reply) => void;

/** A callback that fails does not keep the request from ending. */
export function callBack<Reply>(callback: Callback<Reply> | undefined, reply: Reply): void {
  try {
    callback?.(reply);
  } catch (error) {
    logError('HttpUtil callback', error);
  }
}
