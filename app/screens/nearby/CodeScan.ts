import { ConfigStore } from '../../core/ConfigStore';
import { refuse } from '../../core/guards';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import { addressIn } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/road/PingUtil';
import { isIos } from '../../platform/os';
import { requestPermissions } from '../../platform/permissions';

const CAMERA = 'android.permission.CAMERA';
const ASK_AGAIN_MS = 1000;
const ASKING = 'camera';
/** In place of a code: the person has closed the scanner. */
export const SCANNER_CLOSED = 'stopScan';

/** Reads the address in the code on a device. The phone's own scanner lies over the page, which closes with it when there is no address. */
export class CodeScan {
  /** iOS asks by itself. */
  readonly hasCamera = observable(isIos);

  constructor(private readonly page: Screen<object>, private readonly take: (btAddr: string) => void) {}

  listen(): void {
    const { page } = this;
    page.endWith(QxBleApi.on('onScanData', text => this.read(text)));
    page.endWith(() => {
      PingUtil.SCAN_QR_BY_BACK = false;
    });
    if (isIos) this.start();
    else if (ConfigStore.getValue('cameraPermissions') === '1') void this.ask();
    else this.askSoon();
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

  private askSoon(): void {
    this.page.after(ASKING, ASK_AGAIN_MS, () => void this.ask());
  }

  /** Android may also never answer. */
  private async ask(): Promise<void> {
    this.askSoon();
    const granted = await requestPermissions([CAMERA]).catch(() => new Set<string>());
    if (!this.page.isMounted || this.hasCamera.get()) return;
    if (!granted.has(CAMERA)) return this.askSoon();
    this.page.cancel(ASKING);
    ConfigStore.putValue('cameraPermissions', '1');
    this.hasCamera.set(true);
    this.start();
  }
}
