import { gatewaySystem } from '../../../commands/gatewaySystem';
import { gatewayUpgrade } from '../../../commands/gatewayUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { HomeKitModel } from '../../../core/homeKitModel';
import type { MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { describedFirmware, versionText } from '../../../home/data/newerFirmware';
import { findGatewayVersion } from '../../../home/data/ServerUtil/gateways';
import { removeGateway } from '../../../home/gateway/gatewayRemoval';
import { isOfOtherArea } from '../../../home/gateway/servingGateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { canUpgradeGateways } from '../../../home/panels/firmware';
import { MultiMqttClientUtil } from '../../../home/transports/MultiMqttClientUtil';
import { enterMeshes } from '../../../home/transports/storedHome';
import { ask } from '../../../mesh/control/ask';
import { mayBeFrom } from '../../../mesh/control/sender';
import { GatewayType, hasCable, hasModule, hasWifiAndCable } from '../../../mesh/devices/gatewayTypes';
import { unitsNow, watchUnits } from '../../../mesh/devices/units';
import { type Addresses, currentAddresses, fixedAddresses, isFixed, NO_ADDRESS } from '../../../mesh/frames/gatewayAddress';
import { gatewayConnection, gatewayModule } from '../../../mesh/frames/gateways';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { AreaUtil } from '../../../mesh/transport/AreaUtil';
import { hasLanBroker, isOnCloud } from '../../../mesh/transport/transport';
import { FirmwareOffer } from '../../FirmwareOffer';
import { mayChangeHome } from '../../mayChangeHome';
import { TripleTap } from '../../TripleTap';

interface GatewayParams {
  /** One of `GatewayType`. */
  gateWayType?: number;
  isLine: boolean;
  btAddr: string;
  /** Firmware version of its Bluetooth part: "61753 3.2". */
  version?: string;
  /** A bridge that has just been added, with an area of its own. */
  isNew?: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    GateWaySetting: GatewayParams;
  }
}

interface State {
  isLine: boolean;
  /** 0: by cable; 1: by Wi-Fi. */
  methodType: number;
  /** The addresses in use, and the fixed ones that were set; undefined until the gateway has reported them. */
  current?: Addresses & { port: number };
  given?: Addresses;
  /** Firmware version of its own system, or of the module that connects it to the LAN. */
  version: string;
  isOta: boolean;
  isDeleting?: boolean;
}

const { GATE_WAY_TYPE_HOMEKIT: HOMEKIT, GATE_WAY_TYPE_WIFI: WIFI, GATE_WAY_TYPE_BRIDGE: BRIDGE, GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET: BOTH } = GatewayType;
const titles: Readonly<Record<number, MessageKey>> = { [HOMEKIT]: 'gateway', [WIFI]: 'wifi', [BRIDGE]: 'bridge', [BOTH]: 'bridge', [GatewayType.GATE_WAY_TYPE_GWWITHWIFIANDETHERNET]: 'gateway' };
/** Types that count as connected by Wi-Fi until they report their connection. */
const areOnWifi: readonly (number | undefined)[] = [WIFI, BRIDGE, BOTH];

/** One gateway of the home: how it is connected, and the way to all its settings. */
export class GateWaySetting extends Screen<State, GatewayParams> {
  readonly type = this.params.gateWayType;
  readonly title: MessageKey = titles[this.type ?? 0] ?? 'lan';
  state: State = { isLine: this.params.isLine, methodType: Number(areOnWifi.includes(this.type)), version: '', isOta: false };

  readonly firmware = new FirmwareOffer(this, () => {
    const { btAddr } = this.params;
    const { pid = 0, cid = 0, appId = 0 } = unitsNow().device(btAddr) ?? {};
    return { btAddr, pid, cid, appId, version: this.btVersion, environment: this.type === BRIDGE ? 'prod' : 'app' };
  });
  private readonly titleTaps = new TripleTap();
  private isSystemDue = true;
  /** The version at the last check for newer firmware. */
  private checkedVersion?: string;
  private isOwnDeletion = false;

  protected override mounted(): void {
    const { btAddr } = this.params;
    this.addCleanup(watchUnits(() => this.follow()));
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.on('delete_device', address => address === btAddr && (this.isOwnDeletion ? this.navigation.goBack() : this.closeAsDeleted()));
    this.addCleanup(QxBleApi.on('onIpSettingGet', reply => {
      const given = mayBeFrom(reply, btAddr) ? fixedAddresses.read(reply.ip) : undefined;
      if (given) this.setState({ given });
    }));
    this.addCleanup(QxBleApi.on('onIpCurrentGet', reply => {
      const current = mayBeFrom(reply, btAddr) ? currentAddresses.read(reply.ip) : undefined;
      if (!current) return;
      const networkType = hasCable(this.type) ? current.networkType[0] : undefined;
      this.setState({ current, methodType: networkType ?? this.state.methodType });
      if (current.ipAddress !== NO_ADDRESS) void this.readSystem();
    }));
    if (this.params.isNew && hasLanBroker()) this.visitArea();
    this.checkFirmware();
    if (AppGlobals.HOMEKIT_IP) void this.readSystem();
  }

  /** Joins the new bridge's area until the page closes: the gateways on the LAN can't reach it before it has its network settings. */
  private visitArea(): void {
    const { UUID, MESH_ID } = AppGlobals;
    // A reconnect of this client would take the phone out of the area again.
    MultiMqttClientUtil.mqttClose();
    AreaUtil.rejoin();
    this.addCleanup(() => {
      if (AppGlobals.UUID === UUID && AppGlobals.MESH_ID === MESH_ID) enterMeshes(UUID, AppGlobals.HOME_MESH_LIST);
    });
  }

  protected override focused(): void {
    if (this.state.isLine) this.askAddresses();
    if (hasModule(this.type)) void this.readModule();
    if (hasWifiAndCable(this.type)) void this.readConnection();
  }

  /** New firmware may be installed on the pages above, so the system is read again afterwards. */
  protected override blurred(): void {
    this.cancel('addresses');
    this.cancel('module');
    this.isSystemDue = true;
  }

  /** Firmware version of its Bluetooth part, as reported now. */
  private get btVersion(): string {
    return unitsNow().device(this.params.btAddr)?.version || this.params.version || '';
  }

  private follow(): void {
    if (!unitsNow().device(this.params.btAddr)) return;
    this.reached();
    this.checkFirmware();
  }

  private checkFirmware(): void {
    if (!this.state.isLine || !canUpgradeGateways() || this.checkedVersion === this.btVersion) return;
    this.checkedVersion = this.btVersion;
    void this.firmware.check();
  }

  private reached(): void {
    if (this.state.isLine) return;
    this.setState({ isLine: true });
    if (this.isFocused) this.focused();
  }

  /** One that has just been added or moved needs a while until it has an address. */
  private askAddresses(): void {
    const { btAddr } = this.params;
    MeshUtil.getIpInfo(btAddr);
    MeshUtil.getIpSetting(btAddr);
    this.after('addresses', AppGlobals.GET_JSON_DATA_TIME, () => {
      const { current, given } = this.state;
      if (!given || !current || current.ipAddress === NO_ADDRESS) this.askAddresses();
    });
  }

  /** True for the gateway through which the home is reached on the LAN and from the cloud. */
  private get isHomeGateway(): boolean {
    return this.type === HOMEKIT && !isOfOtherArea(this.params.btAddr);
  }

  /** Until the home gateway has reported its address here, the one at which the phone reaches it. */
  get ipAddress(): string | undefined {
    return this.state.current?.ipAddress ?? ((this.isHomeGateway && this.state.isLine && AppGlobals.HOMEKIT_IP) || undefined);
  }

  /** Called with each answer of the gateway, until its system has reported everything. */
  private async readSystem(): Promise<void> {
    if (!this.isHomeGateway || !this.isSystemDue) return;
    this.isSystemDue = false;
    const [upgrade, info] = await Promise.all([gatewayUpgrade.check(), gatewaySystem.info()]);
    // Without an account, no server knows the version.
    const version = info?.version ?? (HomeKitModel.IS_HOME_KIT_MODEL ? '' : await findGatewayVersion(this.params.btAddr));
    this.setState({ isOta: !!upgrade?.update, version });
    if (!info || !upgrade) this.isSystemDue = true;
  }

  private async readModule(): Promise<void> {
    const installed = await ask(this.params.btAddr, gatewayModule);
    if (!installed && this.isFocused && this.state.isLine) this.after('module', AppGlobals.GET_JSON_DATA_TIME, () => void this.readModule());
    if (!installed || !this.isMounted) return;
    AppGlobals.BRIDGE_OTA_DATA = [installed];
    this.setState({ version: versionText(installed) });
    const { offered } = await describedFirmware(installed);
    this.setState({ isOta: !!offered });
  }

  private async readConnection(): Promise<void> {
    const connection = await ask(this.params.btAddr, gatewayConnection);
    if (connection) this.setState({ methodType: connection.networkType });
  }

  tapTitle(): void {
    if (this.titleTaps.tap()) toastShort(`${this.params.btAddr},${AppGlobals.HOMEKIT_IP}`);
  }

  /** From far away, a wrong setting could make the gateway unreachable. */
  private isNear = (): boolean => !AppGlobals.IS_THEME_IMAGE_LOCAL || !isOnCloud() || refuse('remote_control_tips3');

  private requireOnline = (): boolean => this.state.isLine || refuse('toast21');

  private get gateway() {
    return { btAddr: this.params.btAddr, gateWayType: this.type };
  }

  /** With a new connection, a home gateway is sent its addresses again, so they must be known. */
  get canChangeMethod(): boolean {
    return this.type !== HOMEKIT || !!this.state.given;
  }

  openMethod(): void {
    if (!this.isNear() || HomeKitModel.IS_HOME_KIT_MODEL || !this.requireOnline() || !this.canChangeMethod) return;
    const { methodType, given } = this.state;
    this.navigation.navigate('GateWayMethodSetting', {
      ...this.gateway, methodType, ipType: this.ipType, ...given, appId: this.firmware.device().appId, key: 'GateWaySetting',
    });
  }

  openAddress(): void {
    if ((AppGlobals.IS_THEME_IMAGE_LOCAL && HomeKitModel.IS_HOME_KIT_MODEL) || !this.requireOnline() || !MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('GateWayIPSetting', { ...this.gateway, ipType: this.ipType, methodType: this.state.methodType });
  }

  /** 0: the router assigns the addresses; 1: they are fixed. */
  private get ipType(): number {
    return this.state.given && isFixed(this.state.given) ? 1 : 0;
  }

  /** Whether there is newer firmware for the system, and for the Bluetooth part. Downloaded themes don't show it. */
  get news(): { isOta: boolean; isBtOta: boolean } {
    const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
    return { isOta: isOwnTheme && this.state.isOta, isBtOta: isOwnTheme && !!this.firmware.offer.get() };
  }

  openMore(): void {
    if (!AppGlobals.IS_THEME_IMAGE_LOCAL && !this.requireOnline()) return;
    const { version, isLine } = this.state;
    this.navigation.navigate('GateWayMoreSetting', { ...this.gateway, ...this.news, version, btVersion: this.btVersion, isLine });
  }

  askDelete(): void {
    if (MeshUtil.authorityAdminOrUser() && this.isNear()) this.setState({ isDeleting: true });
  }

  async delete(): Promise<void> {
    this.setState({ isDeleting: false });
    if (!(await mayChangeHome())) return;
    this.isOwnDeletion = true;
    const { btAddr } = this.params;
    // If it hasn't answered an earlier attempt, it is no longer in the mesh's list. Without the mesh, that list is empty.
    const isDead = AppGlobals.JOIN_MESH === 1 && !unitsNow().device(btAddr);
    removeGateway(btAddr, this.state.isLine && !isDead);
  }
}
