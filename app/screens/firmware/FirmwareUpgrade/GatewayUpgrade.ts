import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { OtaUtil } from '../../../commands/firmware/OtaUtil';
import { gatewayUpgrade } from '../../../commands/gatewayUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { refuse } from '../../../core/guards';
import { observable } from '../../../core/observable';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { ownFirmware } from '../ownFirmware';
import type { Runner } from './UpgradeMethod';

const PAUSE_MS = 2000;
/** The end of another upgrade isn't reported. It counts as over when the network hasn't mentioned it for this long. */
const QUIET_MS = 60_000;

const hasGateway = () => AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR !== '' && AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION !== '';

/** The home gateway upgrades the devices of the mesh, whether this phone has asked for it or another. */
export class GatewayUpgrade {
  /** The gateway will run the upgrade, or is running it. */
  readonly isOn = observable(false);
  readonly percent = observable(0);
  /** Devices are being upgraded already, perhaps from here, so nothing else can start. */
  readonly isUpgradeRunning = observable(false);

  private question?: object;

  constructor(private readonly runner: Runner) {
    runner.addCleanup(QxBleApi.on('onChannelDataReceived', ({ channel }) => channel === OtaUtil.OTHER_OTA_ING && this.heardOfOthers()));
  }

  get isOffered(): boolean {
    const { pid, cid } = this.runner.params;
    return AppGlobals.IS_THEME_IMAGE_LOCAL && hasGateway() && !this.isOnDirectLink && !ownFirmware(pid, cid);
  }

  private get isOnDirectLink(): boolean {
    const { isMcu, pid = 0, cid = 0 } = this.runner.params;
    return isMcu || DeviceFunctionByPidCidUtil.isPower(pid, cid);
  }

  private heardOfOthers(): void {
    const { isMounted, canStart, params: { pid, cid } } = this.runner;
    // The network also reports this page's own upgrade.
    if (!isMounted || !canStart || this.isOnDirectLink || ownFirmware(pid, cid) === 'gateway') return;
    const isNews = !this.isUpgradeRunning.get();
    this.areAtWork();
    // Asks the gateway for its progress. The upgrade may also be run by another phone.
    if (isNews && hasGateway()) this.follow();
  }

  private areAtWork(): void {
    this.isUpgradeRunning.set(true);
    this.runner.after('others', QUIET_MS, () => this.isUpgradeRunning.set(false));
  }

  async start(): Promise<void> {
    this.isOn.set(true);
    this.areAtWork();
    const hasBegun = await gatewayUpgrade.startDevices(this.runner.params.uris);
    if (!this.runner.isMounted) return;
    if (hasBegun) return this.follow();
    this.isUpgradeRunning.set(false);
    refuse('toast29');
  }

  /** Turning it off also stops the gateway's upgrade. */
  async toggle(): Promise<void> {
    const wasOn = this.isOn.get();
    this.isOn.set(!wasOn);
    if (!wasOn) return;
    this.question = undefined;
    const isStopped = await gatewayUpgrade.stopDevices();
    if (!this.runner.isMounted) return;
    const isAtWork = this.isUpgradeRunning.get();
    if (isStopped) this.isUpgradeRunning.set(false);
    if (isStopped || isAtWork) this.follow();
    if (!isStopped && isAtWork) refuse('toast29');
  }

  private follow(delayMs = 0): void {
    const question = {};
    this.question = question;
    this.runner.after('gatewayDriven', delayMs, async () => {
      const progress = await gatewayUpgrade.devicesProgress();
      if (this.question !== question || !this.runner.isMounted || !this.runner.canStart) return;
      if (!progress) return this.follow(PAUSE_MS);
      if (!progress.length) return;
      const percent = progress.find(value => value < 100) ?? 100;
      // Where the switch is missing nobody could turn it off again.
      this.isOn.set(this.isOffered);
      this.areAtWork();
      this.percent.set(percent);
      if (percent === 100) this.runner.close();
      else this.follow(PAUSE_MS);
    });
  }
}
