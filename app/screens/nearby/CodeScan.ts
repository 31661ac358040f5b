import { refuse } from '../../core/guards';
import type { Screen } from '../../core/Screen';
import { addressIn } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { CameraAccess } from './CameraAccess';

/** Reported instead of a code when the user has closed the scanner. */
export const SCANNER_CLOSED = 'stopScan';

/** Scans the code on a device for its address. The phone's own scanner covers the page; without an address both close. */
export class CodeScan {
  readonly camera: CameraAccess;

  constructor(private readonly page: Screen<object>, private readonly take: (btAddr: string) => void) {
    this.camera = new CameraAccess(page, () => this.start());
  }

  listen(): void {
    const { page } = this;
    page.addCleanup(QxBleApi.on('onScanData', text => this.read(text)));
    page.addCleanup(() => {
      PingUtil.SCAN_QR_BY_BACK = false;
    });
    this.camera.open();
  }

  /** While the scanner covers the app, the app doesn't count as being in the background. */
  start(): void {
    PingUtil.SCAN_QR_BY_BACK = true;
    QxBleApi.startDefaultScanMode();
  }

  private read(text: string): void {
    const btAddr = addressIn(text);
    if (btAddr) return this.take(btAddr);
    if (text !== SCANNER_CLOSED) refuse('qr_code_is_incorrect');
    this.page.navigation.goBack();
  }
}
