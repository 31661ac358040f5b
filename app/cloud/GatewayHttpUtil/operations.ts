import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { events } from '../../core/events';
import type { GatewayHttpReply, GatewayHttpRequest } from '../../core/types/remote';
import { BleUtil } from '../../mesh/BleUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { gateWayGet, gateWayPostJson, gateWayPut } from '../HttpUtil/gateway';
import { failure, toOutcome, type FailureReason, type Outcome, type ServerReply } from '../HttpUtil/outcome';
import { mqttPublicServer } from '../MqttClientUtil/operations';
import { readReply } from '../replies';

export const GATE_WAY_HTTP_METHOD_GET = 'get';
export const GATE_WAY_HTTP_METHOD_PUT = 'put';
export const GATE_WAY_HTTP_METHOD_POST = 'post';
export const GATE_WAY_HTTP_STATUS_OK = 200;
/** The gateway has the request, but its own server did not answer. */
export const GATE_WAY_HTTP_STATUS_OUT_TIME = 'outTime';

export type GatewayMethod = typeof GATE_WAY_HTTP_METHOD_GET | typeof GATE_WAY_HTTP_METHOD_PUT | typeof GATE_WAY_HTTP_METHOD_POST;

const TUNNEL_TIMEOUT_MS = 10_000;

/** The address at which the gateway calls its own server, with the same port, path and query. */
function loopback(address: string): string {
  const pieces = address.split(':');
  return pieces.length === 3 ? `http://127.0.0.1:${pieces[2]}` : address;
}

/**
 * Sends an HTTP request to the home gateway through the cloud broker. The answer comes as
 * `mqtt_server_data` with the same message id, so each request needs an id of its own.
 */
export function gateWayHTTPRequest(messageID: string, address: string, method: GatewayMethod, body: string): Promise<boolean> {
  const envelope: GatewayHttpRequest = {
    header: { version: 1, messageID, messageType: 'request', resourceType: 'gateway', action: 'HTTP' },
    payload: { url: loopback(address), method, body },
  };
  return mqttPublicServer(envelope, AppGlobals.UUID);
}

/** The gateway's answer to what `send` publishes under the message id, or why there is none. */
export function tunnelAnswer(send: (messageID: string) => Promise<boolean>): Promise<GatewayHttpReply | 'timeout' | 'demo' | 'unreachable'> {
  return new Promise(resolve => {
    const messageID = BleUtil.generateUniqueId();
    const end: typeof resolve = answer => {
      clearTimeout(timer);
      stopListening();
      resolve(answer);
    };
    const timer = setTimeout(() => end('timeout'), TUNNEL_TIMEOUT_MS);
    const stopListening = events.on('mqtt_server_data', reply => {
      if (reply.header.messageID === messageID) end(reply);
    });
    void send(messageID).then(isSent => {
      if (!isSent) end(isDemo() ? 'demo' : 'unreachable');
    });
  });
}

/** Like `gateWayHTTPRequest`, but resolves with the response. */
export async function tunnel<Reply = ServerReply>(method: GatewayMethod, address: string, body?: object): Promise<Outcome<Reply>> {
  const answer = await tunnelAnswer(messageID => gateWayHTTPRequest(messageID, address, method, body ? JSON.stringify(body) : ''));
  return typeof answer === 'string' ? failure(answer) : outcomeOf(answer);
}

function outcomeOf<Reply>({ payload: { status, body }, error }: GatewayHttpReply): Outcome<Reply> {
  if (error?.error) return failure('refused', { error: error.error });
  if (status === GATE_WAY_HTTP_STATUS_OUT_TIME) return failure('timeout');
  if (status !== GATE_WAY_HTTP_STATUS_OK) return failure('status', { status: Number(status) });
  try {
    return toOutcome(readReply<Reply>(body ?? ''));
  } catch {
    return failure('unreadable', { status });
  }
}

const direct = { get: gateWayGet, put: gateWayPut, post: gateWayPostJson };
const unanswered: readonly FailureReason[] = ['timeout', 'unreachable', 'unreadable'];

/**
 * Sends a request to the home gateway: directly while it answers on the LAN, otherwise through the cloud.
 * A GET without a response on the LAN is repeated through the cloud; requests that change something are sent only once.
 */
export async function gateWayRequest<Reply = ServerReply>(method: GatewayMethod, address: string, body?: object): Promise<Outcome<Reply>> {
  if (!RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) return tunnel(method, address, body);
  const home = AppGlobals.UUID;
  const outcome = await direct[method]<Reply>(address, body ?? '');
  const isUnanswered = !outcome.ok && unanswered.includes(outcome.reason) && AppGlobals.UUID === home;
  return isUnanswered && method === GATE_WAY_HTTP_METHOD_GET ? tunnel(method, address) : outcome;
}
