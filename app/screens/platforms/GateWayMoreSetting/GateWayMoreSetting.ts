import { type AutomaticUpdates, gatewaySystem, SINGLE_GATEWAY } from '../../../commands/gatewaySystem';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { resetGateway } from '../../../home/gateway/gatewayRemoval';
import { isOfOtherArea } from '../../../home/gateway/servingGateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { canUpgradeGateways } from '../../../home/panels/firmware';
import { ask, write } from '../../../mesh/control/ask';
import { GatewayType, isAnyBridge } from '../../../mesh/devices/gatewayTypes';
import { unitsNow, watchUnits } from '../../../mesh/devices/units';
import { isIpAddress } from '../../../mesh/frames/gatewayAddress';
import { gatewayBaudRate, gatewayBroker } from '../../../mesh/frames/gateways';
import { isOnCloud } from '../../../mesh/transport/transport';
import { LiveSettings, writableSetting } from '../../LiveSettings';
import { mayChangeHome } from '../../mayChangeHome';
import { TripleTap } from '../../TripleTap';

interface MoreParams {
  btAddr: string;
  gateWayType?: number;
  /** Firmware version of its own system or module. */
  version?: string;
  /** Firmware version of its Bluetooth part. */
  btVersion?: string;
  /** There is newer firmware for the system or module, and for the Bluetooth part. */
  isOta?: boolean;
  isBtOta?: boolean;
  isLine?: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    GateWayMoreSetting: MoreParams;
  }
}

interface State {
  version: string;
  btVersion: string;
  backlight: number;
  /** Reported by the home gateway; undefined until then. */
  system?: string;
  appId?: number;
  isInstalling: boolean;
  /** What only a technician needs. */
  isForTechnicians: boolean;
  /** Address of the home gateway for which a bridge looks, as reported by the bridge or typed by the user. */
  host?: string;
  isSaving: boolean;
  dialog?: 'hours' | 'reset';
}

const POLL_MS = 5000;
/** The broker of the home gateway on the LAN. */
const LAN_BROKER_PORT = '1883';
const RELEASED = 1;

/** What is rarely needed of a gateway: firmware, logs, and the way back to its first state. */
export class GateWayMoreSetting extends Screen<State, MoreParams> {
  readonly type = this.params.gateWayType;
  /** This type has a light and a serial port. */
  readonly isHomeKit = this.type === GatewayType.GATE_WAY_TYPE_HOMEKIT;
  readonly isHomeGateway = this.isHomeKit && !isOfOtherArea(this.params.btAddr);
  readonly isBridge = isAnyBridge(this.type);
  state: State = { version: this.params.version ?? '', ...this.known(), isInstalling: false, isForTechnicians: false, isSaving: false };

  readonly settings = new LiveSettings<{ updates: AutomaticUpdates; baud: { baudRate: number } }>(this, this.params.btAddr, {
    updates: { read: gatewaySystem.automaticUpdates, write: gatewaySystem.setAutomaticUpdates },
    baud: writableSetting(this.params.btAddr, gatewayBaudRate),
  });
  private readonly titleTaps = new TripleTap();
  private isOwnReset = false;

  protected override mounted(): void {
    const { btAddr } = this.params;
    this.addCleanup(watchUnits(() => this.setState(this.known())));
    this.on('gate_way_ota', () => this.navigation.goBack());
    // Its own page below closes, too.
    this.on('delete_device', address => address === btAddr && (this.isOwnReset ? this.navigation.pop(2) : this.closeAsDeleted()));
    if (this.isHomeGateway) void this.readSystem();
    if (this.isBridge) void this.readHost();
  }

  /** As the mesh has it now. */
  private known(): Pick<State, 'btVersion' | 'backlight'> {
    const { btAddr, btVersion = '' } = this.params;
    const unit = unitsNow().device(btAddr);
    // A light that is off keeps the level to which it returns.
    return { btVersion: unit?.version || btVersion, backlight: unit?.onOff ? unit.level : 0 };
  }

  private async readHost(): Promise<void> {
    const broker = await ask(this.params.btAddr, gatewayBroker);
    if (broker) this.setState({ host: this.state.host ?? broker.host });
    else this.after('host', POLL_MS, () => void this.readHost());
  }

  private async readSystem(): Promise<void> {
    const info = await gatewaySystem.info();
    if (!info) return this.after('system', POLL_MS, () => void this.readSystem());
    this.setState(info);
    if (info.appId === SINGLE_GATEWAY) return;
    void this.settings.probe(['updates']);
    void this.readStatus();
  }

  private async readStatus(): Promise<void> {
    const wasInstalling = this.state.isInstalling;
    const isInstalling = (await gatewaySystem.isInstalling()) ?? wasInstalling;
    this.setState({ isInstalling });
    if (isInstalling) this.after('system', POLL_MS, () => void this.readStatus());
    else if (wasInstalling) void this.readSystem();
  }

  tapTitle(): void {
    if (!this.titleTaps.tap() || this.state.isForTechnicians) return;
    this.setState({ isForTechnicians: true });
    if (this.isHomeKit) this.settings.load(['baud']);
  }

  get isOnline(): boolean {
    return this.params.isLine !== false || !!unitsNow().device(this.params.btAddr);
  }

  private mayChange = (): boolean => (this.isOnline || refuse('toast21')) && MeshUtil.authorityAdminOrUser();

  /** False when it was refused. */
  setBacklight(percent: number): boolean {
    const isTaken = this.mayChange();
    if (isTaken) MeshUtil.gatewaySetBgLevel(this.params.btAddr, 0, percent, RELEASED);
    return isTaken;
  }

  openSystemFirmware(): void {
    if (this.state.isInstalling) refuse('gate_way_linux_update_tips1');
    else this.openFirmware(this.state.version, 0);
  }

  openBluetoothFirmware(): void {
    const isBridge = this.type === GatewayType.GATE_WAY_TYPE_BRIDGE;
    this.openFirmware(this.state.btVersion, isBridge ? AppGlobals.BRIDGE_APPID[0] : AppGlobals.GATE_WAY_APPID[1]);
  }

  private openFirmware(version: string, appId: number): void {
    if (!this.mayChange()) return;
    const { btAddr } = this.params;
    const { pid = 0, cid = 0 } = unitsNow().device(btAddr) ?? {};
    if (version) this.navigation.navigate('Firmware', { version, btAddr, pid, cid, appId, isMcu: false });
  }

  openBaudRate(): void {
    if (!this.mayChange() || this.state.appId === SINGLE_GATEWAY) return;
    const value = this.settings.values.get().baud?.baudRate ?? 0;
    this.navigation.navigate('GateWayTypeSetting', { btAddr: this.params.btAddr, type: 'baudRate', value, callback: baudRate => this.settings.received('baud', { baudRate }) });
  }

  openType(): void {
    if (!this.mayChange()) return;
    const { appId: value } = this.state;
    if (value === undefined || !canUpgradeGateways()) return void refuse('switch_gateway_type_tips1');
    this.navigation.navigate('GateWayTypeSetting', { btAddr: this.params.btAddr, type: 'gatewayType', value, callback: appId => this.setState({ appId }) });
  }

  /** Updates are only switched on once the user has confirmed their hours. */
  switchUpdates(isOn: boolean): void {
    if (isOn) this.askHours();
    else void this.settings.change('updates', { isOn });
  }

  askHours(): void {
    if (this.mayChange()) this.setState({ dialog: 'hours' });
  }

  setHours(startHour: number, endHour: number): void {
    this.closeDialog();
    void this.settings.change('updates', { isOn: true, startHour, endHour });
  }

  closeDialog(): void {
    this.setState({ dialog: undefined });
  }

  typeHost(host: string): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ host: host.trim() });
  }

  async saveHost(): Promise<void> {
    const { host } = this.state;
    if (!this.mayChange()) return;
    if (!host || !isIpAddress(host)) return void refuse('system_not_found_tips5');
    this.setState({ isSaving: true });
    const isTaken = await write(this.params.btAddr, gatewayBroker, { host, port: LAN_BROKER_PORT });
    if (!this.isMounted) return;
    this.setState({ isSaving: false });
    if (!isTaken) return void refuse('toast29');
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }

  askReset(): void {
    if (this.mayChange() && (!isOnCloud() || refuse('remote_control_tips3'))) this.setState({ dialog: 'reset' });
  }

  async reset(): Promise<void> {
    this.closeDialog();
    if (!(await mayChangeHome())) return;
    this.isOwnReset = await resetGateway(this.params.btAddr, this.type);
    if (!this.isOwnReset && this.isMounted) refuse('toast29');
  }
}
