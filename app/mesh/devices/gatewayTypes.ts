import { DeviceFunctionByPidCidUtil } from './DeviceFunctionByPidCidUtil';

/** Kinds of gateways and bridges, as passed to their pages. */
export const GatewayType = {
  GATE_WAY_TYPE_LAN: 0,
  GATE_WAY_TYPE_HOMEKIT: 1,
  GATE_WAY_TYPE_WIFI: 2,
  GATE_WAY_TYPE_BRIDGE: 3,
  GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET: 4,
  GATE_WAY_TYPE_GWWITHWIFIANDETHERNET: 5,
} as const;

/** The network module has firmware of its own, and applies new settings only after a restart. */
export const hasModule = (type?: number): boolean => type !== undefined && type >= GatewayType.GATE_WAY_TYPE_BRIDGE;
/** Can be set to use either Wi-Fi or cable. */
export const hasWifiAndCable = (type?: number): boolean => type !== undefined && type >= GatewayType.GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET;
/** False for types that can only use Wi-Fi. */
export const hasCable = (type?: number): boolean => type !== GatewayType.GATE_WAY_TYPE_WIFI && type !== GatewayType.GATE_WAY_TYPE_BRIDGE;
export const isAnyBridge = (type?: number): boolean =>
  type === GatewayType.GATE_WAY_TYPE_BRIDGE || type === GatewayType.GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET;

const {
  isLanGateway, isHomekitGateway, isWifiGateway, isBridge, isBridgeWithWIFIAndEthernetGateway, isGatewayWithWIFIAndEthernetGateway,
} = DeviceFunctionByPidCidUtil;

/** Undefined if the product is not a gateway. */
export function gatewayType(pid: number, cid: number): number | undefined {
  if (isLanGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_LAN;
  // Must come first, as this type also counts as a HomeKit gateway.
  if (isGatewayWithWIFIAndEthernetGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_GWWITHWIFIANDETHERNET;
  if (isHomekitGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_HOMEKIT;
  if (isWifiGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_WIFI;
  if (isBridge(pid, cid)) return GatewayType.GATE_WAY_TYPE_BRIDGE;
  return isBridgeWithWIFIAndEthernetGateway(pid, cid) ? GatewayType.GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET : undefined;
}
