import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { BleUtil } from '../BleUtil';
import { type Addresses, fixedAddresses } from '../frames/gatewayAddress';
import { gatewayKey, gatewayServer, hiLinkReset, homeKitReset, moduleImage, upgradePeriod, withoutServer } from '../frames/gateways';
import { VENDOR_OP_LUMENO, VENDOR_OP_WIFI_GATE_WAY } from '../frames/operations';
import { QxBleApi, type BridgeEvents } from '../QxBleApi';
import { areGiven, reversedAddress, whole } from './addressing';
import { answerOf } from './ask';
import { expectAnswer } from './ownAnswers';
import { mayBeFrom } from './sender';
import { sendSetting } from './sendSetting';

export function getHomeKitKey(btAddr: string): void {
  sendSetting(reversedAddress(btAddr), gatewayKey.get());
}

export function setHomeKitKey(btAddr: string, frame: number[]): void {
  sendSetting(reversedAddress(btAddr), frame);
}

export function getHomeKitServerConfig(btAddr: string): void {
  sendSetting(reversedAddress(btAddr), gatewayServer.get());
}

export function resetHomeKit(btAddr: string): void {
  expectAnswer('reset', btAddr);
  sendSetting(reversedAddress(btAddr), homeKitReset.make({}));
}

export function resetHiLink(btAddr: string): void {
  expectAnswer('reset', btAddr);
  sendSetting(reversedAddress(btAddr), hiLinkReset.make({}));
}

/** For a home without a server, whose gateway only serves HomeKit. */
export const homeKitByAddDevice = (btAddr: string): void => sendSetting(btAddr, withoutServer.make({}));

// dynamic scenes

/** Sent over the mesh if the phone can't reach the gateway on the LAN. The gateway doesn't answer. */
export function advancedSceneControl(btAddr: string, sceneId: number, control: 'start' | 'stop'): void {
  const id = [0, 8, 16, 24].map(bits => (sceneId >>> bits) & 255);
  QxBleApi.advancedSceneControl(reversedAddress(btAddr), [...id, control === 'start' ? 0 : 1]);
}

/** The gateway answers with `onAdvancedSceneStatus`, which lists the running scenes. */
export const advancedSceneGet = (btAddr: string): void => QxBleApi.advancedSceneGet(reversedAddress(btAddr));

/** Subscribes to changes of the gateway's dynamic scenes. */
export const advancedSceneGetChanged = (btAddr: string): void => QxBleApi.advancedSceneGetChanged(reversedAddress(btAddr));

// network settings

export function getIpInfo(btAddr: string): void {
  QxBleApi.getIpInfo(reversedAddress(btAddr));
}

/** The LAN address that this gateway reports; undefined for all zeros, which means that it isn't on the network yet. */
export function toldIp(reply: BridgeEvents['onIpCurrentGet'], btAddr: string): string | undefined {
  const bytes = reply.ip.slice(0, 4).map(byte => byte & 255);
  const isThere = bytes.length === 4 && bytes.some(byte => byte !== 0);
  return isThere && mayBeFrom(reply, btAddr) ? bytes.join('.') : undefined;
}

export function getIpSetting(btAddr: string): void {
  QxBleApi.getIpSetting(reversedAddress(btAddr));
}

export function setIpAuto(btAddr: string, networkMode: number): void {
  log('MeshUtilsetIpAuto:', btAddr, networkMode);
  QxBleApi.setIpDHCP(reversedAddress(btAddr), networkMode);
}

/** `numbers`: four bytes each for IP address, router and subnet mask. */
export function setIpManual(btAddr: string, numbers: number[], networkMode: number): void {
  log('MeshUtilsetIpManual:', btAddr, numbers, networkMode);
  if (areGiven(networkMode)) QxBleApi.setIpStatic(reversedAddress(btAddr), numbers, whole(networkMode));
}

/** Without `fixed` the gateway uses DHCP. Resolves to whether the gateway accepted the settings, undefined on timeout. */
export function setAddresses(btAddr: string, networkType: number, fixed?: Addresses): Promise<boolean | undefined> {
  const say = () => (fixed ? setIpManual(btAddr, fixedAddresses.make(fixed), networkType) : setIpAuto(btAddr, networkType));
  return answerOf(btAddr, 'onIpSetStatus', say, ({ status }) => status === 0);
}

const RESTART = -31289;

/** Restarts a gateway or bridge after its network settings have changed. */
export const rebootBridge = (btAddr: string): void => QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, RESTART, []);

// firmware

/** Makes the gateway or bridge download firmware for its network module from `url`. */
export function updateBridge(btAddr: string, url: string): void {
  QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, VENDOR_OP_WIFI_GATE_WAY, moduleImage.make({ url: BleUtil.stringToByte(url) }));
}

/** Announces a firmware update through the gateway to all devices. */
export function setOtaTime(period: number): void {
  QxBleApi.vendorSend(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, VENDOR_OP_LUMENO, upgradePeriod.make({ period }));
}
