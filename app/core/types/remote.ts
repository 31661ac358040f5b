/** Messages that are sent through the brokers. Types only. */

/** Bytes of a frame to or from the mesh bridge, which the app sends through a broker instead of Bluetooth. */
export type MeshRelayFrame = number[];

/** Bytes of a frame between the app and the home's gateways. */
export type GatewayAppFrame = number[];

/** A gateway HTTP request or answer on its way through the cloud broker. */
export interface GatewayHttpEnvelope<Payload> {
  header: {
    version: number;
    messageID: string;
    messageType: string;
    resourceType: string;
    action: string;
  };
  payload: Payload;
}

export type GatewayHttpRequest = GatewayHttpEnvelope<{ url: string; method: string; body: string }>;

export interface GatewayHttpReply extends GatewayHttpEnvelope<{
  /** 200 when the gateway's own server answered OK; "outTime" when it did not answer. */
  status?: number | string;
  /** The server's answer, as JSON text. */
  body?: string;
  /** Reply to a request for the list of log files. */
  filePaths?: { name: string; dir: boolean; size: number }[];
}> {
  /** Why the gateway could not serve the request. */
  error?: { error?: string };
}

/** A record of the home changed on the server. */
export interface HomeEventRecord {
  /** "Home", "Mesh", "Device", "homeDeviceUnit", … */
  resourceType: string;
  /** "create", "update" or "delete"; gateways also report "online" and "offline". */
  action: string;
  version?: number;
  /** Which record it is, where the server says so. */
  bdAddr?: string;
  unit?: number;
  groupId?: number;
  [other: string]: unknown;
}
