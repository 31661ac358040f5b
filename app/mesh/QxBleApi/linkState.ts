/** What the bridge reports of the phone's direct link to one device, as `status` of `onDeviceStatusChanged`. */
export const LinkState = { TIMED_OUT: -1, CONNECTED: 0, DISCONNECTED: 1, READY: 2, RECONNECTING: 5 } as const;
