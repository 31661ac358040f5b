import { get } from '../../cloud/HttpUtil/plain';
import { reply } from '../../cloud/replies';
import type { OfferedFirmware } from '../../commands/firmware/OtaUtil';
import { gatewayUpgrade } from '../../commands/gatewayUpgrade';
import { AppGlobals, type FirmwareVersion } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { list, number, record, type Shape, text } from '../../core/shape';
import type { BridgeDevice } from '../../core/types/mesh';
import { getApperance } from '../../mesh/devices/products';

type Version = Pick<OfferedFirmware, 'versionMajor' | 'versionMinor'>;

/** Versions have two parts of 8 bits; the catalogue may write them as text. */
const versionNumber = ({ versionMajor, versionMinor }: Version): number => 256 * Number(versionMajor) + Number(versionMinor);
const isOlder = (a: Version, b: Version): boolean => versionNumber(a) < versionNumber(b);

const versionOf = (device: BridgeDevice): FirmwareVersion => ({
  appId: device.appId & 0xffff, versionMajor: device.versionMajor & 0xff, versionMinor: device.versionMinor & 0xff,
});

/** The oldest version of each firmware on the mesh. Gateways are upgraded elsewhere. */
export function oldestFirmware(devices: readonly BridgeDevice[]): FirmwareVersion[] {
  const oldest = new Map<number, FirmwareVersion>();
  for (const device of devices) {
    if (getApperance(device.companyId, device.productId) === AppGlobals.APPEARANCE_NETWORK_DEVICE) continue;
    const own = versionOf(device);
    const known = oldest.get(own.appId);
    if (!known || isOlder(own, known)) oldest.set(own.appId, own);
  }
  return [...oldest.values()];
}

/** Firmware that the catalogue offers for a single device, with its release notes. */
export interface DescribedFirmware extends OfferedFirmware {
  descriptions: string[];
  /** The device is not to be configured without it. */
  force?: boolean;
}

/** The service may also send a single text. */
const descriptions: Shape<string[]> = { ...list(text), read: value => list(text).read([value].flat()) };
const entry = record<DescribedFirmware>({ appId: number, versionMajor: number, versionMinor: number, uri: text, descriptions });
const catalogue = reply({ body: list(entry) });
const described = reply({ body: entry });

/** An upgrade that the user can install. */
export interface FirmwareUpgradeItem extends DescribedFirmware {
  appId: number;
  /** "61904 2.4" */
  currentVersion: string;
  newVersion: string;
}

export const versionText = ({ appId, versionMajor, versionMinor }: Omit<OfferedFirmware, 'uri'>): string => `${appId} ${versionMajor}.${versionMinor}`;

export const upgradeTo = (offered: DescribedFirmware, own: FirmwareVersion): FirmwareUpgradeItem => ({
  ...offered, appId: own.appId, currentVersion: versionText(own), newVersion: versionText(offered),
});

type Upgrades = Promise<FirmwareUpgradeItem[] | undefined>;

/** The catalogue's first entry for a firmware counts. Undefined when it could not be asked. */
export async function upgradesOf(installed: readonly FirmwareVersion[], environment = ''): Upgrades {
  if (!installed.length) return [];
  const outcome = await get(AppGlobals.GET_OTA + environment + installed.map(({ appId }) => `appId=${appId}`).join('&'), catalogue);
  if (!outcome.ok) return undefined;
  return installed.flatMap(own => {
    const offered = outcome.reply.body?.find(({ appId }) => Number(appId) === own.appId);
    return offered && isOlder(own, offered) ? [upgradeTo(offered, own)] : [];
  });
}

/** `offered` is absent when the device has the newest. */
export async function newerFirmware(device: BridgeDevice): Promise<{ ok: boolean; offered?: OfferedFirmware }> {
  const upgrades = await upgradesOf([versionOf(device)]);
  return { ok: !!upgrades, offered: upgrades?.[0] };
}

/** Upgrades for the network module of the bridge that was the last to report its version. */
export async function bridgeUpgrades(): Upgrades {
  const { BRIDGE_OTA_DATA: installed } = AppGlobals;
  return installed.length === 1 ? upgradesOf(installed) : [];
}

/** Upgrades for the home gateway itself, which needs no address to download them from. */
export async function gatewayUpgrades(installed: string): Upgrades {
  const waiting = await gatewayUpgrade.check();
  if (!waiting?.update) return waiting && [];
  const { majorVersion: versionMajor = 0, minorVersion: versionMinor = 0, descriptions } = waiting;
  return [{ appId: 0, currentVersion: installed, newVersion: `${versionMajor}.${versionMinor}`, versionMajor, versionMinor, uri: '', descriptions: descriptions.slice(0, 1) }];
}

/** Upgrades for the controller behind a device's Bluetooth chip. Its versions are names, given by the first entry of `descriptions`. */
export async function controllerUpgrades(appId: number, installed: string): Upgrades {
  const outcome = await get(`${AppGlobals.GET_OTA}appId=${appId}&env=MCU`, catalogue);
  if (!outcome.ok) return undefined;
  return (outcome.reply.body ?? []).flatMap(offered => {
    const [newVersion] = offered.descriptions;
    const isOther = Number(offered.appId) === appId && newVersion !== undefined && newVersion !== installed;
    return isOther ? [{ ...offered, appId, currentVersion: installed, newVersion }] : [];
  });
}

/** Parses a device's version, such as "61904 2.4". Undefined while the device has not reported one. */
export function readVersion(text: string): FirmwareVersion | undefined {
  const [, appId, versionMajor, versionMinor] = /^(\d+) (\d+)\.(\d+)$/.exec(text)?.map(Number) ?? [];
  return appId === undefined ? undefined : { appId, versionMajor, versionMinor };
}

/** Like `newerFirmware`, for a device that is being configured. `ok` is also true if the catalogue has no such firmware. */
export async function describedFirmware(own: FirmwareVersion, environment = 'prod'): Promise<{ ok: boolean; offered?: DescribedFirmware }> {
  const { appId, versionMajor, versionMinor } = own;
  const outcome = await get(`${AppGlobals.GET_OTA_VERSION}appId=${appId}&versionMajor=${versionMajor}&versionMinor=${versionMinor}&env=${environment}`, described);
  const offered = outcome.ok ? outcome.reply.body : undefined;
  return { ok: outcome.ok || outcome.reason === 'refused', offered: offered && Number(offered.appId) === appId && isOlder(own, offered) ? offered : undefined };
}

/** The mesh and firmware for which `getOtaData` awaits an answer. */
let awaited = '';

/** Asks whether there is newer firmware for any of the devices. The mesh may list them several times in a row. */
export async function getOtaData(devices: readonly BridgeDevice[]): Promise<void> {
  const { UUID, MESH_ID } = AppGlobals;
  AppGlobals.OTA_DATA = oldestFirmware(devices);
  const asked = JSON.stringify([UUID, MESH_ID, AppGlobals.OTA_DATA]);
  if (!AppGlobals.OTA_DATA.length || asked === awaited) return;
  awaited = asked;
  const isSameMesh = sameMeshCheck();
  const upgrades = await upgradesOf(AppGlobals.OTA_DATA);
  // A newer list with other firmware was requested meanwhile. Only the answer to that request counts.
  if (awaited !== asked) return;
  awaited = '';
  if (!upgrades || !isSameMesh()) return;
  AppGlobals.IS_OTA = upgrades.length > 0;
  events.emit('is_ota', AppGlobals.IS_OTA);
}
