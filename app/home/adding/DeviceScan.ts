import { LightUtil } from '../../commands/LightUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { tabOfProduct } from '../../core/deviceKinds';
import { events, type AppEvents } from '../../core/events';
import { refuse } from '../../core/guards';
import { observable } from '../../core/observable';
import { QxBleApi } from '../../mesh/QxBleApi';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { ScanUtil } from '../../mesh/transport/ScanUtil';

export type FoundDevice = AppEvents['scan_data'];

interface Scanned {
  /** In the order in which they were first heard. */
  found: readonly FoundDevice[];
  /** Address of the one that the user has chosen. */
  chosen?: string;
}

const nothing: Scanned = { found: [] };

/** Devices nearby that are in no mesh yet. The user chooses one of them. */
export class DeviceScan {
  readonly state = observable<Scanned>(nothing);
  private stopListening?: () => void;

  start(offers: (device: FoundDevice) => boolean): void {
    this.stop();
    this.stopListening = events.on('scan_data', device => {
      const { found } = this.state.get();
      if (offers(device) && !found.some(({ btAddr }) => btAddr === device.btAddr)) this.state.set({ ...this.state.get(), found: [...found, device] });
    });
    AppGlobals.IS_SCAN_DEVICE = true;
    QxBleApi.scanDevice();
    // The scan runs nevertheless, as a gateway may find devices too.
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') refuse('ble_state_tips1');
  }

  /** Lights up the chosen device to identify it. Not for curtains, which would move, and sensor switches, whose load would switch. */
  choose(btAddr: string): void {
    const { found, chosen } = this.state.get();
    const light = (address: string, isOn: boolean) => {
      const tab = tabOfProduct(found.find(device => device.btAddr === address)?.apperance ?? 0);
      if (tab !== 'curtain' && tab !== 'sensor') LightUtil.controlScanDevices(address, isOn);
    };
    if (chosen) light(chosen, false);
    if (chosen !== btAddr) light(btAddr, true);
    this.state.set({ found, chosen: chosen === btAddr ? undefined : btAddr });
  }

  /** Ends the scan with the chosen device; without one the user is asked to choose. */
  take(): FoundDevice | undefined {
    const { found, chosen } = this.state.get();
    const device = found.find(({ btAddr }) => btAddr === chosen);
    if (device) this.stop();
    else refuse('toast9');
    return device;
  }

  stop(): void {
    if (!this.stopListening) return;
    this.stopListening();
    this.stopListening = undefined;
    ScanUtil.stopScan();
    AppGlobals.IS_SCAN_DEVICE = false;
    this.state.set(nothing);
  }
}
