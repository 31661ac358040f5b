import { DeviceFunctionByPidCidUtil } from './DeviceFunctionByPidCidUtil';

/** Kinds of gateways and bridges, as their pages are told. */
export const GatewayType = {
  GATE_WAY_TYPE_LAN: 0,
  GATE_WAY_TYPE_HOMEKIT: 1,
  GATE_WAY_TYPE_WIFI: 2,
  GATE_WAY_TYPE_BRIDGE: 3,
  GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET: 4,
  GATE_WAY_TYPE_GWWITHWIFIANDETHERNET: 5,
} as const;

/** Its connection to the LAN is a module with firmware of its own, and takes new settings when the device starts anew. */
export const hasModule = (type?: number): boolean => type !== undefined && type >= GatewayType.GATE_WAY_TYPE_BRIDGE;
/** It can be told by which of the two it is connected. */
export const hasWifiAndCable = (type?: number): boolean => type !== undefined && type >= GatewayType.GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET;
export const isAnyBridge = (type?: number): boolean =>
  type === GatewayType.GATE_WAY_TYPE_BRIDGE || type === GatewayType.GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET;

const {
  isLanGateway, isHomekitGateway, isWifiGateway, isBridge, isBridgeWithWIFIAndEthernetGateway, isGatewayWithWIFIAndEthernetGateway,
} = DeviceFunctionByPidCidUtil;

/** Undefined for everything else. */
export function gatewayType(pid: number, cid: number): number | undefined {
  if (isLanGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_LAN;
  // It counts as a HomeKit gateway too.
  if (isGatewayWithWIFIAndEthernetGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_GWWITHWIFIANDETHERNET;
  if (isHomekitGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_HOMEKIT;
  if (isWifiGateway(pid, cid)) return GatewayType.GATE_WAY_TYPE_WIFI;
  if (isBridge(pid, cid)) return GatewayType.GATE_WAY_TYPE_BRIDGE;
  return isBridgeWithWIFIAndEthernetGateway(pid, cid) ? GatewayType.GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET : undefined;
}
