import { atEndOf } from '../../../core/lifetimes';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { DeviceScan } from '../../../home/adding/DeviceScan';
import { knowPosition } from '../../../home/data/findPosition';
import type { OldDevice, ReplacementRules } from '../../../home/replacing/replacementRules';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { isOnCloud } from '../../../mesh/transport/transport';

/** "tooFar": the phone itself must reach the new device over Bluetooth. */
type Dialog = 'question' | 'tooFar' | 'found';

/** The dialogs before a new device replaces an offline one. */
export class Migration {
  readonly dialog = observable<Dialog | undefined>(undefined);
  readonly scan = new DeviceScan();
  private old?: OldDevice;

  constructor(page: Pick<Screen<object>, 'addCleanup'>, private readonly way: ReplacementRules) {
    page.addCleanup(() => this.close());
    page.addCleanup(atEndOf('mesh', () => this.close()));
  }

  ask(old: OldDevice): void {
    this.old = old;
    this.dialog.set(isOnCloud() || RemoteUtil.BLE_MANAGER_STATE === 'off' ? 'tooFar' : 'question');
  }

  search(): void {
    // Rhythms and sensors depend on the sun, so the new device needs the home's position for them.
    void knowPosition();
    this.dialog.set('found');
    const old = this.old!;
    this.scan.start(found => {
      if (found.btAddr !== old.btAddr) return this.way.offers(old, found);
      // The old device was reset and is back: no other device may take over its address.
      this.close();
      this.way.start(old, found);
      return false;
    });
  }

  confirm(): void {
    const device = this.scan.take();
    if (!device) return;
    this.dialog.set(undefined);
    this.way.start(this.old!, device);
  }

  close(): void {
    this.scan.stop();
    this.dialog.set(undefined);
  }
}
