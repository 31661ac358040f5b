import { LowPowerUtil } from '../../../home/configuration/LowPowerUtil';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { letSleep } from '../../../home/panels/savePanel';
import { QxBleApi } from '../../../mesh/QxBleApi';
import type { SwitchSetting } from './SwitchSetting';

const ASK_MS = 1000;
const PING_MS = 25_000;
/** So long it is kept awake after it has told its keys. */
const AWAKE_MS = 250_000;

/** A battery panel sleeps until somebody presses a key, and then has to be kept awake. */
export class Battery {
  private isAwake = false;
  private isKnown = false;

  constructor(private readonly page: SwitchSetting) {}

  start(): void {
    const { page } = this;
    const { btAddr } = page.params;
    page.endWith(QxBleApi.on('onLowPowerDeviceFound', found => {
      if (found.btAddr === btAddr) this.found(found.appid, `${found.appid} ${found.verMajor}.${found.verMinor}`);
    }));
    page.endWith(() => letSleep(btAddr));
    page.setState({ dialog: 'press' });
    this.ask();
  }

  /** Until it has told its keys. */
  ask(): void {
    MeshUtil.getButtonSetting(this.page.params.btAddr);
    this.page.after('battery', ASK_MS, () => this.ask());
  }

  /** Another page keeps it awake. */
  leave(): void {
    this.page.cancel('battery');
  }

  /** It has told its keys. */
  answered(): void {
    const { page } = this;
    const isFirst = !this.isKnown;
    this.isAwake = this.isKnown = true;
    page.after('asleep', AWAKE_MS, () => {
      this.isAwake = false;
      page.cancel('battery');
      page.setState({ dialog: 'press' });
    });
    this.closeQuestion();
    this.ping();
    if (isFirst) page.panelAnswered();
  }

  private ping(): void {
    LowPowerUtil.pingLowPower(this.page.params.btAddr);
    this.page.after('battery', PING_MS, () => this.ping());
  }

  /** Somebody has pressed a key, or it has answered a ping. */
  private found(appId: number, version: string): void {
    const { page } = this;
    const { btAddr } = page.params;
    LowPowerUtil.syncLowPowerTime(btAddr);
    this.closeQuestion();
    if (!this.isAwake) this.ask();
    if (version === page.state.version) return;
    page.setState({ appId, version });
    void page.checkFirmware();
    void ServerUtil.getDeviceVersion(btAddr, version).then(() => ServerUtil.getDeviceAppId(btAddr, appId));
  }

  private closeQuestion(): void {
    if (this.page.state.dialog === 'press') this.page.setState({ dialog: undefined });
  }
}
