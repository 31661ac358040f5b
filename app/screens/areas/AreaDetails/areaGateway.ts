import type { DeviceRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { GatewayType, gatewayType } from '../../../mesh/devices/gatewayTypes';

/** Parameters of the gateway's settings page. */
export interface AreaGateway {
  gateWayType: number;
  isLine: boolean;
  btAddr: string;
  version: string;
}

/** Left out here: gateways of the whole home have a page of their own. */
const ofWholeHome: readonly (number | undefined)[] = [undefined, GatewayType.GATE_WAY_TYPE_LAN, GatewayType.GATE_WAY_TYPE_WIFI];

/** The area's gateway among the devices that the server lists there. One that the mesh reports comes first. */
export function areaGateway(devices: readonly DeviceRecord[], units: readonly DeviceUnitRecord[]): AreaGateway | undefined {
  const known = devices.flatMap(({ bdAddr: btAddr, pid, cid, version }) => {
    const gateWayType = gatewayType(pid, cid);
    const heard = units.find(({ controlId }) => controlId === btAddr);
    return ofWholeHome.includes(gateWayType) ? [] : [{ gateWayType: gateWayType!, isLine: !!heard, btAddr, version: heard?.version ?? version }];
  });
  return known.find(({ isLine }) => isLine) ?? known.at(-1);
}
