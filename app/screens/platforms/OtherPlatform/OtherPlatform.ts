import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { refuse } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import type { RouteName } from '../../../core/routes';
import { keepSame } from '../../../core/same';
import { Screen } from '../../../core/Screen';
import { Adding, type AddingPage } from '../../../home/adding/Adding';
import type { AddingKind } from '../../../home/adding/kinds';
import { registerGateway } from '../../../home/adding/registration';
import { loadHome } from '../../../home/data/loadHome';
import { keepBroker } from '../../../home/gateway/gatewayBroker';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { GatewayType } from '../../../mesh/devices/gatewayTypes';
import { watchUnits } from '../../../mesh/devices/units';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { canAdd, homeGateways, type Gateway, type HomeGateways } from './gateways';

declare module '../../../core/routes' {
  interface RouteParams {
    /** `tag` names the screen that opened it. */
    OtherPlatform: { tag?: string };
  }
}

interface State {
  gateways: HomeGateways;
}

const { GATE_WAY } = AppGlobals;

/** As the mesh and the phone's copy of the server's list have them now. */
const gatewaysNow = (): HomeGateways =>
  homeGateways(AppGlobals.ALL_DEVICES_UNITS.filter(({ apperanceType }) => apperanceType === GATE_WAY), readHome('homeDevice')?.devices ?? [], AppGlobals.HOMEKIT_BTADDR);

/** The home's gateways, and all systems beyond its own lights that are reached through them or the cloud. */
export class OtherPlatform extends Screen<State> implements AddingPage {
  state: State = { gateways: gatewaysNow() };

  readonly tag = 'OtherPlatform';
  /** Gateways belong to no room. */
  readonly addingRoom = { groupId: 0, name: '' };
  readonly adding = new Adding(this);

  private readonly kind: AddingKind = {
    name: 'add_gateway', isWithoutRoom: true, units: [GATE_WAY], register: registerGateway,
    lists: ({ pid, cid }) => canAdd(pid, cid, this.state.gateways),
  };

  private isConfigured = false;
  private brokerCheck?: Promise<void>;

  protected override mounted(): void {
    QxBleApi.stopScanNet(1);
    this.adding.listen();
    this.addCleanup(watchUnits(() => this.follow()));
    this.on('delete_device', () => this.show());
    this.take();
  }

  /** A gateway may have been renamed or deleted on its own page. */
  protected override focused(): void {
    this.show();
    void this.readServer();
  }

  added(): void {
    void this.readServer();
  }

  private show(): void {
    const { gateways } = this.state;
    const { lan, homekit, wifi } = gatewaysNow();
    this.setState({
      gateways: keepSame(gateways, {
        lan: lan && keepSame(gateways.lan, lan), homekit: homekit && keepSame(gateways.homekit, homekit), wifi: wifi && keepSame(gateways.wifi, wifi),
      }),
    });
  }

  /** Most changes concern lamps, and need nothing more. */
  private follow(): void {
    const { homekit } = this.state.gateways;
    this.show();
    if (this.state.gateways.homekit !== homekit) this.take();
  }

  private async readServer(): Promise<void> {
    if (await loadHome('homeDevice')) this.show();
  }

  private take(): void {
    this.show();
    const { homekit } = this.state.gateways;
    if (homekit?.isLine) this.lookAfter(homekit);
  }

  /** Sends the gateway the home's mesh and a valid session, and makes sure that it has the cloud's address. */
  private lookAfter({ btAddr, gateWayType }: Gateway): void {
    // A new gateway gets this when it is registered.
    if (!this.isConfigured && AppGlobals.ADD_SINGLE_BTADDR !== btAddr) {
      this.isConfigured = true;
      MeshUtil.setGatewayConfig(btAddr);
    }
    if (gateWayType !== GatewayType.GATE_WAY_TYPE_GWWITHWIFIANDETHERNET) return;
    this.brokerCheck ??= keepBroker(btAddr).finally(() => {
      this.brokerCheck = undefined;
    });
  }

  async addGateway(): Promise<void> {
    if ((await HttpUtil.hasNetwork()) && this.isMounted) this.adding.open(this.kind);
  }

  open(route: RouteName, params: object = {}): void {
    this.navigation.navigate(route, params);
  }

  /** Air conditioning and music are reached through the home gateway. */
  openBehindGateway(route: RouteName, systemType: string): void {
    const { homekit } = this.state.gateways;
    if (!homekit?.isLine) return void refuse(homekit ? 'toast21' : 'no_homekit_tips');
    this.open(route, { systemType });
  }

  openModules(): void {
    if (isUnset(ConfigStore.getValue('using'))) refuse('toast4');
    else if (MeshUtil.authorityAdminOrUser()) this.open('Modules485');
  }
}
