import { get } from '../../cloud/HttpUtil/plain';
import { AppGlobals, type FirmwareVersion } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import type { BridgeDevice } from '../../core/types/mesh';
import { getApperance } from '../../mesh/devices/products';

/** Versions have two parts of 8 bits; the catalogue may write them as text. */
const versionNumber = ({ versionMajor, versionMinor }: FirmwareVersion): number => 256 * Number(versionMajor) + Number(versionMinor);
const isOlder = (a: FirmwareVersion, b: FirmwareVersion): boolean => versionNumber(a) < versionNumber(b);

/** The oldest version of each firmware on the mesh. Gateways are upgraded elsewhere. */
function oldestFirmware(devices: readonly BridgeDevice[]): FirmwareVersion[] {
  const oldest = new Map<number, FirmwareVersion>();
  for (const device of devices) {
    if (getApperance(device.companyId, device.productId) === AppGlobals.APPEARANCE_NETWORK_DEVICE) continue;
    const own = { appId: device.appId & 0xffff, versionMajor: device.versionMajor & 0xff, versionMinor: device.versionMinor & 0xff };
    const known = oldest.get(own.appId);
    if (!known || isOlder(own, known)) oldest.set(own.appId, own);
  }
  return [...oldest.values()];
}

/** Asks whether there is newer firmware for any of the devices. */
export async function getOtaData(devices: readonly BridgeDevice[]): Promise<void> {
  AppGlobals.OTA_DATA = oldestFirmware(devices);
  if (!AppGlobals.OTA_DATA.length) return;
  const isHere = stillHere();
  const query = AppGlobals.OTA_DATA.map(({ appId }) => `appId=${appId}`).join('&');
  const outcome = await get<{ body?: FirmwareVersion[] }>(AppGlobals.GET_OTA + query);
  if (!outcome.ok || !isHere()) return;
  const catalogue = outcome.reply.body ?? [];
  AppGlobals.IS_OTA = AppGlobals.OTA_DATA.some(own => {
    const offered = catalogue.find(({ appId }) => Number(appId) === own.appId);
    return !!offered && isOlder(own, offered);
  });
  events.emit('is_ota', AppGlobals.IS_OTA);
}
