import { AppGlobals } from '../core/AppGlobals';
import { gateWayRequest, type GatewayMethod } from './GatewayHttpUtil/operations';

/**
 * The home gateway's response, over the LAN or through the cloud; with a body the request is a POST. Undefined if there was none
 * or an error, so that data which could not be read are never taken for empty.
 */
export async function askGateway<Reply extends object>(
  portAndPath: string, body?: object, method: GatewayMethod = body ? 'post' : 'get',
): Promise<Reply | undefined> {
  const outcome = await gateWayRequest<Reply & { success?: boolean }>(method, `http://${AppGlobals.HOMEKIT_IP}${portAndPath}`, body);
  // Not every response has a `success`.
  return outcome.ok && outcome.reply.success !== false ? outcome.reply : undefined;
}

/** Resolves with true if the gateway confirms the change. */
export async function tellGateway(portAndPath: string, body: object): Promise<boolean> {
  const reply = await askGateway<{ success?: boolean }>(portAndPath, body);
  return reply?.success === true;
}
