import { AppGlobals } from '../../core/AppGlobals';
import { Timers } from '../../core/Timers';
import { QxBleApi } from '../../mesh/QxBleApi';
import type { KnownSettings } from './oldSettings';

/** A device takes so many frames one after another. */
const PAUSE_MS = 50;
/** It has so long to say what it has become, and the bridge to tell. */
const ANSWER_MS = 500;

/** Gives a device the old one's settings, again until it has them. */
export class SettingsWriter {
  private readonly timers = new Timers();
  private readonly endings: (() => void)[];
  private isAsked = false;
  /** The device has them. */
  isDone = false;

  /** `isSure`: the direct link loses nothing, but a mesh does. */
  constructor(btAddr: string, private readonly settings: KnownSettings, private readonly isSure: boolean, private readonly done: () => void) {
    // The mesh still knows the old device's other address.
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
    } else if (this.isSure) {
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
