import { AppGlobals } from '../core/AppGlobals';
import { gateWayRequest, type GatewayMethod } from './GatewayHttpUtil/operations';

/**
 * The home gateway's answer, by whichever road leads there; a body makes it a POST. Undefined when none
 * came or it was a refusal, so that what could not be read is never taken for empty.
 */
export async function askGateway<Reply extends object>(
  portAndPath: string, body?: object, method: GatewayMethod = body ? 'post' : 'get',
): Promise<Reply | undefined> {
  const outcome = await gateWayRequest<Reply & { success?: boolean }>(method, `http://${AppGlobals.HOMEKIT_IP}${portAndPath}`, body);
  // Not every answer has a verdict.
  return outcome.ok && outcome.reply.success !== false ? outcome.reply : undefined;
}

/** Whether the gateway says that it has done it. */
export async function tellGateway(portAndPath: string, body: object): Promise<boolean> {
  const reply = await askGateway<{ success?: boolean }>(portAndPath, body);
  return reply?.success === true;
}
