import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider, isVisitor } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { keepSame } from '../../../core/same';
import { Screen } from '../../../core/Screen';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { Adding, type AddingPage } from '../../../home/adding/Adding';
import { addingKinds, type AddingKind } from '../../../home/adding/kinds';
import { registerBridge } from '../../../home/adding/registration';
import { renameArea } from '../../../home/configuration/changeAreas';
import { loadHome } from '../../../home/data/loadHome';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { GateWayUtil } from '../../../home/gateway/GateWayUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { HomeMeshService } from '../../../home/roads/HomeMeshService';
import { MultiMqttClientUtil } from '../../../home/roads/MultiMqttClientUtil';
import { enterMeshes } from '../../../home/roads/storedHome';
import { GatewayType, gatewayType } from '../../../mesh/devices/gatewayTypes';
import { watchUnits } from '../../../mesh/devices/units';
import { AreaUtil } from '../../../mesh/road/AreaUtil';
import { hasLanBroker, isOnCloud } from '../../../mesh/road/road';
import { mayChangeHome } from '../../mayChangeHome';
import { areaGateway, type AreaGateway } from './areaGateway';

interface Params {
  name: string;
  netId: string;
  homeUid: string;
  meshUid: string;
  password: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AreaDetails: Params;
  }
}

interface State {
  name: string;
  gateway?: AreaGateway;
  /** Undefined until a gateway has told it. */
  deviceCount?: number;
  /** Id of the mesh that the phone is in, or shall join. */
  using: string;
  /** In the open dialog. */
  typedName?: string;
}

const BY_WIFI = 1;
/** They need the area's uid and a valid session. */
const homeGateways: readonly number[] = [GatewayType.GATE_WAY_TYPE_HOMEKIT, GatewayType.GATE_WAY_TYPE_GWWITHWIFIANDETHERNET];

/** One mesh of the home: its name, its devices and what leads to it. */
export class AreaDetails extends Screen<State, Params> implements AddingPage {
  state: State = { name: this.params.name, gateway: this.gatewayNow(), using: String(AppGlobals.MESH_ID) };

  readonly tag = 'AreaDetails';
  /** Bridges stand in no room. */
  readonly addingRoom = { groupId: 0, name: '' };
  readonly adding = new Adding(this);
  private readonly kind: AddingKind = {
    ...addingKinds.bridge, units: [AppGlobals.GATE_WAY],
    register: async bridge => {
      this.hasNewBridge = true;
      const error = await registerBridge(bridge);
      if (!error) this.connect(bridge);
      return error;
    },
  };

  /** The phone is in this area for its gateway; `goBack` leads to the one before. A visitor has left the gateways on the LAN, too. */
  private stay?: { goBack: () => void; isVisit: boolean };
  /** It still has to be told its network, so the phone stays here until the page closes. */
  private hasNewBridge = false;
  private isConfigured = false;

  protected override mounted(): void {
    this.adding.listen();
    this.endWith(watchUnits(() => this.show()));
    this.on('delete_device', () => this.show());
    this.on('delete_net', meshId => String(meshId) === this.params.netId && this.release());
    this.on('home_mesh', ({ meshs }) => {
      const area = meshs.find(({ uid }) => uid === this.params.meshUid);
      if (area) this.setState({ name: area.name });
      else if (meshs.length) this.leaveDeleted();
    });
    this.show();
  }

  protected override unmounted(): void {
    this.leaveArea();
  }

  /** The gateway may have been changed or deleted on its own page. */
  protected override focused(): void {
    this.show();
    void this.readServer();
  }

  private gatewayNow() {
    return areaGateway(ServerUtil.getMeshDevicesByMeshUid(this.params.meshUid), AppGlobals.ALL_DEVICES_UNITS);
  }

  private show(): void {
    const now = this.gatewayNow();
    const gateway = now && keepSame(this.state.gateway, now);
    this.setState({ gateway, using: String(AppGlobals.MESH_ID) });
    if (this.isConfigured || !gateway?.isLine || !homeGateways.includes(gateway.gateWayType)) return;
    this.isConfigured = true;
    MeshUtil.setGatewayConfig(gateway.btAddr);
  }

  private async readServer(): Promise<void> {
    void this.count();
    if (await loadHome('homeDevice')) this.show();
  }

  private async count(): Promise<void> {
    this.setState({ deviceCount: await HomeMeshService.countDevices(this.params.netId) });
  }

  /** Before anything is typed. */
  startRenaming(): void {
    if (MeshUtil.authorityAdminOrUser()) this.ask('');
  }

  ask(typedName: string | undefined): void {
    this.setState({ typedName });
  }

  async rename(): Promise<void> {
    const { typedName = '' } = this.state;
    if (!typedName.trim()) return void refuse('modal_txt7');
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.ask(undefined);
    const refusal = await renameArea(this.params.meshUid, typedName);
    if (refusal) toastShort(refusal);
  }

  openNetwork(): void {
    const { netId, homeUid, password } = this.params;
    this.navigation.navigate('NetDetails', { name: this.state.name, netId, password, homeUid, key: this.tag });
  }

  get hasDevices(): boolean {
    return !!this.state.deviceCount && !isDemo() && !isVisitor();
  }

  openDevices(): void {
    this.navigation.navigate('DeviceList', { meshUid: this.params.meshUid });
  }

  // the way to the area

  get canJoin(): boolean {
    return isProvider() && this.state.using !== this.params.netId;
  }

  private enter(): void {
    const { netId, password, meshUid } = this.params;
    // Its next connection would take the phone out again.
    MultiMqttClientUtil.mqttClose();
    AreaUtil.switchArea(netId, password, this.state.name, meshUid, true);
    this.show();
  }

  join(): void {
    this.stay = undefined;
    this.enter();
    events.emit('add_mesh', 1);
  }

  /** One that the gateways on the LAN don't lead to is reached by the phone itself. */
  openGateway(gateway: AreaGateway): void {
    if (hasLanBroker() && !gateway.isLine) this.visit();
    this.navigation.navigate('GateWaySetting', gateway);
  }

  /** Until the page closes. Then the gateways on the LAN lead to the home again. */
  private visit(): void {
    this.stay = { goBack: this.stay?.goBack ?? this.chooseArea(), isVisit: true };
    this.enter();
  }

  async addGateway(): Promise<void> {
    if (isOnCloud()) return void refuse('remote_control_tips3');
    if (!(await mayChangeHome()) || !this.isMounted) return;
    // New devices come into the mesh that is the current one.
    if (AppGlobals.MESH_ID !== this.params.netId) {
      this.stay = { goBack: this.chooseArea(), isVisit: false };
      this.show();
    }
    this.adding.open(this.kind);
  }

  /** Answers the way back. */
  private chooseArea(): () => void {
    const { netId, password, meshUid } = this.params;
    return AreaUtil.chooseArea(netId, password, this.state.name, meshUid);
  }

  private leaveArea(): void {
    const { stay } = this;
    this.stay = undefined;
    if (!stay || AppGlobals.MESH_ID !== this.params.netId) return;
    stay.goBack();
    if (stay.isVisit) enterMeshes(AppGlobals.UUID, AppGlobals.HOME_MESH_LIST);
  }

  closeAdding(): void {
    this.adding.close();
    this.leaveArea();
  }

  added(): void {
    if (!this.hasNewBridge) this.leaveArea();
    void this.readServer();
  }

  private connect({ controlId: btAddr, pid, cid, appId }: DeviceUnitRecord): void {
    const gateWayType = gatewayType(pid, cid);
    if (!this.isMounted || gateWayType !== GatewayType.GATE_WAY_TYPE_BRIDGE) return;
    // No gateway on the LAN leads to it before it knows its network.
    if (hasLanBroker()) this.visit();
    this.navigation.navigate('GateWayMethodSetting', { methodType: BY_WIFI, btAddr, gateWayType, appId });
  }

  /** The area is gone: what led there serves no home, and leads to none of its devices. */
  private release(): void {
    const { gateway } = this.state;
    if (!gateway) return;
    GateWayUtil.setWifiHomeUid(gateway.btAddr, '');
    GateWayUtil.deleteGateWay(gateway.btAddr);
  }
}
