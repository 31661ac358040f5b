/** The session with the cloud. */
export const session = {
  /** The server has ended it and the person has not logged in again. Until then a failed request does not mean that the phone is offline. */
  hasExpired: false,
};
