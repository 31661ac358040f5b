/** `status` values of `onDeviceStatusChanged`, which reports the phone's direct connection to one device. */
export const LinkState = { TIMED_OUT: -1, CONNECTED: 0, DISCONNECTED: 1, READY: 2, RECONNECTING: 5 } as const;
