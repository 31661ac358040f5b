import { QxBleApi } from '../QxBleApi';
import { RemoteUtil } from './RemoteUtil';

/** The scan for devices that are in no mesh yet. */
export const ScanUtil = {
  scanDevice(isOn: boolean): void {
    QxBleApi.API_scan_discoverable_dev(isOn);
  },

  stopScan(): void {
    if (RemoteUtil.IS_CONNECT_BY_BLE) QxBleApi.scanStopDevice();
    else QxBleApi.API_scan_discoverable_dev(false);
  },
};
