import { AppGlobals } from '../../core/AppGlobals';
import { Timers } from '../../core/Timers';
import { QxBleApi } from '../../mesh/QxBleApi';
import type { KnownSettings } from './oldSettings';

/** Pause between two frames, which devices need. */
const PAUSE_MS = 50;
/** Time for the device to report its new state, and for the bridge to pass it on. */
const ANSWER_MS = 500;

/** Writes the old device's settings to another device, and repeats them until the device has them. */
export class SettingsWriter {
  private readonly timers = new Timers();
  private readonly endings: (() => void)[];
  private isAsked = false;
  /** True once the device has the settings. */
  isDone = false;

  /** `isReliable`: the direct link loses nothing, but a mesh does. */
  constructor(btAddr: string, private readonly settings: KnownSettings, private readonly isReliable: boolean, private readonly done: () => void) {
    // Uses Bluetooth addresses, as the mesh still knows the virtual address of the old device.
    AppGlobals.IS_CONTROL_BTADDR = true;
    this.endings = [QxBleApi.on('allDevices', devices => {
      const device = this.isAsked && devices.find(({ btAddrStr }) => btAddrStr === btAddr);
      if (device && settings.isPlaced(device)) this.finish();
    })];
    this.write(0);
  }

  private write(index: number): void {
    const { writes } = this.settings;
    this.isAsked = false;
    if (index < writes.length) {
      writes[index]();
      this.timers.after('next', PAUSE_MS, () => this.write(index + 1));
    } else if (this.isReliable) {
      this.finish();
    } else {
      this.timers.after('next', ANSWER_MS, () => this.ask());
    }
  }

  private ask(): void {
    this.isAsked = true;
    this.timers.after('next', ANSWER_MS, () => this.write(0));
    QxBleApi.allDevices();
  }

  private finish(): void {
    this.end();
    this.isDone = true;
    this.done();
  }

  end(): void {
    this.timers.end();
    for (const end of this.endings) end();
  }
}
