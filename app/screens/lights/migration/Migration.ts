import { LightUtil } from '../../../commands/LightUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events, type AppEvents } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { atEndOf } from '../../../core/lifetimes';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import type { OldDevice, Way } from '../../../home/replacing/ways';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { isOwnLink } from '../../../mesh/road/road';
import { ScanUtil } from '../../../mesh/road/ScanUtil';

type Found = AppEvents['scan_data'];

interface State {
  /** Far from the devices nothing can be replaced. */
  dialog?: 'question' | 'tooFar' | 'found';
  found: readonly Found[];
  /** Address of the device that shall take the old one's place. */
  chosen?: string;
}

const closed: State = { found: [] };

/** What a person is asked before a new device takes the place of an offline one. */
export class Migration {
  readonly state = observable<State>(closed);
  private old?: OldDevice;
  private endings: (() => void)[] = [];

  constructor(page: Pick<Screen<object>, 'endWith'>, private readonly way: Way) {
    page.endWith(() => this.close());
  }

  private show(change: Partial<State>): void {
    this.state.set({ ...this.state.get(), ...change });
  }

  ask(old: OldDevice): void {
    this.old = old;
    this.show({ dialog: isOwnLink() ? 'question' : 'tooFar' });
  }

  search(): void {
    this.endings = [events.on('scan_data', found => this.take(found)), atEndOf('mesh', () => this.close())];
    this.show({ dialog: 'found' });
    AppGlobals.IS_SCAN_DEVICE = true;
    QxBleApi.scanDevice();
  }

  private take(device: Found): void {
    const { found } = this.state.get();
    if (this.way.offers(this.old!, device) && !found.some(({ btAddr }) => btAddr === device.btAddr)) this.show({ found: [...found, device] });
  }

  /** The chosen one is lit, so that the person sees which it is. */
  choose(btAddr: string): void {
    const { chosen } = this.state.get();
    if (chosen) LightUtil.controlScanDevices(chosen, false);
    if (chosen !== btAddr) LightUtil.controlScanDevices(btAddr, true);
    this.show({ chosen: chosen === btAddr ? undefined : btAddr });
  }

  confirm(): void {
    const { found, chosen } = this.state.get();
    const device = found.find(({ btAddr }) => btAddr === chosen);
    if (!device) return void refuse('toast9');
    this.close();
    this.way.start(this.old!, device);
  }

  close(): void {
    if (this.endings.length) {
      ScanUtil.stopScan();
      AppGlobals.IS_SCAN_DEVICE = false;
    }
    for (const end of this.endings.splice(0)) end();
    this.state.set(closed);
  }
}
