import { observable } from '../../../core/observable';
import { MeshUtil } from '../../../home/MeshUtil';
import { mayBeFrom } from '../../../mesh/control/sender';
import { GatewayType, hasModule } from '../../../mesh/devices/gatewayTypes';
import { type Addresses, fixedAddresses } from '../../../mesh/frames/gatewayAddress';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { askWhenReached } from '../../askWhenReached';
import { SettingScreen } from '../../SettingScreen';
import { addressFault, giveAddresses, waitForGateway } from '../networkChange';

interface AddressParams {
  btAddr: string;
  gateWayType?: number;
  /** The present setting. 0: the router assigns the addresses; 1: they are fixed. */
  ipType: number;
  /** The connection that the addresses are for. 0: by cable; 1: by Wi-Fi. */
  methodType: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    GateWayIPSetting: AddressParams;
  }
}

/** Contains only the addresses that the user has entered or the gateway has reported. */
type AddressChoice = Pick<AddressParams, 'ipType'> & Partial<Addresses>;

/** How a gateway gets its address on the LAN. */
export class GateWayIPSetting extends SettingScreen<AddressChoice, AddressParams> {
  override state = { value: { ipType: this.params.ipType } as AddressChoice };

  /** Some gateways only use a new address after a manual restart. */
  readonly isRestartWanted = observable(false);
  private readonly touched: Partial<AddressChoice> = {};

  protected override mounted(): void {
    this.closeWithDevice(this.btAddr);
    if (this.params.ipType === 0) return;
    this.addCleanup(QxBleApi.on('onIpSettingGet', reply => {
      const given = mayBeFrom(reply, this.btAddr) ? fixedAddresses.read(reply.ip) : undefined;
      if (given) this.setState({ value: { ...this.state.value, ...given, ...this.touched } });
    }));
    askWhenReached(this, () => MeshUtil.getIpSetting(this.btAddr));
  }

  override change(part: Partial<AddressChoice>): void {
    super.change(part);
    if (MeshUtil.mayEdit()) Object.assign(this.touched, part);
  }

  protected override fault = (choice: AddressChoice) => (choice.ipType === 0 ? undefined : addressFault(choice));

  protected async write({ ipType, ...addresses }: AddressChoice): Promise<boolean | undefined> {
    const { gateWayType, methodType } = this.params;
    if (!(await giveAddresses(this.btAddr, methodType, ipType === 0 ? undefined : addresses as Addresses))) return false;
    if ((gateWayType ?? GatewayType.GATE_WAY_TYPE_LAN) === GatewayType.GATE_WAY_TYPE_LAN) return void this.isRestartWanted.set(true);
    if (hasModule(gateWayType)) MeshUtil.rebootBridge(this.btAddr);
    await waitForGateway(this.btAddr);
    return true;
  }

  /** Also closes the page below, which shows the old addresses. */
  override saved(): void {
    this.navigation.pop(2);
  }

  protected read = async () => this.state.value;
}
