import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import type { MessageKey } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import { keepBroker } from '../../../home/gateway/gatewayBroker';
import { GateWayUtil } from '../../../home/gateway/GateWayUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { write } from '../../../mesh/control/ask';
import { GatewayType, hasCable, hasModule, hasWifiAndCable } from '../../../mesh/devices/gatewayTypes';
import type { Addresses } from '../../../mesh/frames/gatewayAddress';
import { gatewayConnection, gatewayHome, gatewayWifi } from '../../../mesh/frames/gateways';
import { network, type NetworkInfo } from '../../../platform/network';
import { SettingScreen } from '../../SettingScreen';
import { addressFault, giveAddresses, waitForGateway } from '../networkChange';

interface MethodParams extends Partial<Addresses> {
  btAddr: string;
  gateWayType?: number;
  /** 0: by cable; 1: by Wi-Fi. */
  methodType: number;
  /** 1: the home gateway has fixed addresses. */
  ipType?: number;
  /** Id of the gateway's firmware. */
  appId?: number;
  /** Set if the gateway's settings page opened this one; that page then closes too after saving. */
  key?: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    GateWayMethodSetting: MethodParams;
  }
}

interface Connection {
  networkType: number;
  ssid: string;
  password: string;
}

export const BY_CABLE = 0;
export const BY_WIFI = 1;
/** Others join networks of 2.4 GHz only. */
const JOINS_5_GHZ = [16471];
const { GATE_WAY_TYPE_LAN: LAN, GATE_WAY_TYPE_HOMEKIT: HOMEKIT, GATE_WAY_TYPE_WIFI: WIFI, GATE_WAY_TYPE_GWWITHWIFIANDETHERNET: CLOUD } = GatewayType;

/** Connects a gateway to the LAN, assigns it to this home and tells it the cloud's address. */
export class GateWayMethodSetting extends SettingScreen<Connection, MethodParams> {
  override state = { value: { networkType: this.params.methodType, ssid: '', password: '' } };

  private readonly type = this.params.gateWayType ?? LAN;
  readonly hasCable = hasCable(this.type);
  readonly isTipOpen = observable(false);
  /** Whether the phone is in a Wi-Fi, undefined until it is known, and the name of its last one. */
  private phone: { isInWifi?: boolean; wifi: string } = { wifi: '' };
  /** Shown again once the phone is back in a Wi-Fi. */
  private chosenType = this.params.methodType;

  protected override mounted(): void {
    this.closeWithDevice(this.btAddr);
    this.addCleanup(network.onChange(info => void this.follow(info)));
    void network.state().then(info => this.follow(info));
  }

  protected read = async () => this.state.value;

  /** The gateway is to join the network that the phone is in. */
  private async follow({ type }: NetworkInfo): Promise<void> {
    const isInWifi = type === 'WIFI';
    const ssid = isInWifi ? await network.wifiName() : '';
    // Phones also report changes of the signal and short losses, which must not undo what the user has entered.
    const { phone } = this;
    this.phone = { isInWifi, wifi: ssid || phone.wifi };
    if (isInWifi !== phone.isInWifi) this.setState({ value: { ...this.state.value, networkType: isInWifi ? this.chosenType : BY_CABLE } });
    if (this.phone.wifi !== phone.wifi) this.takeName(ssid);
  }

  private takeName(ssid: string): void {
    if (ssid) this.setState({ value: { ...this.state.value, ssid } });
  }

  choose(networkType: number): void {
    this.change({ networkType });
    if (MeshUtil.mayEdit()) this.chosenType = networkType;
    if (networkType !== BY_WIFI || !MeshUtil.mayEdit()) return;
    this.isTipOpen.set(!JOINS_5_GHZ.includes(this.params.appId ?? 0));
    void network.wifiName().then(ssid => this.takeName(ssid));
  }

  protected override fault({ networkType, ssid, password }: Connection): MessageKey | undefined {
    if (networkType === BY_WIFI && !password) return 'no_connection_tips2';
    if (networkType === BY_WIFI && !ssid) return 'modal_txt7';
    if (networkType === BY_CABLE && !this.hasCable) return 'toast9';
    return this.hasFixedAddress ? addressFault(this.params) : undefined;
  }

  private get hasFixedAddress(): boolean {
    return this.type === HOMEKIT && this.params.ipType === 1;
  }

  protected async write({ networkType, ssid, password }: Connection): Promise<boolean> {
    const { btAddr, type } = this;
    const isSameMesh = sameMeshCheck();
    if (type === WIFI || type === CLOUD) await keepBroker(btAddr, true);
    if (networkType === BY_WIFI && !(await write(btAddr, gatewayWifi, { ssid, password }))) return false;
    if (!isSameMesh()) return false;
    // The answer to this frame is the only sign that the gateway has received anything.
    if (networkType === BY_CABLE && type === LAN) return write(btAddr, gatewayHome, { homeUid: AppGlobals.UUID });
    GateWayUtil.setWifiHomeUid(btAddr, AppGlobals.UUID);
    if (hasWifiAndCable(type) && !(await write(btAddr, gatewayConnection, { networkType }))) return false;
    if (hasModule(type)) MeshUtil.rebootBridge(btAddr);
    if (type !== HOMEKIT) return true;
    const isTaken = await giveAddresses(btAddr, networkType, this.hasFixedAddress ? this.params as Addresses : undefined);
    if (isTaken) await waitForGateway(btAddr);
    return isTaken;
  }

  protected override saved(): void {
    this.navigation.pop(this.params.key ? 2 : 1);
  }
}
