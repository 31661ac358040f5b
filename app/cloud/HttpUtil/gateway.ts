import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { mustNotBeSent } from './addresses';
import { attempt, outcomeOf, type RequestSpec } from './attempt';
import { failure, type Outcome, type ServerReply } from './outcome';

const TIMEOUT_MS = 2000;

/** Some gateways lack these two services, though they answer everything else. */
const isOptional = (address: string): boolean => [AppGlobals.GET_MUSIC_BRISELL, ':8070/uart/v2/HomeUid'].some(path => address.includes(path));

/** Asks the home gateway on the LAN once, and notes whether it answers there. */
async function send<Reply>(method: RequestSpec['method'], address: string, body?: object | ''): Promise<Outcome<Reply>> {
  if (mustNotBeSent(address)) return failure('demo');
  const isSameMesh = sameMeshCheck();
  const result = await attempt<Reply>({ method, address, body: JSON.stringify(body), timeoutMs: TIMEOUT_MS });
  const isRefused = !result.answered && result.status !== undefined && result.reason !== 'unreadable';
  const isThere = result.answered || (isRefused && method === 'GET');
  const isSilent = !result.answered && !isRefused && !(method === 'GET' && isOptional(address));
  if (isSameMesh() && (isThere || isSilent)) {
    const wasThere = RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY;
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isThere;
    if (wasThere && !isThere) events.emit('gate_way_silent', AppGlobals.HOMEKIT_IP);
  }
  return outcomeOf(result);
}

export function gateWayGet<Reply = ServerReply>(address: string): Promise<Outcome<Reply>> {
  return send('GET', address);
}

export function gateWayPostJson<Reply = ServerReply>(address: string, body: object | ''): Promise<Outcome<Reply>> {
  return send('POST', address, body);
}

export function gateWayPut<Reply = ServerReply>(address: string, body: object | ''): Promise<Outcome<Reply>> {
  return send('PUT', address, body);
}
