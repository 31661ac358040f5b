import { Screen } from '../../../core/Screen';
import { resetDevices } from '../../../mesh/control/deviceOperations';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { CodeScan } from '../CodeScan';

interface Params {
  /** The phone has left the mesh already. */
  isExitNet?: boolean;
  /** Called on closing with whether the phone has left the mesh, so that the opener can join it again. */
  callback?: (isExitNet?: boolean) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ResetDeviceByQR: Params;
  }
}

interface State {
  /** The device to reset, while the user is asked to confirm. */
  btAddr?: string;
}

/** Resets a device by the code on it, in whatever mesh it is. */
export class ResetDeviceByQR extends Screen<State, Params> {
  state: State = {};
  readonly code = new CodeScan(this, btAddr => this.setState({ btAddr }));
  private hasLeftMesh = false;

  protected override mounted(): void {
    this.code.listen();
  }

  protected override unmounted(): void {
    const { isExitNet, callback } = this.params;
    callback?.(this.hasLeftMesh || isExitNet);
  }

  reset(btAddr: string): void {
    this.hasLeftMesh = true;
    QxBleApi.exitNet();
    resetDevices(btAddr);
    this.navigation.goBack();
  }
}
