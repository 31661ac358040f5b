import type { DeviceRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { GatewayType, gatewayType } from '../../../mesh/devices/gatewayTypes';

/** What its settings page is opened with. */
export interface AreaGateway {
  gateWayType: number;
  isLine: boolean;
  btAddr: string;
  version: string;
}

/** Those of the whole home stand on a page of their own. */
const ofWholeHome: readonly (number | undefined)[] = [undefined, GatewayType.GATE_WAY_TYPE_LAN, GatewayType.GATE_WAY_TYPE_WIFI];

/** What leads to the area, of all devices that the server has there. One that the mesh reports comes first. */
export function areaGateway(devices: readonly DeviceRecord[], units: readonly DeviceUnitRecord[]): AreaGateway | undefined {
  const known = devices.flatMap(({ bdAddr: btAddr, pid, cid, version }) => {
    const gateWayType = gatewayType(pid, cid);
    const heard = units.find(({ controlId }) => controlId === btAddr);
    return ofWholeHome.includes(gateWayType) ? [] : [{ gateWayType: gateWayType!, isLine: !!heard, btAddr, version: heard?.version ?? version }];
  });
  return known.find(({ isLine }) => isLine) ?? known.at(-1);
}
