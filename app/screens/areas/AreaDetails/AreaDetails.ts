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
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { MultiMqttClientUtil } from '../../../home/transports/MultiMqttClientUtil';
import { enterMeshes } from '../../../home/transports/storedHome';
import { GatewayType, gatewayType } from '../../../mesh/devices/gatewayTypes';
import { watchUnits } from '../../../mesh/devices/units';
import { AreaUtil } from '../../../mesh/transport/AreaUtil';
import { hasLanBroker, isOnCloud } from '../../../mesh/transport/transport';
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
  /** Undefined until a gateway has reported it. */
  deviceCount?: number;
  /** Id of the mesh that the phone is in, or shall join. */
  using: string;
  /** Text in the rename dialog; undefined while that is closed. */
  typedName?: string;
}

const BY_WIFI = 1;
/** Gateways that need the area's uid and a valid session. */
const homeGateways: readonly number[] = [GatewayType.GATE_WAY_TYPE_HOMEKIT, GatewayType.GATE_WAY_TYPE_GWWITHWIFIANDETHERNET];

/** One mesh of the home: its name, its devices and its gateway. */
export class AreaDetails extends Screen<State, Params> implements AddingPage {
  state: State = { name: this.params.name, gateway: this.gatewayNow(), using: String(AppGlobals.MESH_ID) };

  readonly tag = 'AreaDetails';
  /** Bridges belong to no room. */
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

  /** Set while the phone is in this area for its gateway. `isVisit`: the phone has left the gateways on the LAN for it. */
  private stay?: { goBack: () => void; isVisit: boolean };
  /** The new bridge still needs its network settings, so the phone stays in this area until the page closes. */
  private hasNewBridge = false;
  private isConfigured = false;

  protected override mounted(): void {
    this.adding.listen();
    this.addCleanup(watchUnits(() => this.show()));
    this.on('delete_device', () => this.show());
    this.on('delete_net', meshId => String(meshId) === this.params.netId && this.release());
    this.on('home_mesh', ({ meshs }) => {
      const area = meshs.find(({ uid }) => uid === this.params.meshUid);
      if (area) this.setState({ name: area.name });
      else if (meshs.length) this.closeAsDeleted();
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

  /** Opens the dialog with an empty field. */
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

  // connection to the area

  get canJoin(): boolean {
    return isProvider() && this.state.using !== this.params.netId;
  }

  private enter(): void {
    const { netId, password, meshUid } = this.params;
    // A reconnect of this client would take the phone out of the area again.
    MultiMqttClientUtil.mqttClose();
    AreaUtil.switchArea(netId, password, this.state.name, meshUid, true);
    this.show();
  }

  join(): void {
    this.stay = undefined;
    this.enter();
    events.emit('add_mesh', 1);
  }

  /** If the gateways on the LAN don't reach this gateway, the phone joins its area itself. */
  openGateway(gateway: AreaGateway): void {
    if (hasLanBroker() && !gateway.isLine) this.visit();
    this.navigation.navigate('GateWaySetting', gateway);
  }

  /** Joins this area until the page closes. Then the home is reached through the gateways on the LAN again. */
  private visit(): void {
    this.stay = { goBack: this.stay?.goBack ?? this.chooseArea(), isVisit: true };
    this.enter();
  }

  async addGateway(): Promise<void> {
    if (isOnCloud()) return void refuse('remote_control_tips3');
    if (!(await mayChangeHome()) || !this.isMounted) return;
    // New devices are added to the current mesh.
    if (AppGlobals.MESH_ID !== this.params.netId) {
      this.stay = { goBack: this.chooseArea(), isVisit: false };
      this.show();
    }
    this.adding.open(this.kind);
  }

  /** Returns the function that leads back to the previous area. */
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
    // The gateways on the LAN can't reach the bridge before it has its network settings.
    if (hasLanBroker()) this.visit();
    this.navigation.navigate('GateWayMethodSetting', { methodType: BY_WIFI, btAddr, gateWayType, appId });
  }

  /** The area was deleted: releases its gateway from the home, and drops the devices that were reached through it. */
  private release(): void {
    const { gateway } = this.state;
    if (!gateway) return;
    GateWayUtil.setWifiHomeUid(gateway.btAddr, '');
    GateWayUtil.deleteGateWay(gateway.btAddr);
  }
}
