import { refuse } from '../../core/guards';
import type { Screen } from '../../core/Screen';
import { addressIn } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/road/PingUtil';
import { CameraAccess } from './CameraAccess';

/** In place of a code: the person has closed the scanner. */
export const SCANNER_CLOSED = 'stopScan';

/** Reads the address in the code on a device. The phone's own scanner lies over the page, which closes with it when there is no address. */
export class CodeScan {
  readonly camera: CameraAccess;

  constructor(private readonly page: Screen<object>, private readonly take: (btAddr: string) => void) {
    this.camera = new CameraAccess(page, () => this.start());
  }

  listen(): void {
    const { page } = this;
    page.endWith(QxBleApi.on('onScanData', text => this.read(text)));
    page.endWith(() => {
      PingUtil.SCAN_QR_BY_BACK = false;
    });
    this.camera.open();
  }

  /** The scanner covers the app, which is no time away. */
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
