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

// its dynamic scenes

/** Over the mesh, for a phone that does not reach the gateway on the LAN. Nothing comes back. */
export function advancedSceneControl(btAddr: string, sceneId: number, control: 'start' | 'stop'): void {
  const id = [0, 8, 16, 24].map(bits => (sceneId >>> bits) & 255);
  QxBleApi.advancedSceneControl(reversedAddress(btAddr), [...id, control === 'start' ? 0 : 1]);
}

/** Which ones run comes back as `onAdvancedSceneStatus`. */
export const advancedSceneGet = (btAddr: string): void => QxBleApi.advancedSceneGet(reversedAddress(btAddr));

/** From then on the gateway tells of changes by itself. */
export const advancedSceneGetChanged = (btAddr: string): void => QxBleApi.advancedSceneGetChanged(reversedAddress(btAddr));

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
