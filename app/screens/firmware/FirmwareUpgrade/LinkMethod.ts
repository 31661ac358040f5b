import { LinkUpgrade } from '../../../commands/firmware/LinkUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { refuse } from '../../../core/guards';
import { atEndOf } from '../../../core/lifetimes';
import { ReplaceUtil } from '../../../home/transports/ReplaceUtil';
import { reversedAddress } from '../../../mesh/control/addressing';
import { senderAddress } from '../../../mesh/control/sender';
import { isSent, QxBleApi } from '../../../mesh/QxBleApi';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { isOnBluetooth } from '../../../mesh/transport/transport';
import { isIos } from '../../../platform/os';
import type { Runner } from './UpgradeMethod';

const LEAVE_MS = 3000;
const SCAN_MS = 5000;
/** A device that sleeps opens no link until someone touches it. */
const LINK_MS = 60_000;
const CLOSE_MS = 1000;

/** The phone leaves the mesh, links itself to the one device, and comes back at the end, whichever that is. */
export class LinkMethod {
  private hasLeft = false;
  private isOver = false;
  private readonly upgrade: LinkUpgrade;

  constructor(private readonly runner: Runner, image: Uint8Array) {
    const { isMcu, appId } = runner.params;
    this.upgrade = new LinkUpgrade(Promise.resolve(image), isMcu ? appId : undefined);
  }

  start(): void {
    const { runner } = this;
    const { btAddr, isMcu } = runner.params;
    runner.on('ota_progress', report => this.reported(report));
    runner.addCleanup(QxBleApi.on('onMeshStatus', status => {
      if (status === MeshState.LOST && this.isWaiting('left')) this.connect();
    }));
    runner.after('link', LINK_MS, () => this.fail());
    if (isMcu) return this.leaveMesh();
    runner.addCleanup(QxBleApi.on('onDeviceExited', reply => {
      if (this.isWaiting('exit') && senderAddress(reply) === btAddr) this.leaveMesh();
    }));
    runner.after('exit', LEAVE_MS, () => this.leaveMesh());
    this.demand(() => QxBleApi.exitDevice(reversedAddress(btAddr)));
  }

  /** False if the upgrade is over, or if another attempt has replaced it. */
  private isWaiting(slot: string): boolean {
    return !this.isOver && this.runner.isPending(slot);
  }

  private leaveMesh(): void {
    this.runner.cancel('exit');
    if (!isOnBluetooth()) return this.connect();
    this.hasLeft = true;
    this.runner.addCleanup(atEndOf('mesh', () => {
      this.hasLeft = false;
    }));
    // If the phone had already lost the mesh, this isn't reported again.
    this.runner.after('left', LEAVE_MS, () => this.connect());
    QxBleApi.exitNet();
  }

  private connect(): void {
    const { btAddr, isMcu } = this.runner.params;
    this.runner.cancel('left');
    if (!isIos || !isMcu) return this.open(btAddr);
    const virtualAddress = QxBleApi.getVirtualAddr(btAddr);
    if (virtualAddress.length) this.open(virtualAddress);
    else this.find();
  }

  private open(address: string | readonly number[]): void {
    this.demand(() => ReplaceUtil.connectByBle(address));
  }

  /** Scans for the device, as iOS only knows it by an id of its own. */
  private find(): void {
    const { runner } = this;
    runner.addCleanup(QxBleApi.on('onMeshDeviceFound', found => {
      const device = found.find(({ btAddr }) => btAddr === runner.params.btAddr);
      if (!device?.uuid || !this.isWaiting('scan')) return;
      this.stopScan();
      this.open(device.uuid);
    }));
    runner.after('scan', SCAN_MS, () => {
      QxBleApi.scanMeshDevies(0);
      refuse('scan_failed_tips1');
      this.fail();
    });
    QxBleApi.scanMeshDevies(1);
  }

  private stopScan(): void {
    if (this.runner.isPending('scan')) QxBleApi.scanMeshDevies(0);
    this.runner.cancel('scan');
  }

  private demand(step: () => void): void {
    if (!isSent(step)) this.fail();
  }

  private reported({ status, percent }: { status: number; percent: number }): void {
    const { runner } = this;
    if (this.isOver) return;
    runner.cancel('link');
    if (status === AppGlobals.OTA_STATUS_PROGRESS) return runner.progress(percent);
    if (status !== AppGlobals.OTA_STATUS_OK) return this.fail();
    runner.complete();
    this.leave();
    runner.after('close', CLOSE_MS, () => runner.close());
  }

  private fail(): void {
    this.runner.fail();
    this.leave();
  }

  leave(): void {
    if (this.isOver) return;
    this.isOver = true;
    for (const slot of ['exit', 'left', 'link']) this.runner.cancel(slot);
    this.stopScan();
    this.upgrade.quit();
    QxBleApi.disconnect(this.runner.params.btAddr);
    if (this.hasLeft) QxBleApi.joinNet();
  }
}
