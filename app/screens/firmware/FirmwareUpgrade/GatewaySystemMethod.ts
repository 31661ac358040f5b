import { gatewayUpgrade } from '../../../commands/gatewayUpgrade';
import { refuse } from '../../../core/guards';
import { withTimeout } from '../../../core/withTimeout';
import { toldIp } from '../../../mesh/control/gateways';
import { QxBleApi } from '../../../mesh/QxBleApi';
import type { Runner, UpgradeMethod } from './UpgradeMethod';

const READY_MS = 3000;
const STEP_MS = 1000;
const CHECK_MS = 2000;
const NOTICE_MS = 1000;

/**
 * The home gateway installs its own firmware without reporting its progress. So the progress shown is an estimate,
 * which ends early when the gateway is back with the new one.
 */
export class GatewaySystemMethod implements UpgradeMethod {
  private percent = 0;
  private isOver = false;

  constructor(private readonly runner: Runner) {}

  start(): void {
    this.runner.progress(0);
    void this.install();
  }

  private async install(): Promise<void> {
    const { runner } = this;
    const isReady = await withTimeout(READY_MS, gatewayUpgrade.isReady());
    if (!runner.isMounted) return;
    if (!isReady) {
      refuse('other_ota_ing');
      return runner.navigation.goBack();
    }
    this.step();
    // The gateway has joined the LAN again.
    runner.addCleanup(QxBleApi.on('onIpCurrentGet', reply => {
      if (!this.isOver && toldIp(reply, runner.params.btAddr)) this.checkSoon();
    }));
    const hasBegun = await gatewayUpgrade.install();
    if (hasBegun || this.isOver || !runner.isMounted) return;
    this.end();
    runner.fail();
  }

  private step(): void {
    this.runner.after('gatewayStep', STEP_MS, () => {
      if (this.percent === 100) return this.finish();
      this.advance();
      this.step();
    });
  }

  private advance(): void {
    if (this.percent < 100) this.runner.progress(++this.percent);
  }

  private checkSoon(): void {
    const { runner } = this;
    runner.after('gatewayCheck', CHECK_MS, async () => {
      this.advance();
      const own = await gatewayUpgrade.check();
      if (this.isOver || !runner.isMounted) return;
      if (own?.update === false) this.finish(NOTICE_MS);
      else this.checkSoon();
    });
  }

  private finish(noticeMs = 0): void {
    this.end();
    this.runner.complete();
    this.runner.after('gatewayNotice', noticeMs, () => this.runner.notice('gate_way_upgrade_tips1'));
  }

  private end(): void {
    this.isOver = true;
    this.runner.cancel('gatewayStep');
    this.runner.cancel('gatewayCheck');
  }
}
