import { AppGlobals } from '../../core/AppGlobals';
import { atEndOf } from '../../core/lifetimes';
import { observable } from '../../core/observable';
import { Timers } from '../../core/Timers';
import { setOtaTime } from '../../mesh/control/gateways';
import { isSent, QxBleApi } from '../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { hasLanBroker } from '../../mesh/transport/transport';
import { AppIdUtil } from '../AppIdUtil';
import type { FirmwareFile } from './OtaUtil';

interface Progress {
  /** Of the image. */
  percent: number;
  /** `sent`: the devices have all of it, and restart. */
  status: 'sending' | 'sent' | 'failed';
}

interface Frame {
  /** Resolves with true if the broker has the frame. */
  send(): Promise<boolean>;
  ended(isDelivered: boolean): void;
}

/** What gateways take in one packet. */
const MTU = 200;
/** How long devices wait for more, in their own unit, by the size of the largest mesh. */
const periods: readonly [upTo: number, period: number][] = [[50, 20], [100, 30], [Infinity, 50]];
const BROKER_MS = 60_000;
/** A large mesh takes its time between two reports. */
const SILENCE_MS = 300_000;

/**
 * Firmware upgrade of all devices of a kind. The mesh bridge sends it, whether or not a page shows it. If gateways carry the frames,
 * the bridge hands them to the app, which publishes them one at a time. A new upgrade replaces the previous one.
 */
export class MeshUpgrade {
  static current?: MeshUpgrade;

  /** Name of the image file. */
  readonly name: string;
  readonly progress = observable<Progress>({ percent: 0, status: 'sending' });
  /** The upgrade is for the gateways themselves. */
  readonly isForGateway: boolean;

  private readonly frames: Frame[] = [];
  private isCarrying = false;
  /** The bridge has no more frames to make. */
  private isWhole = false;
  private readonly timers = new Timers();
  private readonly stopHearing: () => void;

  constructor({ folder, name }: FirmwareFile, appId: number) {
    MeshUpgrade.current?.quit();
    MeshUpgrade.current = this;
    this.name = name;
    this.isForGateway = AppIdUtil.isGateway(appId);
    this.stopHearing = QxBleApi.on('onOtaStatus', ({ status, percent }) => this.reported(status, percent));
    const deviceCount = hasLanBroker() ? throughGateways() : AppGlobals.ALL_DEVICES_NUM;
    PingUtil.IS_OTAING = true;
    this.awaitReport();
    if (!isSent(() => QxBleApi.otaUpdate(folder, name, deviceCount))) this.end('failed');
  }

  private awaitReport(): void {
    this.timers.after('report', SILENCE_MS, () => this.end('failed'));
  }

  private reported(status: number, percent: number): void {
    this.awaitReport();
    if (status === AppGlobals.OTA_STATUS_PROGRESS) {
      if (percent >= 100) PingUtil.IS_OTAING = false;
      return this.progress.set({ percent, status: 'sending' });
    }
    if (status !== AppGlobals.OTA_STATUS_OK) return this.end('failed');
    this.isWhole = true;
    this.timers.cancel('report');
    void this.carryOn();
  }

  get isCarryingFrames(): boolean {
    return this.frames.length > 0;
  }

  /** Queues a frame. Resolves with true once the broker has it. */
  carry(send: Frame['send']): Promise<boolean> {
    return new Promise(ended => {
      this.frames.push({ send, ended });
      void this.carryOn();
    });
  }

  /** Also called when the broker is back: frames that it has not accepted are sent again. */
  async carryOn(): Promise<void> {
    if (this.isCarrying) return;
    this.isCarrying = true;
    let isDelivered = true;
    while (isDelivered && this.frames.length) {
      isDelivered = await this.frames[0].send();
      if (isDelivered) this.frames.shift()?.ended(true);
    }
    this.isCarrying = false;
    if (MeshUpgrade.current !== this) return;
    if (isDelivered) this.timers.cancel('broker');
    else if (!this.timers.isPending('broker')) this.timers.after('broker', BROKER_MS, () => this.end('failed'));
    if (isDelivered && this.isWhole) this.end('sent');
  }

  /** To be called when the frames can no longer reach the devices. */
  lose(): void {
    this.end('failed');
  }

  private end(status: 'sent' | 'failed'): void {
    this.quit();
    this.progress.set({ percent: this.progress.get().percent, status });
  }

  private quit(): void {
    this.stopHearing();
    this.timers.end();
    for (const { ended } of this.frames.splice(0)) ended(false);
    if (MeshUpgrade.current !== this) return;
    MeshUpgrade.current = undefined;
    PingUtil.IS_OTAING = false;
  }
}

/** Prepares the devices, and returns how many the largest mesh has. */
function throughGateways(): number {
  QxBleApi.setRealMtu(MTU);
  const deviceCount = Math.max(0, ...GatewayAppProtocol.MESH_NUMBER.map(({ meshNum }) => meshNum));
  setOtaTime(periods.find(([upTo]) => deviceCount <= upTo)![1]);
  return deviceCount;
}

atEndOf('mesh', () => MeshUpgrade.current?.lose());
