import { put } from '../../cloud/HttpUtil/plain';
import { newPostJson } from '../../cloud/HttpUtil/retrying';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { sharedInHome } from '../../core/sharedInHome';
import { getIpByServer } from '../data/ServerUtil/gateways';

export function unbindGateWay(address: string) {
  return put(AppGlobals.UNBIND_GATEWAY, { gwBtAddress: address });
}

/**
 * Frees the gateway from any home, binds it to the current one and looks up its LAN address. True once it is bound.
 * Calls during this share its result, so that the gateway isn't freed again.
 */
export const bindGateWay = sharedInHome(async (address: string): Promise<boolean> => {
  const home = AppGlobals.UUID;
  const unbound = await unbindGateWay(address);
  // Freeing a gateway that has no home returns an error status, but the gateway can be bound nevertheless.
  const isAnswered = unbound.ok || unbound.reply !== undefined || unbound.status !== undefined;
  if (!isAnswered || AppGlobals.UUID !== home) return false;
  const bound = await newPostJson(AppGlobals.BIND_GATEWAY, { gwBdAddr: address });
  if (!bound.ok) return false;
  if (AppGlobals.UUID === home) void getIpByServer(address);
  return true;
});

/**
 * Binds the gateway when the home's list of gateways was read and lacks it. False when the home may
 * still be without it, so that the caller asks again later.
 */
export async function getGateWay(homeUid: string, _meshId: unknown, address: string): Promise<boolean> {
  const { error, homeGateways = [] } = await DeviceUtil.getHomeGatewayList(homeUid);
  if (error || AppGlobals.UUID !== homeUid) return false;
  return homeGateways.some(({ bdAddr }) => bdAddr === address) || bindGateWay(address);
}
