import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { requireMesh } from '../../../core/guards';
import { HomeKitModel } from '../../../core/homeKitModel';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { keepUnchanged } from '../../../core/same';
import { Screen } from '../../../core/Screen';
import type { BridgeDevice } from '../../../core/types/mesh';
import { tellDiscovered } from '../../../home/adding/discovered';
import { oldestFirmware } from '../../../home/data/newerFirmware';
import { BusyOverlay } from '../../../home/hub/BusyOverlay';
import { busyKind } from '../../../home/hub/busyKinds';
import { followStates } from '../../../home/hub/DeviceStates';
import type { MeshPage } from '../../../home/hub/HubPage';
import { MeshPing } from '../../../home/hub/MeshPing';
import { onVendorDataReceived } from '../../../home/replies';
import { closeHome } from '../../../home/transports/leaveAccount';
import { getIpInfo, homeKitByAddDevice, toldIp } from '../../../mesh/control/gateways';
import { initAllDevicesData } from '../../../mesh/devices/allDevices';
import { GatewayType } from '../../../mesh/devices/gatewayTypes';
import { reportUnits } from '../../../mesh/devices/unitStates';
import { QxBleApi, type BridgeEvents, type HomekitHome } from '../../../mesh/QxBleApi';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { isNews } from '../../../mesh/transport/join';
import { requireOnline } from '../../lights/tiles/control';
import { colourPage } from '../../lights/tiles/tilePages';
import type { LightTile } from '../../lights/tiles/types';
import { Accessories } from './Accessories';
import { AppleHome } from './AppleHome';
import { rowsIn, type Row } from './rows';

interface State {
  homes: readonly HomekitHome[];
  /** The chosen home; undefined if Apple Home no longer has it. */
  home?: HomekitHome;
  /** One list for each room of the home. */
  lists: readonly Row[][];
  /** The accessories of the rooms are loaded. */
  isRead: boolean;
  /** Index of the open room. */
  tab: number;
  isJoinMesh: boolean;
  dialog?: 'homes' | 'add' | 'gatewayTip' | 'found' | 'name' | 'gateway' | 'rename' | 'delete';
}

/** Longer limits for the overlay, as Apple Home is slow. */
const longer: Partial<Record<number, { timeMs: number }>> = { [LoadingKind.DELETE]: { timeMs: 20_000 }, [LoadingKind.DEVICE_JOINED]: { timeMs: 60_000 } };

const JOINED_MS = 30_000;

/** The room that was open last, also when the page opens again. */
let lastRoom: string | undefined;

/** A home of Apple Home, run without an account through its HomeKit gateway. */
export class Light extends Screen<State> implements MeshPage {
  state: State = { homes: [], lists: [], isRead: false, tab: 0, isJoinMesh: false };
  readonly apple = new AppleHome(this);
  readonly busy = new BusyOverlay(this, kind => ({ ...busyKind(kind), ...longer[kind] }));
  readonly accessories = new Accessories(this);
  private readonly ping = new MeshPing(this, this.busy);

  protected override mounted(): void {
    closeHome();
    Object.assign(AppGlobals, { MESH_DEMO: 0, AUTHORITY: 0 } satisfies Partial<typeof AppGlobals>);
    HomeKitModel.IS_HOME_KIT_MODEL = true;
    this.busy.listen();
    this.ping.listen();
    followStates(this, true);
    tellDiscovered(this);
    this.addCleanup(QxBleApi.on('onMeshStatus', status => this.meshStatus(status)));
    this.addCleanup(QxBleApi.on('allDevices', devices => AppGlobals.JOIN_MESH === 1 && this.takeDevices(devices)));
    this.addCleanup(QxBleApi.on('allDevicesStatus', report => reportUnits(report)));
    this.addCleanup(QxBleApi.on('onVendorDataReceived', reply => onVendorDataReceived(reply)));
    this.addCleanup(QxBleApi.on('onIpCurrentGet', reply => this.takeAddress(reply)));
    this.on('devices_change', change => change === 1 && this.build());
    this.accessories.listen();
    this.apple.listen();
  }

  protected override unmounted(): void {
    HomeKitModel.IS_HOME_KIT_MODEL = false;
    closeHome();
  }

  private meshStatus(status: number): void {
    switch (status) {
      case MeshState.JOINING: return this.busy.awaitJoin();
      case MeshState.LOST:
        this.ping.interrupt();
        return this.setState({ isJoinMesh: false });
      case MeshState.JOINED:
        this.busy.extend(JOINED_MS);
        if (isNews()) toastShort(MessageCatalog.t('toast2'));
        this.setState({ isJoinMesh: true });
    }
  }

  private takeDevices(devices: BridgeDevice[]): void {
    Object.assign(AppGlobals, { ALL_DEVICES: devices, OTA_DATA: oldestFirmware(devices) } satisfies Partial<typeof AppGlobals>);
    const gateway = initAllDevicesData(devices).find(({ apperanceType }) => apperanceType === AppGlobals.GATE_WAY);
    if (!gateway) return;
    // A gateway that looks for a server wouldn't show its lamps to Apple Home.
    homeKitByAddDevice(gateway.controlId);
    getIpInfo(gateway.controlId);
  }

  /** The gateway's own pages need its address on the LAN. */
  private takeAddress(reply: BridgeEvents['onIpCurrentGet']): void {
    const { gateway } = this.apple;
    const ip = gateway && toldIp(reply, gateway.btAddr);
    if (!ip || ip === AppGlobals.HOMEKIT_IP) return;
    AppGlobals.HOMEKIT_IP = ip;
    events.emit('gate_way_ip', 1);
  }

  get room(): string {
    return this.state.home?.rooms.at(this.state.tab)?.name ?? '';
  }

  /** Combines the accessories in Apple Home with what the mesh reports about them. */
  build(): void {
    const { home, lists } = this.state;
    const names = home?.rooms.map(({ name }) => name) ?? [];
    this.setState({
      tab: Math.max(0, names.indexOf(lastRoom ?? MessageCatalog.t('room0'))),
      lists: names.map((name, i) => keepUnchanged(lists.at(i) ?? [], rowsIn(name, this.apple.rooms), ({ uid }) => uid)),
    });
    this.accessories.look();
  }

  openRoom(tab: number): void {
    this.setState({ tab });
    lastRoom = this.room;
  }

  /** The mesh's own work needs no dialog here. */
  showModal(): void {}

  onRequestClose(): void {
    this.setState({ dialog: undefined });
  }

  // what the rows' touches do

  openColour(tile: LightTile): void {
    const page = colourPage(tile, 'Light');
    if (page) this.navigation.navigate(page.route, page.params);
  }

  openMenu(tile: LightTile): void {
    this.accessories.openMenu(tile as Row);
  }

  /** Opens the firmware of all lamps. */
  openFirmware(tile: LightTile): void {
    if (requireMesh() && requireOnline(tile)) this.navigation.navigate('Firmware', { version: 'all' });
  }

  /** Without a version, the mesh hasn't reported the gateway yet, and there is nothing to set. */
  openGateway({ controlId: btAddr, version }: Row): void {
    if (version) this.navigation.navigate('GateWaySetting', { gateWayType: GatewayType.GATE_WAY_TYPE_HOMEKIT, isLine: true, btAddr, version });
  }
}
