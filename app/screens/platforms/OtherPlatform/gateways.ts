import type { DeviceRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { GatewayType, gatewayType } from '../../../mesh/devices/gatewayTypes';

const { GATE_WAY_TYPE_LAN, GATE_WAY_TYPE_HOMEKIT, GATE_WAY_TYPE_WIFI, GATE_WAY_TYPE_GWWITHWIFIANDETHERNET } = GatewayType;

/** What its settings page is opened with. */
export interface Gateway {
  gateWayType: number | undefined;
  isLine: boolean;
  btAddr: string;
  version: string;
}

export interface HomeGateways {
  lan?: Gateway;
  homekit?: Gateway;
  wifi?: Gateway;
}

/**
 * One gateway of each kind. Of several that lead to the cloud, `serving` is preferred, as it has the logs, updates and accessories.
 * Gateways that the mesh doesn't report are offline, and taken from the server's list.
 */
export function homeGateways(online: readonly DeviceUnitRecord[], known: readonly DeviceRecord[], serving = ''): HomeGateways {
  const all: Gateway[] = [
    ...known.map(({ bdAddr: btAddr, pid, cid, version }) => ({ gateWayType: gatewayType(pid, cid), isLine: false, btAddr, version })),
    ...online.map(({ controlId: btAddr, pid, cid, version }) => ({ gateWayType: gatewayType(pid, cid), isLine: true, btAddr, version })),
  ];
  const last = (...types: (number | undefined)[]) => {
    const found = all.filter(({ gateWayType }) => types.includes(gateWayType));
    return found.findLast(({ btAddr }) => btAddr === serving) ?? found.at(-1);
  };
  return { lan: last(GATE_WAY_TYPE_LAN), homekit: last(GATE_WAY_TYPE_HOMEKIT, GATE_WAY_TYPE_GWWITHWIFIANDETHERNET), wifi: last(GATE_WAY_TYPE_WIFI) };
}

/** A home has one LAN gateway, and one that leads to the cloud. Bridges and modules are added elsewhere. */
export function canAdd(pid: number, cid: number, { lan, homekit, wifi }: HomeGateways): boolean {
  switch (gatewayType(pid, cid)) {
    case GATE_WAY_TYPE_LAN: return !lan;
    case GATE_WAY_TYPE_HOMEKIT:
    case GATE_WAY_TYPE_WIFI: return !homekit && !wifi;
    case GATE_WAY_TYPE_GWWITHWIFIANDETHERNET: return true;
    default: return false;
  }
}
