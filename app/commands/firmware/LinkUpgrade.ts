import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { atEndOf } from '../../core/lifetimes';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { FirmwareImage } from './FirmwareImage';
import { McuOtaUpgrader } from './McuOtaUpgrader';
import { QuellinOtaHelper } from './QuellinOtaHelper';
import { type LinkEvent, Upgrade } from './Upgrade';
import { ZorvikOtaHelper } from './ZorvikOtaHelper';

/** No image, or a device that speaks none of the protocols. */
const INVALID_IMAGE = 4;

/**
 * Firmware upgrade of the one device that the phone is about to link to. It starts when the link is ready, and reports its
 * progress with `ota_progress`. Only one can run: a new one ends the previous one.
 */
export class LinkUpgrade {
  static current?: LinkUpgrade;

  private readonly image: Promise<Uint8Array | undefined>;
  private percent = 0;
  private isBegun = false;
  private upgrade?: Upgrade;

  /** With `mcuAppId` the image is for the controller behind the device's Bluetooth module. */
  constructor(image: Promise<Uint8Array | undefined>, private readonly mcuAppId?: number) {
    this.image = image.catch(() => undefined);
    LinkUpgrade.current?.quit();
    LinkUpgrade.current = this;
    PingUtil.IS_OTAING = true;
  }

  /** `offered`: the characteristics of the device that can be written to. */
  async linked(mtu: number, offered: readonly string[]): Promise<void> {
    // The upgrade of a controller restarts with every new link, that of a device doesn't.
    if (this.isBegun && this.mcuAppId === undefined) return;
    this.isBegun = true;
    // Reports at once that the link is ready, as a large image takes long to its first percent.
    this.tell(AppGlobals.OTA_STATUS_PROGRESS, 0);
    const file = await this.image;
    if (LinkUpgrade.current !== this) return;
    this.upgrade?.quit();
    const protocols = this.mcuAppId === undefined ? [QuellinOtaHelper, ZorvikOtaHelper] : [McuOtaUpgrader(this.mcuAppId)];
    const protocol = protocols.find(({ characteristic }) => offered.some(uuid => uuid.toUpperCase() === characteristic.toUpperCase()));
    if (!file?.length || !protocol) return this.ended(INVALID_IMAGE);
    const steps = protocol.steps(new FirmwareImage(file, this.mcuAppId !== undefined), mtu, percent => {
      if (percent !== this.percent) this.tell(AppGlobals.OTA_STATUS_PROGRESS, percent);
    });
    this.upgrade = new Upgrade(steps, status => this.ended(status));
    this.upgrade.resume();
  }

  hear(event: LinkEvent): void {
    this.upgrade?.hear(event);
  }

  private tell(status: number, percent: number): void {
    this.percent = percent;
    events.emit('ota_progress', { status, percent });
  }

  private ended(status: number): void {
    this.quit();
    this.tell(status, this.percent);
  }

  /** Stops sending and reporting. */
  quit(): void {
    this.upgrade?.quit();
    if (LinkUpgrade.current !== this) return;
    LinkUpgrade.current = undefined;
    PingUtil.IS_OTAING = false;
  }
}

atEndOf('mesh', () => LinkUpgrade.current?.quit());
