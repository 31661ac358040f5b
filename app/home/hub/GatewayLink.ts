import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getIpInfo } from '../../mesh/control/gateways';
import { senderAddress } from '../../mesh/control/sender';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { getGateWay } from '../gateway/gatewayBinding';
import type { HubPage } from './HubPage';

/** The home's gateway: bound to the home on the server, and known by its address on the LAN. */
export class GatewayLink {
  /** The binding was looked at; it is asked for once per home. */
  private isBindingKnown = false;
  /** The gateway that was last asked for its LAN address. */
  private askedAddress = '';

  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.on('gateWays', gateways => this.take(gateways));
    this.page.endWith(QxBleApi.on('onIpCurrentGet', reply => this.answered(reply)));
  }

  /** Another home has another gateway. */
  forget(): void {
    this.isBindingKnown = false;
    this.askedAddress = '';
  }

  private take(gateways: readonly DeviceUnitRecord[]): void {
    const address = gateways.find(({ pid, cid }) => DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid))?.controlId ?? '';
    if (address) {
      AppGlobals.HOMEKIT_BTADDR = address;
      if (!this.isBindingKnown) void this.bind(address);
    }
    if (address === this.askedAddress || AppGlobals.HOMEKIT_IP !== '') return;
    this.askedAddress = address;
    getIpInfo(address);
  }

  private async bind(address: string): Promise<void> {
    this.isBindingKnown = true;
    if (isVisitor()) return;
    const home = AppGlobals.UUID;
    const isBound = await getGateWay(home, AppGlobals.MESH_ID, address);
    if (!isBound && AppGlobals.UUID === home) this.isBindingKnown = false;
  }

  /** Some gateways answer without their address. */
  private answered(reply: BridgeEvents['onIpCurrentGet']): void {
    const isNameless = reply.addr.every(byte => byte === 0);
    if (!this.askedAddress || reply.ip.length < 4 || (!isNameless && senderAddress(reply) !== this.askedAddress)) return;
    AppGlobals.HOMEKIT_IP = reply.ip.slice(0, 4).map(byte => byte & 255).join('.');
  }
}
