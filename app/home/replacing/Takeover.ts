import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith } from '../../core/conditions';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import type { MessageKey } from '../../core/MessageCatalog';
import { Timers } from '../../core/Timers';
import type { BridgeDevice } from '../../core/types/mesh';
import { reversedAddress } from '../../mesh/control/addressing';
import { addSingleDevice, resetDevices } from '../../mesh/control/deviceOperations';
import { senderAddress } from '../../mesh/control/sender';
import { ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { ScanUtil } from '../../mesh/transport/ScanUtil';
import { hasLanBroker } from '../../mesh/transport/transport';
import { ReplaceUtil } from '../transports/ReplaceUtil';
import { FirmwareFirst } from './FirmwareFirst';
import type { KnownSettings } from './oldSettings';
import type { Reason, Replacement } from './Replacement';
import { ReplacementLink } from './ReplacementLink';
import { SettingsWriter } from './SettingsWriter';

/** The stages of a replacement, each with its timeout and the message that the user is shown after it. */
const stages = {
  /** The old device's settings are being loaded. Until then the phone stays where it is. */
  reading: [20_000, 'check_net'],
  /** The new device is being added to a temporary mesh, where it is alone with the phone. */
  adding: [30_000, 'connect_fail_out_time'],
  /** The new device has joined the temporary mesh, and will be listed. */
  added: [30_000],
  /** The new device's firmware is too old and is being upgraded. Each sign of progress restarts the timeout. */
  upgrading: [60_000],
  /** The new device has the newer firmware, and will be added again. */
  upgraded: [60_000],
  /** The new device uses the old address, and gets the old device's settings there, however often the link is interrupted. */
  inheriting: [60_000],
  /** The new device waits near the home's mesh to be found. */
  leaving: [60_000],
  /** The new device is being added to the home's mesh. */
  returning: [30_000],
} satisfies Record<string, [mostMs: number, message?: MessageKey]>;

type Stage = keyof typeof stages;

/** The steps of one replacement, until the new device answers under the old address or can't continue. */
export class Takeover {
  private stage: Stage | 'over' = 'reading';
  private settings?: KnownSettings;
  /** Only while the device is reached under the old address. */
  private writer?: SettingsWriter;
  private link?: ReplacementLink;
  private firmware?: FirmwareFirst;
  private readonly timers = new Timers();
  private readonly endings: (() => void)[];

  constructor(private readonly replacement: Replacement, private readonly owner: {
    done(settings: KnownSettings): void;
    failed(reason?: Reason): void;
    /** Like `failed`, but the user has been told already. */
    refused(): void;
  }) {
    this.endings = [
      events.on('add_single_device', address => this.wasAdded(address)),
      QxBleApi.on('allDevices', devices => this.listed(devices)),
      QxBleApi.on('onTouchStatus', ({ status }) => this.touched(status)),
      QxBleApi.on('onReconfigKeepSettingStatus', reply => this.kept(reply)),
      QxBleApi.on('onDiscoverableDeviceFound', found => this.discovered(found)),
    ];
    void this.begin();
  }

  /** True if the old device was reset and works again. It only needs its settings. */
  private get isSame(): boolean {
    return this.replacement.btAddr === this.replacement.found.btAddr;
  }

  /** True while the new device has received the old address, and is expected there. */
  private get isSought(): boolean {
    return this.stage === 'inheriting' && !this.writer;
  }

  /** Starts a timeout of its own, as other code may hide the overlay. */
  private enter(stage: Stage, overlay?: number): void {
    const [mostMs, message]: [number, MessageKey?] = stages[stage];
    this.stage = stage;
    this.timers.after('stage', mostMs, () => this.owner.failed(message));
    if (overlay !== undefined) showAnew(overlay);
  }

  private async begin(): Promise<void> {
    this.enter('reading', LoadingKind.CONNECT_FOR_REPLACEMENT);
    const settings = await this.replacement.read();
    if (this.stage !== 'reading') return;
    if (settings.error !== undefined) return this.owner.failed({ text: settings.error });
    this.settings = settings;
    showAnew(this.replacement.loading ?? LoadingKind.CONNECT_FOR_REPLACEMENT);
    if (!this.isSame) return this.add();
    // The device returns to its own area. Gateways reach all areas, but over Bluetooth the phone may be in another one.
    ReplaceUtil.isAway = !hasLanBroker();
    ReplaceUtil.joinInitMesh(false, this.replacement.btAddr);
    this.addBack(this.replacement.found);
  }

  private add(): void {
    if (!this.replacement.isWithoutLink) {
      this.link = new ReplacementLink(this.replacement, {
        ready: address => this.linked(address),
        lost: reopen => this.unlinked(reopen),
        unfit: () => void (this.stage === 'added' && this.join()),
        failed: reason => this.owner.failed(reason),
      });
    }
    this.join();
  }

  private join(): void {
    const { found, isWithoutLink } = this.replacement;
    this.enter('adding');
    ReplaceUtil.IS_REPLACE = !isWithoutLink;
    ReplaceUtil.joinNewMesh();
    addSingleDevice(found.btAddr, found.level);
  }

  private addBack({ btAddr, level }: { btAddr: string; level: number }): void {
    this.enter('returning');
    addSingleDevice(btAddr, level);
  }

  private discovered(device: BridgeEvents['onDiscoverableDeviceFound']): void {
    const { btAddr, found } = this.replacement;
    if (this.stage === 'leaving' && device.btAddr === btAddr) this.addBack(device);
    if (this.stage === 'upgraded' && device.btAddr === found.btAddr) this.add();
  }

  private wasAdded(address: string): void {
    const isBack = this.stage === 'returning';
    if (!isBack && this.stage !== 'adding') return;
    if (address === '0') return this.owner.refused();
    const { btAddr, found } = this.replacement;
    if (address !== (isBack ? btAddr : found.btAddr)) return;
    events.emit('loading', LoadingKind.DEVICE_JOINED);
    // The device needs neither a name nor a room, and is listed at once.
    AppGlobals.IS_ADD_SINGLE_DEVICE = false;
    if (!isBack) this.enter('added');
    else if (this.isSame) this.write();
    else this.owner.done(this.settings!);
  }

  private listed(devices: readonly BridgeDevice[]): void {
    const { btAddr, found } = this.replacement;
    const at = (address: string) => devices.find(({ btAddrStr }) => btAddrStr === address);
    found.units = (at(found.btAddr) ?? at(btAddr))?.unitInfoList.length ?? found.units;
    // If a direct link is being opened, the settings are written over that instead.
    if ((this.stage === 'added' || this.isSought) && at(btAddr) && !this.link?.isAwaited) return this.write();
    const device = this.stage === 'added' && at(found.btAddr);
    if (!device) return;
    this.showMoving();
    if (device.profileVer >= ProfileVerUtil.REPLACE_PROFILE_VERSION) this.move();
    else if (this.firmware) this.owner.failed('replace_device_tips1');
    else this.upgrade(device);
  }

  private showMoving(): void {
    if (!isBusyWith(LoadingKind.REPLACE)) showAnew(LoadingKind.REPLACE);
  }

  private upgrade(device: BridgeDevice): void {
    const goOn = () => this.enter('upgrading', LoadingKind.REPLACE);
    goOn();
    this.link?.end();
    this.firmware = new FirmwareFirst(device, {
      goesOn: goOn,
      done: () => {
        this.enter('upgraded', LoadingKind.REPLACE);
        scan();
      },
      failed: reason => this.owner.failed(reason),
    });
  }

  private move(): void {
    const { btAddr, found } = this.replacement;
    this.enter('inheriting');
    ReplaceUtil.replaceBtAddr(found.btAddr, btAddr);
  }

  private touched(status: number): void {
    if (!this.isSought || !this.link) return;
    if (status === 1) this.link.open();
    else this.owner.failed();
  }

  /** From now on, the phone uses the direct link instead of the mesh. */
  private linked(address: string): void {
    if (this.stage !== 'added' && !this.isSought) return;
    this.showMoving();
    QxBleApi.setDataTransmitByBLE(false);
    if (address === this.replacement.btAddr) this.write();
    else this.move();
  }

  /** If the link is lost while settings are written, this starts again when it is back. */
  private unlinked(reopen: () => void): void {
    if (this.stage !== 'inheriting') return;
    this.writer?.end();
    this.writer = undefined;
    reopen();
  }

  private write(): void {
    if (this.stage !== 'inheriting') this.enter('inheriting');
    this.showMoving();
    this.writer = new SettingsWriter(this.replacement.btAddr, this.settings!, !!this.link?.isReady, () => this.keep());
  }

  private keep(): void {
    if (this.isSame) this.owner.done(this.settings!);
    else ReplaceUtil.setConfigKeepSetting(this.replacement.btAddr);
  }

  private kept(reply: BridgeEvents['onReconfigKeepSettingStatus']): void {
    const { btAddr } = this.replacement;
    const sender = senderAddress(reply);
    if (this.stage !== 'inheriting' || !this.writer?.isDone || (sender && sender !== btAddr)) return;
    QxBleApi.exitDevice(reversedAddress(btAddr));
    ReplaceUtil.joinInitMesh(false, btAddr);
    this.enter('leaving', LoadingKind.REPLACE);
    scan();
  }

  /** Resets the new device, which would otherwise be lost in an abandoned mesh. The direct link still sends frames until `end`. */
  undo(): void {
    const { btAddr, found } = this.replacement;
    const { stage } = this;
    const isInHomeMesh = this.isSame || !ReplaceUtil.isAway || stage === 'leaving' || stage === 'returning';
    this.stop();
    if (isInHomeMesh) return;
    if (!this.link?.isReady) QxBleApi.setDataTransmitByBLE(true);
    // The old address is only reset if the new device may have it. Otherwise it belongs to the old device, which may work again.
    resetDevices(found.btAddr, ...(stage === 'inheriting' ? [btAddr] : []));
  }

  private stop(): void {
    this.stage = 'over';
    this.timers.end();
    this.link?.callOff();
    this.writer?.end();
    this.firmware?.end();
  }

  end(): void {
    this.stop();
    this.link?.end();
    for (const end of this.endings) end();
  }
}

/** Shows the overlay again, which restarts its timeout. */
function showAnew(kind: number): void {
  events.emit('loading', LoadingKind.NONE);
  events.emit('loading', kind);
}

function scan(): void {
  AppGlobals.IS_SCAN_DEVICE = true;
  ScanUtil.scanDevice(true);
}
