import { ConfigStore } from '../../core/ConfigStore';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import { isIos } from '../../platform/os';
import { requestPermissions } from '../../platform/permissions';

const CAMERA = 'android.permission.CAMERA';
const ASK_AGAIN_MS = 1000;
const ASKING = 'camera';

/** Asks Android for the camera until the user allows it; meanwhile the page explains the reasons. iOS asks automatically. */
export class CameraAccess {
  readonly isGiven = observable(isIos);

  constructor(private readonly page: Screen<object>, private readonly given = () => {}) {}

  open(): void {
    if (isIos) this.given();
    else if (ConfigStore.getValue('cameraPermissions') === '1') void this.ask();
    else this.askSoon();
  }

  private askSoon(): void {
    this.page.after(ASKING, ASK_AGAIN_MS, () => void this.ask());
  }

  /** Schedules the next attempt first, as Android may never answer. */
  private async ask(): Promise<void> {
    this.askSoon();
    const granted = await requestPermissions([CAMERA]).catch(() => new Set<string>());
    if (!this.page.isMounted || this.isGiven.get()) return;
    if (!granted.has(CAMERA)) return this.askSoon();
    this.page.cancel(ASKING);
    ConfigStore.putValue('cameraPermissions', '1');
    this.isGiven.set(true);
    this.given();
  }
}
