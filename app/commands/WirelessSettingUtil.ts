import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { QxBleApi, type Address } from '../mesh/QxBleApi';

/** The minimum signal strength at which devices receive each other. */
export const WirelessSettingUtil = {
  /** Sets the value in every device of the mesh. None acknowledges it. */
  setRssi(dBm: number): void {
    log('WirelessSettingUtil setRssi:rssi', dBm);
    QxBleApi.setMeshRssi(AppGlobals.BROADCAST_ADDR, dBm);
  },

  /** Each device at the address reports its value with `onSettingRssiGot`. */
  getRssi(vAddr?: Address): void {
    log('WirelessSettingUtil getRssi:vAddr', vAddr);
    if (vAddr?.length) QxBleApi.getMeshRssi(vAddr);
  },
};
