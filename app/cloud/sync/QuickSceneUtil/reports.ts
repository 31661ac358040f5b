import { AppGlobals } from '../../../core/AppGlobals';
import type { GroupRecord } from '../../../core/types/cloud';
import { HttpUtil } from '../../HttpUtil';
import { readHome } from '../homeCache';

/** Tells the maker where a device was installed. */
export function deviceLocation(address: string, province: string, city: string, country: string): void {
  void HttpUtil.postJson(AppGlobals.DEVICE_LOCATION, { homeUid: AppGlobals.UUID, macs: [address], province, city, country });
}

/** The light rooms, by which a fault notice names a device's room. */
export function initRoom(): GroupRecord[] {
  return readHome('homeGroup')?.groups.filter(({ groupType }) => groupType === AppGlobals.GROUP_TYPE_LIGHT) ?? [];
}
