import { observable } from '../core/observable';
import type { Screen } from '../core/Screen';
import { LowPowerUtil } from '../home/configuration/LowPowerUtil';
import { ServerUtil } from '../home/data/ServerUtil';
import { letSleep } from '../home/panels/savePanel';
import { QxBleApi } from '../mesh/QxBleApi';

const ASK_MS = 1000;
const PING_MS = 25_000;
/** The device is kept awake this long after it has reported its settings. */
const AWAKE_MS = 250_000;

interface Device {
  btAddr: string;
  /** App id and version, as in "61904 2.4". */
  version: string;
  /** Requests the device's settings. */
  ask(): void;
  /** Called when the device has reported its settings for the first time. */
  answered(): void;
  /** Called when the device reports another firmware than before. */
  changed(appId: number, version: string): void;
}

/** A battery device sleeps until someone touches it, and then has to be kept awake while its page is open. */
export class BatteryDevice {
  /** True while the user is asked to touch the device. */
  readonly isWanted = observable(false);
  private isAwake = false;
  private isKnown = false;
  private isPassedOn = false;
  private version: string;

  constructor(private readonly page: Screen<object>, private readonly device: Device) {
    this.version = device.version;
  }

  /** `isTouched`: the device has just been woken on another page. */
  start(isTouched = false): void {
    const { page, device: { btAddr } } = this;
    page.addCleanup(QxBleApi.on('onLowPowerDeviceFound', found => {
      if (found.btAddr === btAddr) this.found(found.appid, `${found.appid} ${found.verMajor}.${found.verMinor}`);
    }));
    page.addCleanup(() => this.isPassedOn || letSleep(btAddr));
    this.isWanted.set(!isTouched);
    this.ask();
  }

  /** Repeats the request until the device has reported its settings. */
  private ask(): void {
    this.device.ask();
    this.page.after('battery', ASK_MS, () => this.ask());
  }

  /** The user confirms that the device is awake. */
  wake(): void {
    this.isWanted.set(false);
    this.ask();
  }

  /** Another page keeps the device awake, so this one stops requests and pings. */
  stopPolling(): void {
    this.page.cancel('battery');
  }

  /** Another page replaces this one and needs the device awake. */
  keepAwake(): void {
    this.isPassedOn = true;
  }

  /** The device has reported its settings. */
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

  /** The device was touched, or has answered a ping. */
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
