import { WirelessSettingUtil } from '../../../commands/WirelessSettingUtil';
import type { MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { askWhenReached } from '../../askWhenReached';

declare module '../../../core/routes' {
  interface RouteParams {
    WirelessSetting: undefined;
  }
}

/** In dBm. */
export const thresholds: { value: number; name: MessageKey }[] = [
  { value: -90, name: 'conventional' }, { value: -95, name: 'balanced' }, { value: -100, name: 'better' },
];

/** Address of the device through which the phone is connected to the mesh. */
const CONNECTED_DEVICE = [1, 0, 0, 0];

interface State {
  /** 0 until a device has reported one of the thresholds, or the user has chosen one. */
  rssi: number;
}

/** Sets how weak a signal the devices of the mesh still accept. */
export class WirelessSetting extends Screen<State> {
  state: State = { rssi: 0 };
  private isChosen = false;

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onSettingRssiGot', ({ setting_rssi: rssi }) => {
      const isKnown = thresholds.some(({ value }) => value === rssi);
      if (isKnown && !this.isChosen) this.setState({ rssi });
    }));
    askWhenReached(this, () => WirelessSettingUtil.getRssi(CONNECTED_DEVICE));
  }

  choose(rssi: number): void {
    this.isChosen = true;
    this.setState({ rssi });
  }

  confirm(): void {
    const { rssi } = this.state;
    if (rssi) {
      if (!MeshUtil.authorityAdminOrUser()) return;
      WirelessSettingUtil.setRssi(rssi);
    }
    this.navigation.goBack();
  }
}
