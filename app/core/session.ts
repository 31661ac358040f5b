import { AppGlobals } from './AppGlobals';

/** The session with the cloud. Every log-in begins it anew. */
export const session = {
  /** The server has ended the session. Until the next log-in a failed request does not mean that the phone is offline. */
  hasExpired: false,
  /** The user was sent back to the log-in because of that. */
  isLogInOpened: false,

  begin(): void {
    session.hasExpired = false;
    session.isLogInOpened = false;
  },
};

/** To be called before a request. The returned function is false once another session has begun, so that a late response can be ignored. */
export function sameSessionCheck(): () => boolean {
  const token = AppGlobals.SKYFERN_ID;
  return () => AppGlobals.SKYFERN_ID === token;
}
