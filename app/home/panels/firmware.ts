import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { joinAddress } from '../../cloud/HttpUtil/addresses';
import { AppIdUtil } from '../../commands/AppIdUtil';
import type { FirmwareVersion } from '../../core/AppGlobals';
import { settings } from '../../core/settings';
import { isPower } from '../../mesh/devices/DeviceFunctionByPidCidUtil/kinds';
import { type DescribedFirmware, describedFirmware, readVersion, upgradesOf, upgradeTo } from '../data/newerFirmware';

/** Firmware of battery devices that is in no catalogue. */
const WITHOUT_CATALOGUE = 61776;
const NEWEST = { versionMajor: 255, versionMinor: 255 };

function builtIn({ appId }: FirmwareVersion, pid: number, cid: number): DescribedFirmware | undefined {
  if (appId !== WITHOUT_CATALOGUE || !isPower(pid, cid)) return undefined;
  const uri = joinAddress(settings.storageUrl, `/public/firmwareOta/${appId}/${appId}_${NEWEST.versionMajor}_${NEWEST.versionMinor}.bin`);
  return { appId, ...NEWEST, uri, descriptions: ['优化'] };
}

/** What the panel can be upgraded to. */
export async function panelFirmware(own: FirmwareVersion, pid: number, cid: number, environment?: string): ReturnType<typeof describedFirmware> {
  const offered = builtIn(own, pid, cid);
  return offered ? { ok: true, offered } : describedFirmware(own, environment);
}

/** The Bluetooth firmware of gateways can only be upgraded if the system of the home's gateway is new enough. */
export const canUpgradeGateways = (): boolean =>
  Number(AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION) > AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION_SINGLE_MESH;

/** Like `panelFirmware`, for any device by its version text. At most one upgrade; undefined if the catalogue doesn't answer. */
export async function deviceUpgrades(version: string, pid: number, cid: number): ReturnType<typeof upgradesOf> {
  const own = readVersion(version);
  if (!own) return [];
  const offered = builtIn(own, pid, cid);
  if (offered) return [upgradeTo(offered, own)];
  if (!AppIdUtil.isGateway(own.appId)) return upgradesOf([own]);
  return canUpgradeGateways() ? upgradesOf([own], 'env=app&') : [];
}
