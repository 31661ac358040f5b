import { MeshUpgrade } from '../../../commands/firmware/MeshUpgrade';
import type { FirmwareFile } from '../../../commands/firmware/OtaUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { renewBridge } from './BridgeMethod';
import type { Runner } from './UpgradeMethod';

/** Share of the progress for sending, in percent. The rest is for the devices' restart. */
const SENT = 90;
const PING_COMPLETE = 1;
const LATEST_PING_MS = 120_000;
const CLOSE_MS = 15_000;
const LATEST_CLOSE_MS = 60_000;

/** Sends the image over the mesh to all devices of its kind. The upgrade is complete when they are back. */
export class MeshMethod {
  private percent = SENT;
  /** True after this attempt, as the next one waits for its own devices. */
  private isOver = false;
  /** Large meshes take longer. */
  private readonly stepMs = 100 * (10 + Math.floor(AppGlobals.ALL_DEVICES.length / 10));

  constructor(private readonly runner: Runner) {}

  start(file: FirmwareFile): void {
    this.follow(new MeshUpgrade(file, this.runner.params.appId));
  }

  /** Shows the progress of an upgrade, also of one that went on after its page had closed. */
  follow({ progress }: MeshUpgrade): void {
    const show = () => {
      const { percent, status } = progress.get();
      if (status === 'failed') return this.runner.fail();
      this.runner.progress(Math.floor((percent * SENT) / 100));
      if (status !== 'sent') return;
      void renewBridge(this.runner);
      this.awaitDevices();
    };
    this.runner.addCleanup(progress.watch(show));
    show();
  }

  private awaitDevices(): void {
    this.runner.after('restart', this.stepMs, () => {
      // Earlier reports were still about the old firmware.
      if (this.percent === SENT) this.runner.on('ping_load', phase => this.pinged(phase));
      // Some meshes return unchanged, and then nothing else starts a ping.
      if (this.percent === 100) return this.lookForDevices();
      this.runner.progress(++this.percent);
      this.awaitDevices();
    });
  }

  private lookForDevices(): void {
    this.runner.after('restart', LATEST_PING_MS, () => {
      this.isOver = true;
      this.runner.fail();
    });
    PingUtil.pingDataDelay(AppGlobals.ALL_DEVICES_NUM);
  }

  private pinged(phase: number): void {
    const { runner } = this;
    if (this.isOver) return;
    if (phase !== PING_COMPLETE) return runner.cancel('close');
    runner.cancel('restart');
    runner.complete('detecting_firmware_version');
    if (!runner.isPending('latestClose')) runner.after('latestClose', LATEST_CLOSE_MS, () => runner.close());
    runner.after('close', CLOSE_MS, () => runner.close());
  }
}
