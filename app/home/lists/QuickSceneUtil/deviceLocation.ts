import { postJson as httpPostJson } from '../../../cloud/HttpUtil/plain';
import { AppGlobals } from '../../../core/AppGlobals';

/** Tells the maker where a device was installed. */
export function deviceLocation(address: string, province: string, city: string, country: string): void {
  void httpPostJson(AppGlobals.DEVICE_LOCATION, { homeUid: AppGlobals.UUID, macs: [address], province, city, country });
}
