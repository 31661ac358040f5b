import { log } from '../../core/log';
import { gatewayKey, gatewayServer } from '../frames/gateways';
import { QxBleApi } from '../QxBleApi';
import { areGiven, reversedAddress, vendorAddress, whole } from './addressing';
import { sendSetting } from './sendSetting';

export function getHomeKitKey(btAddr: string): void {
  sendSetting(vendorAddress(btAddr), gatewayKey.get());
}

export function setHomeKitKey(btAddr: string, frame: number[]): void {
  sendSetting(vendorAddress(btAddr), frame);
}

export function getHomeKitServerConfig(btAddr: string): void {
  sendSetting(vendorAddress(btAddr), gatewayServer.get());
}

// its own network

export function getIpInfo(btAddr: string): void {
  QxBleApi.getIpInfo(reversedAddress(btAddr));
}

export function getIpSetting(btAddr: string): void {
  QxBleApi.getIpSetting(reversedAddress(btAddr));
}

export function setIpAuto(btAddr: string, networkMode: number): void {
  log('MeshUtilsetIpAuto:', btAddr, networkMode);
  QxBleApi.setIpDHCP(reversedAddress(btAddr), networkMode);
}

/** `numbers`: the four parts of the address, then of the router, then of the subnet mask. */
export function setIpManual(btAddr: string, numbers: number[], networkMode: number): void {
  log('MeshUtilsetIpManual:', btAddr, numbers, networkMode);
  if (areGiven(networkMode)) QxBleApi.setIpStatic(reversedAddress(btAddr), numbers, whole(networkMode));
}
