import { get } from '../../cloud/HttpUtil/plain';
import { reply } from '../../cloud/replies';
import type { OfferedFirmware } from '../../commands/firmware/OtaUtil';
import { AppGlobals, type FirmwareVersion } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import { list, number, record, text } from '../../core/shape';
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
function oldestFirmware(devices: readonly BridgeDevice[]): FirmwareVersion[] {
  const oldest = new Map<number, FirmwareVersion>();
  for (const device of devices) {
    if (getApperance(device.companyId, device.productId) === AppGlobals.APPEARANCE_NETWORK_DEVICE) continue;
    const own = versionOf(device);
    const known = oldest.get(own.appId);
    if (!known || isOlder(own, known)) oldest.set(own.appId, own);
  }
  return [...oldest.values()];
}

const catalogue = reply({ body: list(record<OfferedFirmware>({ appId: number, versionMajor: number, versionMinor: number, uri: text })) });

/** The catalogue's entries, the newest version of each firmware. */
const offeredFor = (appIds: readonly number[]) => get(AppGlobals.GET_OTA + appIds.map(appId => `appId=${appId}`).join('&'), catalogue);

/** `offered` is absent when the device has the newest. */
export async function newerFirmware(device: BridgeDevice): Promise<{ ok: boolean; offered?: OfferedFirmware }> {
  const own = versionOf(device);
  const outcome = await offeredFor([own.appId]);
  const offered = outcome.ok ? outcome.reply.body?.find(({ appId }) => Number(appId) === own.appId) : undefined;
  return { ok: outcome.ok, offered: offered && isOlder(own, offered) ? offered : undefined };
}

/** Of a device's version text: "61904 2.4". Undefined while it has not told any. */
export function readVersion(text: string): FirmwareVersion | undefined {
  const [, appId, versionMajor, versionMinor] = /^(\d+) (\d+)\.(\d+)$/.exec(text)?.map(Number) ?? [];
  return appId === undefined ? undefined : { appId, versionMajor, versionMinor };
}

/** One that the catalogue offers to a single device, with what is new in it. */
export interface DescribedFirmware extends OfferedFirmware {
  descriptions: string[];
  /** The device is not to be configured without it. */
  force?: boolean;
}

const described = reply({
  body: record<DescribedFirmware>({ appId: number, versionMajor: number, versionMinor: number, uri: text, descriptions: list(text) }),
});

/** As `newerFirmware`, for a device that is being configured. */
export async function describedFirmware(own: FirmwareVersion): Promise<{ ok: boolean; offered?: DescribedFirmware }> {
  const { appId, versionMajor, versionMinor } = own;
  const outcome = await get(`${AppGlobals.GET_OTA_VERSION}appId=${appId}&versionMajor=${versionMajor}&versionMinor=${versionMinor}&env=prod`, described);
  const offered = outcome.ok ? outcome.reply.body : undefined;
  return { ok: outcome.ok, offered: offered && Number(offered.appId) === appId && isOlder(own, offered) ? offered : undefined };
}

/** Asks whether there is newer firmware for any of the devices. */
export async function getOtaData(devices: readonly BridgeDevice[]): Promise<void> {
  AppGlobals.OTA_DATA = oldestFirmware(devices);
  if (!AppGlobals.OTA_DATA.length) return;
  const isHere = stillHere();
  const outcome = await offeredFor(AppGlobals.OTA_DATA.map(({ appId }) => appId));
  if (!outcome.ok || !isHere()) return;
  AppGlobals.IS_OTA = AppGlobals.OTA_DATA.some(own => {
    const offered = outcome.reply.body?.find(({ appId }) => Number(appId) === own.appId);
    return !!offered && isOlder(own, offered);
  });
  events.emit('is_ota', AppGlobals.IS_OTA);
}
