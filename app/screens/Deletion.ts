import { AppGlobals } from '../core/AppGlobals';
import { isDemo } from '../core/conditions';
import { refuse, requireMesh } from '../core/guards';
import { observable } from '../core/observable';
import type { Screen } from '../core/Screen';
import { removeDevice } from '../home/configuration/deviceRemoval';
import { HttpUtil } from '../home/HttpUtil';
import { MeshUtil } from '../home/MeshUtil';
import { PingUtil } from '../mesh/transport/PingUtil';
import { isOnCloud } from '../mesh/transport/transport';

const WITH_OPENER = 2;

/** Deletes the device of a page. Then the page closes, together with the one that opened it. */
export class Deletion {
  readonly isAsking = observable(false);
  private isOwn = false;

  constructor(private readonly page: Screen<object>, readonly btAddr: string, private readonly isOnline: () => boolean, private readonly hasBattery = false) {}

  listen(): void {
    this.page.on('delete_device', address => {
      if (address !== this.btAddr) return;
      if (!this.isOwn) refuse('deleted_elsewhere');
      this.page.navigation.pop(WITH_OPENER);
    });
  }

  ask(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    // Not allowed remotely, as the device couldn't be added again from there. A downloaded theme leaves that to the user.
    if (AppGlobals.IS_THEME_IMAGE_LOCAL && !isDemo() && isOnCloud()) refuse('remote_control_tips3');
    else this.isAsking.set(true);
  }

  /**
   * Without the mesh, and until all devices have answered, a device may only seem offline. Then just its records would be deleted.
   * Battery devices are mostly asleep, and can always be deleted.
   */
  private requireDevices(): boolean {
    return this.hasBattery || (requireMesh() && (!PingUtil.awaitsDevices() || refuse('ping_toast1')));
  }

  async confirm(): Promise<void> {
    if (!isDemo() && (!this.requireDevices() || !(await HttpUtil.hasNetwork()))) return;
    // A second tap, or "Cancel", may have come meanwhile.
    if (!this.isAsking.get()) return;
    this.isAsking.set(false);
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.isOwn = true;
    removeDevice(this.btAddr, this.isOnline());
  }
}
