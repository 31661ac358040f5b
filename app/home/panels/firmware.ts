import { joinAddress } from '../../cloud/HttpUtil/addresses';
import type { FirmwareVersion } from '../../core/AppGlobals';
import { settings } from '../../core/settings';
import { isPower } from '../../mesh/devices/DeviceFunctionByPidCidUtil/kinds';
import { describedFirmware } from '../data/newerFirmware';

/** Battery devices with this firmware stand in no catalogue. */
const WITHOUT_CATALOGUE = 61776;
const NEWEST = { versionMajor: 255, versionMinor: 255 };

/** What the panel can be upgraded to. */
export async function panelFirmware(own: FirmwareVersion, pid: number, cid: number): ReturnType<typeof describedFirmware> {
  if (own.appId !== WITHOUT_CATALOGUE || !isPower(pid, cid)) return describedFirmware(own);
  const uri = joinAddress(settings.storageUrl, `/public/firmwareOta/${own.appId}/${own.appId}_${NEWEST.versionMajor}_${NEWEST.versionMinor}.bin`);
  return { ok: true, offered: { appId: own.appId, ...NEWEST, uri, descriptions: ['优化'] } };
}
