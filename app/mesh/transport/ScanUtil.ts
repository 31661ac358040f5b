import { QxBleApi } from '../QxBleApi';
import { hasLanBroker } from './transport';

/** Scans for devices that are not in any mesh yet. */
export const ScanUtil = {
  scanDevice(isOn: boolean): void {
    QxBleApi.API_scan_discoverable_dev(isOn);
  },

  stopScan(): void {
    if (hasLanBroker()) QxBleApi.API_scan_discoverable_dev(false);
    else QxBleApi.scanStopDevice();
  },
};
