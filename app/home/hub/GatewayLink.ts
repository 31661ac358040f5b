import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { atEndOf } from '../../core/lifetimes';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getIpInfo, toldIp } from '../../mesh/control/gateways';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { getGateWay } from '../gateway/gatewayBinding';
import { servingGateway } from '../gateway/servingGateway';
import type { HubPage } from './HubPage';

/** A silent gateway is asked again after twice the pause each time. */
const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 300_000;

const unknown = {
  /** The binding was looked at; it is asked for once per home. */
  isBindingKnown: false,
  /** The gateway that was last asked for its LAN address. */
  askedAddress: '',
};

/**
 * The home's gateway: bound to the home on the server, and known by its address on the LAN. It is asked for
 * that here until it tells it, so no page has to.
 */
export class GatewayLink {
  private known = { ...unknown };

  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.endWith(atEndOf('home', () => {
      this.known = { ...unknown };
      this.page.cancel('gatewayAddress');
    }));
    this.page.on('gateWays', gateways => this.take(gateways));
    this.page.on('delete_device', address => this.deleted(address));
    this.page.endWith(QxBleApi.on('onIpCurrentGet', reply => this.answered(reply)));
  }

  /** What goes on without the gateway must not wait for it. */
  private deleted(address: string): void {
    if (address !== AppGlobals.HOMEKIT_BTADDR) return;
    Object.assign(AppGlobals, { HOMEKIT_BTADDR: '', HOMEKIT_IP: '' });
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
    ConfigStore.putValue(homeKey(AppGlobals.UUID, 'homeKitBtAddr'), '0');
    this.known.askedAddress = '';
    this.page.cancel('gatewayAddress');
  }

  private take(gateways: readonly DeviceUnitRecord[]): void {
    const address = servingGateway(gateways.filter(({ pid, cid }) => DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid)));
    if (address) {
      AppGlobals.HOMEKIT_BTADDR = address;
      if (!this.known.isBindingKnown) void this.bind(address);
    }
    const isAsked = address === this.known.askedAddress && this.page.isPending('gatewayAddress');
    if (!isAsked && AppGlobals.HOMEKIT_IP === '') this.askAddress(address);
    // One that starts anew may have another address on the LAN, and tells it by itself.
    else if (address) this.known.askedAddress = address;
  }

  private askAddress(address: string, pauseMs = FIRST_PAUSE_MS): void {
    this.known.askedAddress = address;
    this.page.cancel('gatewayAddress');
    if (!address) return;
    getIpInfo(address);
    this.page.after('gatewayAddress', pauseMs, () => {
      if (AppGlobals.HOMEKIT_IP === '') this.askAddress(address, Math.min(2 * pauseMs, LONGEST_PAUSE_MS));
    });
  }

  private async bind(address: string): Promise<void> {
    const { known } = this;
    known.isBindingKnown = true;
    if (!isVisitor()) known.isBindingKnown = await getGateWay(AppGlobals.UUID, AppGlobals.MESH_ID, address);
  }

  private answered(reply: BridgeEvents['onIpCurrentGet']): void {
    const { askedAddress } = this.known;
    const ip = askedAddress ? toldIp(reply, askedAddress) : undefined;
    if (!ip || ip === AppGlobals.HOMEKIT_IP) return;
    // Without a sender it may be the answer of another one, whose page is open.
    if (reply.addr.every(byte => byte === 0) && !this.page.isPending('gatewayAddress')) return;
    AppGlobals.HOMEKIT_IP = ip;
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = askedAddress;
    this.page.cancel('gatewayAddress');
    events.emit('gate_way_ip', 1);
  }
}
