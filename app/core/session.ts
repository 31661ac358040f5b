import { AppGlobals } from './AppGlobals';

/** The session with the cloud. Every log-in begins it anew. */
export const session = {
  /** The server has ended it. Until the next log-in a failed request does not mean that the phone is offline. */
  hasExpired: false,
  /** The person was led back to the log-in because of that. */
  isLogInOpened: false,

  begin(): void {
    session.hasExpired = false;
    session.isLogInOpened = false;
  },
};

/** Answers a question to ask later: whether the present session still is the one of now. An answer for another comes too late. */
export function sameSession(): () => boolean {
  const token = AppGlobals.SKYFERN_ID;
  return () => AppGlobals.SKYFERN_ID === token;
}
