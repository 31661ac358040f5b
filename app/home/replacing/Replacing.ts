import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { Timers } from '../../core/Timers';
import type { BridgeDevice } from '../../core/types/mesh';
import { reversedAddress } from '../../mesh/control/addressing';
import { addSingleDevice } from '../../mesh/control/deviceOperations';
import { senderAddress } from '../../mesh/control/sender';
import { ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { hasLanBroker } from '../../mesh/road/road';
import { ScanUtil } from '../../mesh/road/ScanUtil';
import { ReplaceUtil } from '../roads/ReplaceUtil';
import { FirmwareFirst } from './FirmwareFirst';
import { ReplacementLink } from './ReplacementLink';
import type { OldSettings } from './oldSettings';

/** How far a new device has come in taking an old one's place. */
export type Stage =
  | 'none'
  /** It is being added to a mesh where it is alone with the phone. */
  | 'adding'
  /** It is there and will be listed. */
  | 'added'
  /** It is too old for that, and gets newer firmware. */
  | 'upgrading'
  /** It has that, and will be added again. */
  | 'upgraded'
  /** It has been told to go on under the old address, and is to be found there. */
  | 'moving'
  /** It gets the old device's settings. */
  | 'writing'
  /** It is to keep them on its way into the home's mesh. */
  | 'keeping'
  /** It waits near the home's mesh to be added. */
  | 'returning'
  /** It failed. Both devices are reset before the phone goes home. */
  | 'undoing';

export interface Replacement {
  /** Of the device that is dead. */
  btAddr: string;
  /** The new one, as the scan found it. */
  found: { btAddr: string; pid: number; cid: number; level: number };
  /** Reads what the home knows of the old device. */
  read(): Promise<OldSettings>;
  /** Without the direct link everything goes through the temporary mesh. */
  isWithoutLink?: boolean;
  /** The overlay while the new device is added. */
  loading?: number;
}

const ADDED_MS = 30_000;
const MOVED_MS = 60_000;
/** Between two signs of its progress, and until the device has started anew. */
const UPGRADED_MS = 60_000;
/** Devices that were reset leave the temporary mesh first. */
const RETURN_MS = 4000;
const RESET_MS = 2000;
/** A device takes so many frames one after another. */
const PAUSE_MS = 50;

/**
 * Puts a new device in the place of a dead one, one at a time. It belongs to no page, and always ends in
 * the home's mesh: there the new device answers under the old address, or the person has read why not.
 */
export class Replacing {
  stage: Stage = 'none';
  private replacement?: Replacement;
  private link?: ReplacementLink;
  private firmware?: FirmwareFirst;
  private settings?: Promise<OldSettings>;
  private readonly timers = new Timers();
  private endings: (() => void)[] = [];

  get isRunning(): boolean {
    return this.stage !== 'none';
  }

  /** The old device was reset and is alive again: it needs nobody in its place, only its settings. */
  private get isSame(): boolean {
    return this.replacement?.btAddr === this.replacement?.found.btAddr;
  }

  start(replacement: Replacement): void {
    if (this.isRunning) return;
    const { found, isWithoutLink, loading = LoadingKind.CONNECT_FOR_REPLACEMENT } = replacement;
    this.replacement = replacement;
    // Firmware that waited for another device is not for this one.
    LinkUpgrade.current?.quit();
    events.emit('loading', loading);
    this.settings = replacement.read();
    if (this.isSame) return this.addBack(found);
    ReplaceUtil.IS_REPLACE = !isWithoutLink;
    AppGlobals.REPLACE_BTADDR = found.btAddr;
    this.listen();
    this.add(replacement);
  }

  private add({ found, isWithoutLink }: Replacement): void {
    if (!isWithoutLink) {
      this.link = new ReplacementLink(this.replacement!, this.timers, {
        ready: address => this.linked(address),
        isWanted: () => this.stage === 'moving' || this.stage === 'writing',
        failed: reason => this.giveUp(reason),
      });
    }
    this.enter('adding', ADDED_MS, 'connect_fail_out_time');
    ReplaceUtil.joinNewMesh();
    addSingleDevice(found.btAddr, found.level);
  }

  private listen(): void {
    this.endings.push(
      events.on('add_single_device', address => this.wasAdded(address)),
      QxBleApi.on('allDevices', devices => this.listed(devices)),
      QxBleApi.on('onTouchStatus', ({ status }) => this.touched(status)),
      QxBleApi.on('onReconfigKeepSettingStatus', reply => this.kept(reply)),
      QxBleApi.on('onDiscoverableDeviceFound', found => {
        const { replacement } = this;
        if (this.stage === 'returning' && found.btAddr === replacement!.btAddr) addSingleDevice(found.btAddr, found.level);
        if (this.stage === 'upgraded' && found.btAddr === replacement!.found.btAddr) this.add(replacement!);
      }),
      atEndOf('mesh', () => this.leave()),
    );
  }

  /** Whoever hides the overlay ends no wait with it. */
  private enter(stage: Stage, mostMs: number, message?: MessageKey): void {
    this.stage = stage;
    this.timers.after('stage', mostMs, () => this.giveUp(message));
  }

  private wasAdded(address: string): void {
    const { btAddr, found } = this.replacement!;
    if (this.stage === 'adding' && address === found.btAddr) this.enter('added', ADDED_MS);
    // Whoever reports this has told the person.
    else if (this.stage === 'adding' || (this.stage === 'returning' && address !== btAddr)) this.goHome();
    else if (this.stage === 'returning' && this.isSame) void this.write();
    else if (this.stage === 'returning') this.succeed();
  }

  private listed(devices: readonly BridgeDevice[]): void {
    const { btAddr, found } = this.replacement!;
    const isThere = (address: string) => devices.some(({ btAddrStr }) => btAddrStr === address);
    // A direct link that is on its way will do.
    if ((this.stage === 'added' || this.stage === 'moving') && isThere(btAddr) && !this.link?.isAwaited) return void this.write();
    const device = this.stage === 'added' && devices.find(({ btAddrStr }) => btAddrStr === found.btAddr);
    if (!device) return;
    this.showMoving();
    if (device.profileVer >= ProfileVerUtil.REPLACE_PROFILE_VERSION) this.move();
    else if (this.firmware) this.giveUp('replace_device_tips1');
    else this.upgrade(device);
  }

  private showMoving(): void {
    if (!isBusyWith(LoadingKind.REPLACE)) this.showMovingAnew();
  }

  /** The overlay has its whole time again. */
  private showMovingAnew(): void {
    events.emit('loading', LoadingKind.NONE);
    events.emit('loading', LoadingKind.REPLACE);
  }

  private upgrade(device: BridgeDevice): void {
    const enter = (stage: Stage) => {
      this.enter(stage, UPGRADED_MS);
      this.showMovingAnew();
    };
    enter('upgrading');
    this.link?.end();
    this.firmware = new FirmwareFirst(device, this.timers, {
      goesOn: () => enter('upgrading'),
      done() {
        enter('upgraded');
        AppGlobals.IS_SCAN_DEVICE = true;
        ScanUtil.scanDevice(true);
      },
      failed: reason => this.giveUp(reason),
    });
  }

  private move(): void {
    const { btAddr, found } = this.replacement!;
    this.enter('moving', MOVED_MS);
    void ReplaceUtil.replaceBtAddr(found.btAddr, btAddr);
  }

  private touched(status: number): void {
    if (this.stage !== 'moving' || !this.link) return;
    if (status === 1) this.link.open();
    else this.giveUp();
  }

  /** The phone speaks to the device past the mesh from now on. */
  private linked(address: string): void {
    const { btAddr, found } = this.replacement!;
    if (this.stage !== 'added' && this.stage !== 'moving') return;
    this.showMoving();
    QxBleApi.setDataTransmitByBLE(false);
    AppGlobals.REPLACE_BTADDR = btAddr;
    if (address === btAddr) return void this.write();
    if (address !== found.btAddr) return;
    this.link!.leaveAfterwards();
    this.move();
  }

  private async write(): Promise<void> {
    const { replacement, link } = this;
    const isByLink = !!link?.isReady;
    this.stage = 'writing';
    this.showMoving();
    // The mesh still knows the old device's other address.
    AppGlobals.IS_CONTROL_BTADDR = true;
    const { error, writes } = await this.settings!;
    const isStill = () => this.stage === 'writing' && this.replacement === replacement;
    if (!isStill()) return;
    if (error !== undefined) return this.giveUp({ text: error });
    const next = (index: number): void => {
      if (!isStill()) return;
      // It begins anew when the link is back.
      if (isByLink && !link!.isReady) this.stage = 'moving';
      else if (index === writes.length) this.keep();
      else {
        writes[index]();
        this.timers.after('write', PAUSE_MS, () => next(index + 1));
      }
    };
    next(0);
  }

  private keep(): void {
    if (this.isSame) return this.succeed();
    this.stage = 'keeping';
    ReplaceUtil.setConfigKeepSetting(this.replacement!.btAddr);
  }

  private kept(reply: BridgeEvents['onReconfigKeepSettingStatus']): void {
    const { btAddr } = this.replacement!;
    const sender = senderAddress(reply);
    if (this.stage !== 'keeping' || (sender && sender !== btAddr)) return;
    QxBleApi.exitDevice(reversedAddress(btAddr));
    ReplaceUtil.joinInitMesh(false, btAddr);
    this.enter('returning', MOVED_MS);
    AppGlobals.IS_SCAN_DEVICE = true;
    ScanUtil.scanDevice(true);
  }

  private addBack({ btAddr, level }: Replacement['found']): void {
    this.listen();
    this.enter('returning', ADDED_MS);
    addSingleDevice(btAddr, level);
  }

  private succeed(): void {
    AppGlobals.IS_ADD_SINGLE_DEVICE = false;
    this.goHome();
    // The last word, after the one on the mesh that was joined.
    const end = QxBleApi.on('onMeshStatus', status => {
      if (status === MeshState.LOST || status === MeshState.JOINING) return;
      end();
      if (status === MeshState.JOINED) refuse('toast28');
    });
  }

  /** The person reads why. Other work that showed the same overlay ends like this too. */
  giveUp(reason: MessageKey | { text: string } = 'toast29'): void {
    if (this.stage === 'undoing') return;
    toastShort(typeof reason === 'string' ? MessageCatalog.t(reason) : reason.text || MessageCatalog.t('toast29'));
    events.emit('loading', LoadingKind.NONE);
    ScanUtil.stopScan();
    AppGlobals.IS_SCAN_DEVICE = false;
    if (!this.isRunning) this.endings.push(atEndOf('mesh', () => this.leave()));
    this.stage = 'undoing';
    this.timers.end();
    this.firmware?.end();
    this.reset();
    this.timers.after('advertise', RESET_MS, () => QxBleApi.stopAdvertise());
    this.timers.after('home', RETURN_MS, () => this.goHome());
  }

  /** Otherwise the new device would stay in a mesh that nobody opens again. In the home's own mesh the old address may belong to a device that works. */
  private reset(): void {
    const { replacement, link } = this;
    if (!replacement || !ReplaceUtil.isAway) return;
    if (!link?.isReady) QxBleApi.setDataTransmitByBLE(true);
    for (const address of [replacement.found.btAddr, replacement.btAddr]) QxBleApi.resetDevice(reversedAddress(address));
  }

  private goHome(): void {
    this.end();
    ReplaceUtil.joinInitMesh();
    events.emit('loading', hasLanBroker() ? LoadingKind.NONE : LoadingKind.JOIN);
  }

  /** The person has gone to another home or area, which the phone is about to join. */
  private leave(): void {
    const wasUndoing = this.stage === 'undoing';
    if (isBusyWith(LoadingKind.CONNECT_FOR_REPLACEMENT, LoadingKind.DEVICE_JOINED, LoadingKind.REPLACE)) events.emit('loading', LoadingKind.NONE);
    this.reset();
    this.end();
    ReplaceUtil.leaveNewMesh();
    if (!wasUndoing) refuse('toast29');
  }

  private end(): void {
    ScanUtil.stopScan();
    Object.assign(AppGlobals, { IS_SCAN_DEVICE: false, REPLACE_BTADDR: '' } satisfies Partial<typeof AppGlobals>);
    ReplaceUtil.IS_REPLACE = false;
    this.timers.end();
    this.link?.end();
    this.firmware?.end();
    for (const end of this.endings.splice(0)) end();
    this.link = this.firmware = this.settings = this.replacement = undefined;
    this.stage = 'none';
  }
}

export const replacing = new Replacing();
