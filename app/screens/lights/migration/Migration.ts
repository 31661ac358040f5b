import { atEndOf } from '../../../core/lifetimes';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { DeviceScan } from '../../../home/adding/DeviceScan';
import { knowPosition } from '../../../home/data/findPosition';
import type { OldDevice, Way } from '../../../home/replacing/ways';
import { isOnCloud } from '../../../mesh/road/road';

/** Far from the devices nothing can be replaced. */
type Dialog = 'question' | 'tooFar' | 'found';

/** What a person is asked before a new device takes the place of an offline one. */
export class Migration {
  readonly dialog = observable<Dialog | undefined>(undefined);
  readonly scan = new DeviceScan();
  private old?: OldDevice;

  constructor(page: Pick<Screen<object>, 'endWith'>, private readonly way: Way) {
    page.endWith(() => this.close());
    page.endWith(atEndOf('mesh', () => this.close()));
  }

  ask(old: OldDevice): void {
    this.old = old;
    this.dialog.set(isOnCloud() ? 'tooFar' : 'question');
  }

  search(): void {
    // Rhythms and sensors go by the sun: what the new device is told of them needs the home's place.
    void knowPosition();
    this.dialog.set('found');
    const old = this.old!;
    this.scan.start(found => {
      if (found.btAddr !== old.btAddr) return this.way.offers(old, found);
      // It was reset and is alive again: nothing else may take its address.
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
