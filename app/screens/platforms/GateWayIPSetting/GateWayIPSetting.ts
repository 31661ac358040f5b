import { observable } from '../../../core/observable';
import { MeshUtil } from '../../../home/MeshUtil';
import { mayBeFrom } from '../../../mesh/control/sender';
import { GatewayType, hasModule } from '../../../mesh/devices/gatewayTypes';
import { type Addresses, fixedAddresses } from '../../../mesh/frames/gatewayAddress';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { SettingScreen } from '../../SettingScreen';
import { addressFault, giveAddresses, settled } from '../networkChange';

interface AddressParams {
  btAddr: string;
  gateWayType?: number;
  /** What it uses now. 0: it gets them from the router; 1: it keeps those that it was given. */
  ipType: number;
  /** The connection that they are for. 0: by cable; 1: by Wi-Fi. */
  methodType: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    GateWayIPSetting: AddressParams;
  }
}

/** Of the addresses only those that the person or the gateway has told. */
type AddressChoice = Pick<AddressParams, 'ipType'> & Partial<Addresses>;

/** How a gateway gets its address on the LAN. */
export class GateWayIPSetting extends SettingScreen<AddressChoice, AddressParams> {
  override state = { value: { ipType: this.params.ipType } as AddressChoice };

  /** Some take their new address only when somebody restarts them. */
  readonly isRestartWanted = observable(false);
  private readonly touched: Partial<AddressChoice> = {};

  protected override mounted(): void {
    if (this.params.ipType === 0) return;
    this.endWith(QxBleApi.on('onIpSettingGet', reply => {
      const given = mayBeFrom(reply, this.btAddr) ? fixedAddresses.read(reply.ip) : undefined;
      if (given) this.setState({ value: { ...this.state.value, ...given, ...this.touched } });
    }));
    MeshUtil.getIpSetting(this.btAddr);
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
    await settled(this.btAddr);
    return true;
  }

  /** The page below shows what was before. */
  override saved(): void {
    this.navigation.pop(2);
  }

  protected read = async () => this.state.value;
}
