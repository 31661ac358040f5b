import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll, isDemo } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { HomeKitModel } from '../../core/homeKitModel';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { isBehind } from '../../mesh/transport/join';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasLanBroker, isOnCloud, isOnLan, isOwnLink, isReachedByCloud, setTransport } from '../../mesh/transport/transport';
import type { GatewayTransports } from './GatewayTransports';
import type { MeshPings } from './MeshPings';
import { ReplaceUtil } from './ReplaceUtil';
import { hasStoredHome } from './storedHome';
import type { TransportsPage } from './TransportsPage';

const ADAPTER_OFF_MS = 1000;

/** The phone's own link into the mesh. With it, no gateway is needed; if it is lost, a gateway is used. */
export class PhoneLink {
  constructor(private readonly page: TransportsPage, private readonly pings: MeshPings, private readonly gateway: GatewayTransports) {}

  listen(): void {
    const { page } = this;
    page.addCleanup(QxBleApi.on('onMeshStatus', status => isBehind(status) || this.meshStatus(status)));
    page.addCleanup(QxBleApi.on('onServiceConnected', () => this.rejoin()));
  }

  private meshStatus(status: number): void {
    // After a restart of the bridge, the transport is set to the cloud although the home was not requested there.
    const isReached = isReachedByCloud() && !this.pings.now.rejoinPending;
    if (isOnLan() || (isReached && status !== MeshState.JOINED)) return;
    if (!isDemo()) AppGlobals.JOIN_MESH = status === MeshState.JOINED ? 1 : 0;
    if (status === MeshState.JOINED) this.joined();
    if (status === MeshState.LOST || status === MeshState.JOIN_FAILED) this.outOfReach();
  }

  private joined(): void {
    if (isOnCloud()) setTransport('bluetooth');
    // Also if Bluetooth was chosen before: otherwise the cloud would report everything a second time.
    MqttUtil.closeRemoteTopic(AppGlobals.UUID);
    AppGlobals.IS_SCAN_DEVICE = false;
    this.gateway.cancel();
    this.pings.keepPresent();
    if (PingUtil.IS_PING_SINGLE) this.pings.pingSingle();
  }

  private outOfReach(): void {
    // The phone has left on purpose, for a mesh that no gateway reaches.
    if (ReplaceUtil.isAway) return;
    if (AppGlobals.NEXT_APP_STATE === 'background') PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
    if (!isDemo()) PingUtil.PING_STATUS = 0;
    const isBusy = PingUtil.IS_OTAING || PingUtil.IS_POWER_OTA || AppGlobals.IS_SCAN_DEVICE || isAddingAll() || AppGlobals.DELETE_BTADDR !== '' || AppGlobals.DELETE_ALL_BTADDR.length > 0;
    // Apple Home is run by Bluetooth alone.
    if (!HomeKitModel.IS_HOME_KIT_MODEL && RemoteUtil.BLE_MANAGER_STATE === 'on' && !isBusy && !isUnset(ConfigStore.getValue('phone'))) this.gateway.lost();
  }

  /** Joins again after the bridge's own service has restarted, as it no longer knows its mesh. */
  private rejoin(): void {
    if (isDemo() || !hasStoredHome()) return;
    if (hasLanBroker()) return RemoteUtil.setDataTransmitByBLE(false);
    this.pings.now.rejoinPending = true;
    QxBleApi.switchNet(String(AppGlobals.MESH_ID), AppGlobals.USING_PWD, AppGlobals.USING_NAME, true);
    setTransport('cloud');
    PingUtil.pingDataDelay(AppGlobals.ALL_DEVICES_NUM);
  }

  adapterState(state: string): void {
    const isBack = state === 'on' && RemoteUtil.BLE_MANAGER_STATE === 'off';
    RemoteUtil.BLE_MANAGER_STATE = state;
    if (isBack) this.gateway.joinWithoutGateway(AppGlobals.UUID);
    this.replaceIfOff();
  }

  /** Uses a gateway instead if this link is in use and the adapter is off. */
  replaceIfOff(): void {
    if (RemoteUtil.BLE_MANAGER_STATE !== 'off' || !isOwnLink() || isDemo()) return;
    if (hasLanBroker()) return RemoteUtil.setDataTransmitByBLE(false);
    AppGlobals.JOIN_MESH = 0;
    void this.gateway.bleToRemote(ADAPTER_OFF_MS);
  }
}
