import { isSupportV3, readFirmwareInfo, sendDataByBle } from '../../commands/directLink';
import { toastShort } from '../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { Timers } from '../../core/Timers';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { firmwareInfo } from '../../mesh/frames/firmware';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { LinkState } from '../../mesh/QxBleApi/linkState';
import { isIos } from '../../platform/os';
import { ReplaceUtil } from '../transports/ReplaceUtil';
import type { Reason, Replacement } from './Replacement';

const ANSWER_MS = 1000;
const AFTER_ANSWER_MS = 100;
/** Under its own address, the device only receives the old one. The link is closed after this time without a packet. */
const QUIET_MS = 1000;
const RECONNECT_MS = 1100;
const BUSY_MS = 50;

const UNFIT = '不支持V3+';
const say = (key: MessageKey) => toastShort(MessageCatalog.t(key));

/** The phone's direct link to the new device: under its own address, and later under the old one. */
export class ReplacementLink {
  /** Addresses under which the phone connects to the device directly. */
  private addresses: readonly string[];
  /** The address of the open link. */
  private linkedTo?: string;
  /** True while a link to the old address was requested but isn't ready. */
  isAwaited = false;
  /** True if the device has answered a request that only newer switches with a load understand. */
  private isFit = false;
  private readable: readonly string[] = [];
  /** Frames that have not been written yet. */
  private waiting: (readonly number[])[] = [];
  private readonly timers = new Timers();
  private readonly endings: (() => void)[];

  constructor(
    private readonly replacement: Pick<Replacement, 'btAddr' | 'found'>,
    private readonly owner: {
      ready(address: string): void;
      /** `reopen` connects to the device under the old address. */
      lost(reopen: () => void): void;
      /** The device doesn't support the direct link, and may get newer firmware. */
      unfit(): void;
      failed(reason: Reason): void;
    },
  ) {
    this.addresses = [replacement.btAddr, replacement.found.btAddr];
    this.endings = [
      QxBleApi.on('onDeviceStatusChanged', status => this.changed(status)),
      QxBleApi.on('onCharFound', ({ read }) => void (this.readable = read)),
      QxBleApi.on('onCharRead', ({ data }) => {
        const { appId } = firmwareInfo.read(data) ?? {};
        if (appId !== undefined) replacement.found.appId = appId;
      }),
      QxBleApi.on('onDataReceived', () => void (this.isFit = true)),
      QxBleApi.on('onDataGenerated', ({ data }) => this.write(data)),
    ];
  }

  get isReady(): boolean {
    return this.linkedTo !== undefined;
  }

  /** Connects to the old address. */
  open(): void {
    this.isAwaited = true;
    ReplaceUtil.connectByBle(this.replacement.btAddr);
  }

  private changed({ status, addr = '', vBtAddr = '' }: BridgeEvents['onDeviceStatusChanged']): void {
    const { btAddr, found } = this.replacement;
    switch (status) {
      case LinkState.READY:
        if (addr === this.linkedTo || !this.addresses.includes(addr)) return;
        say('connect_success');
        return this.opened(addr);
      case LinkState.DISCONNECTED:
        // The end of the link to the device's own address may be reported after the link to the old address is open.
        if (this.linkedTo === btAddr && addr === found.btAddr) return;
        say('disconnect');
        return this.closed(vBtAddr);
      case LinkState.RECONNECTING:
        return say('single_reconnection');
      case LinkState.TIMED_OUT:
        return this.owner.failed('connect_fail_out_time');
    }
  }

  private opened(address: string): void {
    this.linkedTo = address;
    const { pid, cid } = this.replacement.found;
    const hasLoad = DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid);
    if (hasLoad) readFirmwareInfo(this.readable);
    if (this.isFit || !hasLoad) return this.ready(address);
    isSupportV3();
    this.timers.after('answer', ANSWER_MS, () => {
      if (this.isFit) this.timers.after('answer', AFTER_ANSWER_MS, () => this.ready(address));
      else this.unanswered(address);
    });
  }

  private unanswered(address: string): void {
    const { btAddr } = this.replacement;
    if (address === btAddr) return this.owner.failed({ text: UNFIT });
    toastShort(UNFIT);
    this.addresses = [btAddr];
    this.linkedTo = undefined;
    QxBleApi.disconnect(address);
    this.owner.unfit();
  }

  private ready(address: string): void {
    if (address === this.replacement.btAddr) this.isAwaited = false;
    this.owner.ready(address);
  }

  private closed(phoneAddress: string): void {
    this.linkedTo = undefined;
    this.waiting = [];
    this.timers.end();
    this.owner.lost(() => {
      this.isAwaited = true;
      this.timers.after('reconnect', RECONNECT_MS, () => this.reopen(phoneAddress));
    });
  }

  /** An iPhone knows the device by another address and has to be told the real one. */
  private reopen(phoneAddress: string): void {
    if (!isIos) return this.open();
    ReplaceUtil.connectByBle(phoneAddress);
    ReplaceUtil.setTouchAddr(this.replacement.btAddr);
  }

  private write(frame: readonly number[]): void {
    this.waiting.push(frame);
    this.writeWaiting();
  }

  private writeWaiting(): void {
    const { pid, cid, btAddr: ownAddress } = this.replacement.found;
    while (this.waiting.length && sendDataByBle(this.waiting[0], pid, cid)) this.waiting.shift();
    if (this.waiting.length) this.timers.after('busy', BUSY_MS, () => this.writeWaiting());
    if (this.linkedTo === ownAddress) this.timers.after('leave', QUIET_MS, () => QxBleApi.disconnect(ownAddress));
  }

  /** Cancels all pending steps. The link still sends frames. */
  callOff(): void {
    this.timers.end();
  }

  end(): void {
    this.callOff();
    for (const end of this.endings) end();
    if (this.isReady || this.isAwaited) for (const { btAddr } of [this.replacement, this.replacement.found]) QxBleApi.disconnect(btAddr);
  }
}
