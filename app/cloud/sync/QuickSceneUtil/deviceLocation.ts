import { AppGlobals } from '../../../core/AppGlobals';
import { HttpUtil } from '../../HttpUtil';

/** Tells the maker where a device was installed. */
export function deviceLocation(address: string, province: string, city: string, country: string): void {
  void HttpUtil.postJson(AppGlobals.DEVICE_LOCATION, { homeUid: AppGlobals.UUID, macs: [address], province, city, country });
}
