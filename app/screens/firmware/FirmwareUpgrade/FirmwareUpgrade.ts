import { MeshUpgrade } from '../../../commands/firmware/MeshUpgrade';
import { firmwareName } from '../../../commands/firmware/OtaUtil';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import type { MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { ownFirmware } from '../ownFirmware';
import { BridgeMethod } from './BridgeMethod';
import { DownloadMethod } from './DownloadMethod';
import { GatewaySystemMethod } from './GatewaySystemMethod';
import { GatewayUpgrade } from './GatewayUpgrade';
import { MeshMethod } from './MeshMethod';
import type { FirmwareUpgradeParams, Runner, UpgradeMethod } from './UpgradeMethod';

interface State {
  phase: 'offered' | 'running' | 'failed' | 'completed';
  percent: number;
  /** What still goes on after the end. */
  goesOn?: MessageKey;
  notice?: MessageKey;
}

/** Brings one firmware to the devices that it is for, and stays until that has ended. */
export class FirmwareUpgrade extends Screen<State, FirmwareUpgradeParams> implements Runner {
  override state: State = { phase: 'offered', percent: 0 };
  readonly driven = new GatewayUpgrade(this);
  private method?: UpgradeMethod;

  protected override mounted(): void {
    // The bridge has gone on sending it since the user left.
    const { current } = MeshUpgrade;
    if (current?.name === firmwareName(this.params)) new MeshMethod(this).follow(current);
  }

  get canStart(): boolean {
    return this.state.phase === 'offered' || this.state.phase === 'failed';
  }

  start(): void {
    // An upgrade whose page was closed still needs the mesh.
    if (this.driven.isUpgradeRunning.get() || MeshUpgrade.current) return void refuse('other_ota_ing');
    if (this.driven.isOn.get()) return void this.driven.start();
    this.method = new (this.chooseMethod())(this);
    this.method.start();
  }

  private chooseMethod(): new (runner: Runner) => UpgradeMethod {
    const { appId, pid, cid } = this.params;
    const own = appId === 0 ? ownFirmware(pid, cid) : undefined;
    return own ? { gateway: GatewaySystemMethod, bridge: BridgeMethod }[own] : DownloadMethod;
  }

  progress(percent: number): void {
    this.setState({ phase: 'running', percent });
  }

  fail(): void {
    this.end({ phase: 'failed' });
  }

  complete(goesOn?: MessageKey): void {
    this.end({ phase: 'completed', percent: 100, goesOn });
  }

  private end(state: Partial<State>): void {
    PingUtil.IS_POWER_OTA = false;
    this.setState(state);
  }

  notice(text: MessageKey): void {
    this.setState({ notice: text });
  }

  closeNotice(): void {
    this.close();
    // Closes the settings pages below these two, as their device is restarting now.
    setTimeout(() => events.emit('gate_way_ota', 1));
  }

  close(): void {
    this.navigation.pop(this.params.isAlone ? 1 : 2);
  }

  protected override unmounted(): void {
    if (this.state.phase === 'running') this.method?.leave?.();
    Object.assign(PingUtil, { IS_OTAING: false, IS_POWER_OTA: false } satisfies Partial<typeof PingUtil>);
  }
}
