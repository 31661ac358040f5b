import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import type { MessageKey } from '../../core/MessageCatalog';
import { pause } from '../../core/pause';
import { MeshUtil } from '../../home/MeshUtil';
import { type Addresses, isIpAddress } from '../../mesh/frames/gatewayAddress';
import { hasLanBroker } from '../../mesh/transport/transport';

/** True if the gateway has accepted the addresses. If its own broker carries the frames, it may be gone before it can answer. */
export async function giveAddresses(btAddr: string, networkType: number, fixed?: Addresses): Promise<boolean> {
  const isCarrier = btAddr === AppGlobals.HOMEKIT_BTADDR && hasLanBroker();
  return await MeshUtil.setAddresses(btAddr, networkType, fixed) ?? isCarrier;
}

const SETTLING_MS = 5000;

/** A gateway whose network has changed needs a while until it is there again, maybe at another address. */
export async function waitForGateway(btAddr: string): Promise<void> {
  events.emit('loading', LoadingKind.GATEWAY_NETWORK);
  await pause(SETTLING_MS);
  events.emit('loading', LoadingKind.NONE);
  MeshUtil.getIpInfo(btAddr);
}

/** A wrong address would cut the gateway off from its network. */
export function addressFault({ ipAddress = '', router = '', subnetMask = '' }: Partial<Addresses>): MessageKey | undefined {
  if (!isIpAddress(ipAddress)) return 'gateway_tips1';
  if (!isIpAddress(router)) return 'gateway_tips3';
  return isIpAddress(subnetMask) ? undefined : 'gateway_tips2';
}
