import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import { logError } from '../../../core/log';
import { MainTab } from '../../../core/mainFrame';
import { Screen } from '../../../core/Screen';
import { findSharedHome } from '../../../home/transports/sharedHome';
import { becomeVisitor, visit } from '../../../home/transports/visit';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { pickCode } from '../../../platform/pictures';
import { CameraAccess } from '../../nearby/CameraAccess';

/** Opens a home that its owner shares by a code. */
export class ScanQR extends Screen<object, { tag?: string }> {
  state = {};
  readonly camera = new CameraAccess(this);

  /** The last code that was read, as it stays in front of the camera for a while. */
  private lastCode = '';
  private isLooking = false;

  protected override mounted(): void {
    this.camera.open();
  }

  protected override unmounted(): void {
    PingUtil.SCAN_QR_BY_BACK = false;
  }

  readonly seen = (code: string): void => {
    if (!code || code === this.lastCode || this.isLooking) return;
    this.lastCode = code;
    void this.enter(code);
  };

  /** The phone's photo library covers the app, which must not count as leaving it. */
  async openAlbum(): Promise<void> {
    PingUtil.SCAN_QR_BY_BACK = true;
    const code = await pickCode().catch(error => {
      logError('ScanQR picture', error);
      return '';
    });
    if (!this.isMounted || code === undefined) return;
    if (code) await this.enter(code);
    else refuse('qr_code_is_incorrect');
  }

  private async enter(code: string): Promise<void> {
    if (this.isLooking) return;
    this.isLooking = true;
    const home = await withProgress(findSharedHome(code));
    this.isLooking = false;
    if (!this.isMounted) return;
    if (home.error !== undefined) return toastShort(home.error);
    const isFirstWay = this.params.tag === 'Welcome';
    if (isFirstWay) becomeVisitor();
    void visit(home.mesh, home.shared);
    if (isFirstWay) return this.navigation.navigate('Main', { tag: 'ScanQR' });
    events.emit('loading', LoadingKind.JOIN);
    events.emit('tab', MainTab.HOME);
    this.navigation.navigate('Main');
  }
}
