import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { Timers } from '../../../core/Timers';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { PingUtil } from '../../../mesh/road/PingUtil';

declare module '../../../core/routes' {
  interface RouteParams {
    ResetDevice: undefined;
  }
}

interface State {
  typed: string;
  /** The person is asked about this one. */
  btAddr?: string;
}

const ADVERTISING_MS = 2000;

/** The bridge has to end this also when the page has closed. */
const timers = new Timers();

/** Upper-case and joined by colons; undefined when the text is no Bluetooth address. */
export function addressIn(text: string): string | undefined {
  const digits = text.trim().replaceAll(':', '').toUpperCase();
  return /^[0-9A-F]{12}$/.test(digits) ? BleUtil.strInsert(digits, 2, ':') : undefined;
}

/** Resets a device by its address, in whatever mesh it is. */
export class ResetDevice extends Screen<State> {
  state: State = { typed: '' };
  private hasLeftMesh = false;

  protected override mounted(): void {
    this.endWith(QxBleApi.on('onScanData', text => this.take(text)));
  }

  protected override unmounted(): void {
    PingUtil.SCAN_QR_BY_BACK = false;
    if (this.hasLeftMesh) QxBleApi.joinNet();
  }

  /** The phone's scanner covers the app, which is no time away. */
  scan(): void {
    PingUtil.SCAN_QR_BY_BACK = true;
    QxBleApi.startDefaultScanMode();
  }

  private take(text: string): void {
    const btAddr = addressIn(text);
    if (btAddr) this.setState({ btAddr });
    else refuse('reset_tips2');
  }

  ask(): void {
    if (MeshUtil.authorityAdminOrUser()) this.take(this.state.typed);
  }

  close(): void {
    this.setState({ btAddr: undefined });
  }

  reset(): void {
    const { btAddr } = this.state;
    const address = btAddr && BleUtil.hexStringToBytesInv(btAddr);
    this.close();
    if (!address) return;
    this.hasLeftMesh = true;
    QxBleApi.exitNet();
    QxBleApi.resetDevice(address);
    timers.after('advertising', ADVERTISING_MS, () => QxBleApi.stopAdvertise());
  }
}
