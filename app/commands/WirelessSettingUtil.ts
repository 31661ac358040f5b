import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { QxBleApi, type Address } from '../mesh/QxBleApi';

/** From which signal strength on devices hear each other. */
export const WirelessSettingUtil = {
  /** Every device of the mesh takes it, and none answers. */
  setRssi(dBm: number): void {
    log('WirelessSettingUtil setRssi:rssi', dBm);
    QxBleApi.setMeshRssi(AppGlobals.BROADCAST_ADDR, dBm);
  },

  /** Each device at the address tells its own by `onSettingRssiGot`. */
  getRssi(vAddr?: Address): void {
    log('WirelessSettingUtil getRssi:vAddr', vAddr);
    if (vAddr?.length) QxBleApi.getMeshRssi(vAddr);
  },
};
