import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import { atEndOf } from '../../core/lifetimes';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getIpInfo } from '../../mesh/control/gateways';
import { senderAddress } from '../../mesh/control/sender';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { getGateWay } from '../gateway/gatewayBinding';
import type { HubPage } from './HubPage';

const unknown = {
  /** The binding was looked at; it is asked for once per home. */
  isBindingKnown: false,
  /** The gateway that was last asked for its LAN address. */
  askedAddress: '',
};

/** The home's gateway: bound to the home on the server, and known by its address on the LAN. */
export class GatewayLink {
  private known = { ...unknown };

  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.endWith(atEndOf('home', () => {
      this.known = { ...unknown };
    }));
    this.page.on('gateWays', gateways => this.take(gateways));
    this.page.endWith(QxBleApi.on('onIpCurrentGet', reply => this.answered(reply)));
  }

  private take(gateways: readonly DeviceUnitRecord[]): void {
    const address = gateways.find(({ pid, cid }) => DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid))?.controlId ?? '';
    if (address) {
      AppGlobals.HOMEKIT_BTADDR = address;
      if (!this.known.isBindingKnown) void this.bind(address);
    }
    if (address === this.known.askedAddress || AppGlobals.HOMEKIT_IP !== '') return;
    this.known.askedAddress = address;
    getIpInfo(address);
  }

  private async bind(address: string): Promise<void> {
    const { known } = this;
    known.isBindingKnown = true;
    if (!isVisitor()) known.isBindingKnown = await getGateWay(AppGlobals.UUID, AppGlobals.MESH_ID, address);
  }

  /** Some gateways answer without their address. */
  private answered(reply: BridgeEvents['onIpCurrentGet']): void {
    const { askedAddress } = this.known;
    const isNameless = reply.addr.every(byte => byte === 0);
    if (!askedAddress || reply.ip.length < 4 || (!isNameless && senderAddress(reply) !== askedAddress)) return;
    AppGlobals.HOMEKIT_IP = reply.ip.slice(0, 4).map(byte => byte & 255).join('.');
  }
}
