import { AppGlobals } from './AppGlobals';

/** The session with the cloud. */
export const session = {
  /** The server has ended it and the person has not logged in again. Until then a failed request does not mean that the phone is offline. */
  hasExpired: false,
};

/** Answers a question to ask later: whether the present session still is the one of now. An answer for another comes too late. */
export function sameSession(): () => boolean {
  const token = AppGlobals.SKYFERN_ID;
  return () => AppGlobals.SKYFERN_ID === token;
}
