import { observable } from '../core/observable';
import type { Screen } from '../core/Screen';
import { LowPowerUtil } from '../home/configuration/LowPowerUtil';
import { ServerUtil } from '../home/data/ServerUtil';
import { letSleep } from '../home/panels/savePanel';
import { QxBleApi } from '../mesh/QxBleApi';

const ASK_MS = 1000;
const PING_MS = 25_000;
/** So long it is kept awake after it has told what it keeps. */
const AWAKE_MS = 250_000;

interface Device {
  btAddr: string;
  /** "61904 2.4" */
  version: string;
  /** Asks for what it keeps. */
  ask(): void;
  /** It has told that for the first time. */
  answered(): void;
  /** It runs another firmware than was known. */
  changed(appId: number, version: string): void;
}

/** A battery device sleeps until somebody touches it, and then has to be kept awake while its page is open. */
export class BatteryDevice {
  /** The person is asked to touch it. */
  readonly isWanted = observable(false);
  private isAwake = false;
  private isKnown = false;
  private isPassedOn = false;
  private version: string;

  constructor(private readonly page: Screen<object>, private readonly device: Device) {
    this.version = device.version;
  }

  /** `isTouched`: it has just been woken on another page. */
  start(isTouched = false): void {
    const { page, device: { btAddr } } = this;
    page.endWith(QxBleApi.on('onLowPowerDeviceFound', found => {
      if (found.btAddr === btAddr) this.found(found.appid, `${found.appid} ${found.verMajor}.${found.verMinor}`);
    }));
    page.endWith(() => this.isPassedOn || letSleep(btAddr));
    this.isWanted.set(!isTouched);
    this.ask();
  }

  /** Until it has told what it keeps. */
  private ask(): void {
    this.device.ask();
    this.page.after('battery', ASK_MS, () => this.ask());
  }

  /** The person says that it is awake. */
  wake(): void {
    this.isWanted.set(false);
    this.ask();
  }

  /** Another page keeps it awake. */
  leave(): void {
    this.page.cancel('battery');
  }

  /** Another page takes the place of this one, and wants it awake. */
  passOn(): void {
    this.isPassedOn = true;
  }

  /** It has told what it keeps. */
  answered(): void {
    const isFirst = !this.isKnown;
    this.isAwake = this.isKnown = true;
    this.page.after('asleep', AWAKE_MS, () => {
      this.isAwake = false;
      this.page.cancel('battery');
      this.isWanted.set(true);
    });
    this.isWanted.set(false);
    this.ping();
    if (isFirst) this.device.answered();
  }

  private ping(): void {
    LowPowerUtil.pingLowPower(this.device.btAddr);
    this.page.after('battery', PING_MS, () => this.ping());
  }

  /** Somebody has touched it, or it has answered a ping. */
  private found(appId: number, version: string): void {
    const { btAddr } = this.device;
    LowPowerUtil.syncLowPowerTime(btAddr);
    this.isWanted.set(false);
    if (!this.isAwake) this.ask();
    if (version === this.version) return;
    this.version = version;
    this.device.changed(appId, version);
    void ServerUtil.getDeviceVersion(btAddr, version).then(() => ServerUtil.getDeviceAppId(btAddr, appId));
  }
}
