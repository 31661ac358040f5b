import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { addressIn } from '../../../mesh/control/addressing';
import { resetDevices } from '../../../mesh/control/deviceOperations';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { SCANNER_CLOSED } from '../../nearby/CodeScan';

declare module '../../../core/routes' {
  interface RouteParams {
    ResetDevice: undefined;
  }
}

interface State {
  typed: string;
  /** The device that the user is asked to confirm. */
  btAddr?: string;
}

/** Resets a device by its address, in whatever mesh it is. */
export class ResetDevice extends Screen<State> {
  state: State = { typed: '' };
  private hasLeftMesh = false;

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onScanData', text => text !== SCANNER_CLOSED && this.take(text)));
  }

  protected override unmounted(): void {
    PingUtil.SCAN_QR_BY_BACK = false;
    if (this.hasLeftMesh) QxBleApi.joinNet();
  }

  /** The phone's scanner covers the app, which must not count as leaving it. */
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
    this.close();
    if (!btAddr) return;
    this.hasLeftMesh = true;
    QxBleApi.exitNet();
    resetDevices(btAddr);
  }
}
