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
import { hasLanBroker } from '../../mesh/road/road';
import { ScanUtil } from '../../mesh/road/ScanUtil';
import { ReplaceUtil } from '../roads/ReplaceUtil';
import { FirmwareFirst } from './FirmwareFirst';
import type { KnownSettings } from './oldSettings';
import type { Reason, Replacement } from './Replacement';
import { ReplacementLink } from './ReplacementLink';
import { SettingsWriter } from './SettingsWriter';

/** How far a new device has come in taking an old one's place, how long that may take, and what the person reads when it takes longer. */
const stages = {
  /** What the home knows of the old device is being read. Until then the phone stays where it is. */
  reading: [20_000, 'check_net'],
  /** It is being added to a mesh where it is alone with the phone. */
  adding: [30_000, 'connect_fail_out_time'],
  /** It is there and will be listed. */
  added: [30_000],
  /** It is too old for that, and gets newer firmware. Each sign of progress gives it as long again. */
  upgrading: [60_000],
  /** It has that, and will be added again. */
  upgraded: [60_000],
  /** It goes on under the old address and gets the old device's settings there, however often a link comes and goes. */
  inheriting: [60_000],
  /** It waits near the home's mesh to be found. */
  leaving: [60_000],
  /** It is being added to the home's mesh. */
  returning: [30_000],
} satisfies Record<string, [mostMs: number, message?: MessageKey]>;

type Stage = keyof typeof stages;

/** One new device on its way to an old one's place, up to where it answers there or cannot go on. */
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
    /** The same, but the person has read it already. */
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

  /** The old device was reset and is alive again: it needs nobody in its place, only its settings. */
  private get isSame(): boolean {
    return this.replacement.btAddr === this.replacement.found.btAddr;
  }

  /** It has been told the old address, and is looked for there. */
  private get isSought(): boolean {
    return this.stage === 'inheriting' && !this.writer;
  }

  /** Whoever hides the overlay ends no wait with it. */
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
    // It goes back to its own area. Gateways lead to all at once, but by Bluetooth the phone may be in another.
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
    // It needs neither a name nor a room, and is listed at once.
    AppGlobals.IS_ADD_SINGLE_DEVICE = false;
    if (!isBack) this.enter('added');
    else if (this.isSame) this.write();
    else this.owner.done(this.settings!);
  }

  private listed(devices: readonly BridgeDevice[]): void {
    const { btAddr, found } = this.replacement;
    const at = (address: string) => devices.find(({ btAddrStr }) => btAddrStr === address);
    found.units = (at(found.btAddr) ?? at(btAddr))?.unitInfoList.length ?? found.units;
    // A direct link that is on its way will do.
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

  /** The phone speaks to the device past the mesh from now on. */
  private linked(address: string): void {
    if (this.stage !== 'added' && !this.isSought) return;
    this.showMoving();
    QxBleApi.setDataTransmitByBLE(false);
    if (address === this.replacement.btAddr) this.write();
    else this.move();
  }

  /** Settings that were under way begin anew when the link is back. */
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

  /** The new device would be lost in a mesh that nobody opens again. The direct link still carries what it is told, until `end`. */
  undo(): void {
    const { btAddr, found } = this.replacement;
    const { stage } = this;
    const isInHomeMesh = this.isSame || !ReplaceUtil.isAway || stage === 'leaving' || stage === 'returning';
    this.stop();
    if (isInHomeMesh) return;
    if (!this.link?.isReady) QxBleApi.setDataTransmitByBLE(true);
    // Unless the new device may have the old address, that one belongs to a device which may be alive again.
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

/** The overlay has its whole time again. */
function showAnew(kind: number): void {
  events.emit('loading', LoadingKind.NONE);
  events.emit('loading', kind);
}

function scan(): void {
  AppGlobals.IS_SCAN_DEVICE = true;
  ScanUtil.scanDevice(true);
}
