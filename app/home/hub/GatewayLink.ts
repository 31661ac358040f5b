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
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { getGateWay } from '../gateway/gatewayBinding';
import { servingGateway } from '../gateway/servingGateway';
import type { HubPage } from './HubPage';

/** The pause doubles after each request that the gateway doesn't answer. */
const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 300_000;

const unknown = {
  /** True if the binding was checked, which happens once per home. */
  isBindingKnown: false,
  /** The gateway that was last asked for its LAN address. */
  askedAddress: '',
};

/**
 * Binds the home's gateway to the home on the server, and requests the gateway's LAN address until it answers, so that pages
 * don't have to.
 */
export class GatewayLink {
  private known = { ...unknown };

  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.addCleanup(atEndOf('home', () => {
      this.known = { ...unknown };
      this.page.cancel('gatewayAddress');
    }));
    this.page.on('gateWays', gateways => this.take(gateways));
    this.page.on('delete_device', address => this.deleted(address));
    this.page.addCleanup(QxBleApi.on('onIpCurrentGet', reply => this.answered(reply)));
  }

  /** Clears everything that refers to the gateway, as requests would otherwise wait for it. */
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
    // A restarted gateway may have a new LAN address, which it reports automatically.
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
    // Without a sender, this may be the answer of another gateway whose page is open.
    if (reply.addr.every(byte => byte === 0) && !this.page.isPending('gatewayAddress')) return;
    AppGlobals.HOMEKIT_IP = ip;
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = askedAddress;
    this.page.cancel('gatewayAddress');
    events.emit('gate_way_ip', 1);
  }
}
