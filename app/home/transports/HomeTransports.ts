import { accountRequests } from '../../cloud/account/accountRequests';
import { noteHomes } from '../../cloud/HttpUtil/home';
import { mqttPublic as cloudPublic } from '../../cloud/MqttClientUtil/operations';
import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { MeshUpgrade } from '../../commands/firmware/MeshUpgrade';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { isMember, isProvider, sameHomeCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import type { HomeSummary } from '../../core/types/cloud';
import { withTimeout } from '../../core/withTimeout';
import { BleUtil } from '../../mesh/BleUtil';
import { pingSingleDevice } from '../../mesh/control/deviceOperations';
import { followRequests } from '../../mesh/devices/unitStates';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isUpgradeFrame } from '../../mesh/transport/GatewayAppProtocol';
import { hasLanBroker } from '../../mesh/transport/transport';
import { getAllMeshInfo } from '../data/ServerUtil/homes';
import { refreshLists } from '../data/ServerUtil/lists';
import { allDevices } from '../lists/deviceLists';
import { GatewaySearch } from './GatewaySearch';
import { GatewayTransports } from './GatewayTransports';
import { loseHome } from './leaveAccount';
import { MeshPings } from './MeshPings';
import { mqttPublic as lanPublic } from './MultiMqttClientUtil/operations';
import { PhoneLink } from './PhoneLink';
import { ReplaceUtil } from './ReplaceUtil';
import { adoptStoredHome, enterMeshes, hasStoredHome } from './storedHome';
import type { TransportsPage } from './TransportsPage';

/** Shorter frames carry nothing for a device. */
const SHORTEST_FRAME = 7;
/** Long enough for a slow network, but over before the lamp would be reported as offline. */
const DELIVERY_MS = 4700;

/** Chooses the transport by which the phone reaches the home, and keeps it open, whatever screen is in front. */
export class HomeTransports {
  readonly pings: MeshPings;
  readonly search: GatewaySearch;
  readonly gateway: GatewayTransports;
  readonly phone: PhoneLink;

  constructor(private readonly page: TransportsPage) {
    this.pings = new MeshPings(page);
    this.gateway = new GatewayTransports(page, this.pings);
    this.search = new GatewaySearch(page, this.gateway);
    this.phone = new PhoneLink(page, this.pings, this.gateway);
  }

  listen(): void {
    const { page } = this;
    page.addCleanup(QxBleApi.on('onDataGenerated', frame => this.carry(frame)));
    page.addCleanup(QxBleApi.on('onMeshSwitchResult', result => events.emit('change_mesh_info', result)));
    page.addCleanup(QxBleApi.on('onBatteryStatus', status => events.emit('get_battery_status', status)));
    page.addCleanup(QxBleApi.on('onDeviceConfigChanged', data => {
      if (data.length >= 6) pingSingleDevice(BleUtil.byte2HexStrInv(data, 0, 6));
    }));
    page.on('home_mesh', ({ meshs }) => this.leaveDeletedMesh(meshs));
    for (const part of [this.phone, this.gateway, this.pings, this.search]) part.listen();
  }

  /** Reads the account's homes again: what may have changed while the app was away. */
  async refresh(): Promise<void> {
    this.gateway.lookNow();
    const isSameHome = sameHomeCheck();
    const homes = await accountRequests.homeList();
    if (!homes.ok || !isSameHome() || !this.takeHomes(homes.reply)) return;
    this.pings.keepPresent();
    void refreshLists();
    this.phone.replaceIfOff();
  }

  /**
   * Takes over the account's homes. The home must not have changed since the request, as a home that was created meanwhile isn't in
   * the list. Returns whether the phone stays in its home.
   */
  takeHomes(homes: HomeSummary[]): boolean {
    if (!isMember()) return false;
    // Providers also work in homes that may never have been in their list.
    const isExpected = !isProvider() || AppGlobals.HOME_LIST.some(({ uuid }) => uuid === AppGlobals.UUID);
    noteHomes(homes);
    if (!hasStoredHome()) {
      events.emit('home_list', 0);
      return false;
    }
    if (adoptStoredHome() || !isExpected) return true;
    this.homeIsGone();
    return false;
  }

  /** Leaves a mesh that was deleted. Otherwise the user would add devices to a mesh that belongs to no home. */
  private leaveDeletedMesh(meshs: HomeMesh[]): void {
    const isThere = !meshs.length || meshs.some(({ meshId }) => String(meshId) === String(AppGlobals.MESH_ID));
    if (!isThere && isMember()) enterMeshes(AppGlobals.UUID, meshs);
  }

  /** Leaves a home that someone else has removed from the account. */
  private homeIsGone(): void {
    if (!isProvider()) AppGlobals.LOST_HOME = AppGlobals.USING_HOME_NAME;
    loseHome();
    events.emit('devices_change', 1);
    allDevices([]);
    void getAllMeshInfo(AppGlobals.HOME_LIST, 0, []);
    events.emit('using_home_delete', 1);
  }

  /** Sends frames that the bridge doesn't send itself through the broker of the present transport. */
  private carry({ uuid, data }: { uuid: string; data: number[] }): void {
    if (data.length < SHORTEST_FRAME || ReplaceUtil.IS_REPLACE) return;
    const byLan = () => lanPublic(uuid ? `/mesh/${uuid}/rx` : MqttUtil.MULTI_SEND_TOPIC, data);
    if (!isUpgradeFrame(data)) return void this.tellIfLost(hasLanBroker() ? byLan() : cloudPublic(data));
    // The cloud carries no firmware.
    if (hasLanBroker()) void byLan();
    else MeshUpgrade.current?.lose();
  }

  /** Tells the user if a frame isn't delivered. Otherwise lamps would look switched after an unnoticed loss of the broker. */
  private async tellIfLost(delivery: Promise<boolean>): Promise<void> {
    const ended = followRequests();
    if (ended((await withTimeout(DELIVERY_MS, delivery)) === true)) refuse('check_net');
  }
}
