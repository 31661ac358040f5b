import { isDemo, isProvider } from '../core/conditions';
import { observable } from '../core/observable';
import type { Screen } from '../core/Screen';
import { type DescribedFirmware, readVersion, versionText } from '../home/data/newerFirmware';
import { MeshUtil } from '../home/MeshUtil';
import { panelFirmware } from '../home/panels/firmware';
import { unitsNow, watchUnits } from '../mesh/devices/units';

interface Device {
  btAddr: string;
  pid: number;
  cid: number;
  appId: number;
  /** App id and version, as in "61904 2.4"; empty until the device has reported it. */
  version: string;
  /** The catalogue's environment that lists the device's firmware, if not the default one. */
  environment?: string;
}

/** Wait before the next request if the firmware service can't be reached. */
const RETRY_MS = 10_000;

/** Calls `hear` when the device reports another version than before, as it may be upgraded while its pages are open. */
export function followVersion(page: Screen<object>, btAddr: string, hear: (version: string) => void): void {
  const reported = () => unitsNow().device(btAddr)?.version;
  let known = reported();
  page.addCleanup(watchUnits(() => {
    const version = reported();
    if (!version || version === known) return;
    known = version;
    hear(version);
  }));
}

/** Looks for newer firmware for the device of a page, and offers it to the user. */
export class FirmwareOffer {
  readonly offer = observable<DescribedFirmware | undefined>(undefined);
  readonly isAsking = observable(false);
  /** The version that the service was last asked about. */
  private asked?: string;

  /** `isOptional`: the page can be used whatever firmware the device has. */
  constructor(private readonly page: Screen<object>, readonly device: () => Device, private readonly isOptional = false) {}

  /** Passes each version that the device reports to `hear`, then checks for newer firmware. */
  follow(hear: (version: string) => void): void {
    followVersion(this.page, this.device().btAddr, version => {
      hear(version);
      void this.check();
    });
  }

  async check(): Promise<void> {
    const { version, pid, cid, environment } = this.device();
    const own = readVersion(version);
    if (!own || isDemo()) return;
    MeshUtil.suitFirmware(own);
    if (this.asked !== version) this.offer.set(undefined);
    this.asked = version;
    const { ok, offered } = await panelFirmware(own, pid, cid, environment);
    if (!this.page.isMounted || this.device().version !== version) return;
    if (!ok) return this.page.after('firmware', RETRY_MS, () => void this.check());
    this.offer.set(offered);
    this.isAsking.set(!!offered && isProvider());
  }

  get newVersion(): string {
    const offer = this.offer.get();
    return offer ? versionText(offer) : '';
  }

  /** Some firmware must be updated before the device can be configured. */
  private get isNeeded(): boolean {
    return !this.isOptional && !!this.offer.get()?.force;
  }

  close(): void {
    this.isAsking.set(false);
    if (this.isNeeded) this.page.navigation.goBack();
  }

  upgrade(): void {
    const { offer, newVersion } = { offer: this.offer.get(), newVersion: this.newVersion };
    this.close();
    if (!offer) return;
    const { btAddr, pid, cid, appId, version: currentVersion } = this.device();
    const { versionMajor, versionMinor, uri, descriptions } = offer;
    this.page.navigation.navigate('FirmwareUpgrade', {
      appId, currentVersion, newVersion, versionMajor, versionMinor, uri, descriptions, btAddr, pid, cid, uris: [uri], isAlone: this.isNeeded,
    });
  }
}
