import { DEMO_HOME_UID } from '../../../cloud/HttpUtil/addresses';
import { MqttClientUtil, MqttUtil } from '../../../cloud/MqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor, isProvider } from '../../../core/conditions';
import { ConfigStore, homeKey, isUnset } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { MultiMqttClientUtil } from '../../../home/roads/MultiMqttClientUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { PingUtil } from '../../../mesh/road/PingUtil';
import { RemoteUtil } from '../../../mesh/road/RemoteUtil';
import { network } from '../../../platform/network';
import { ping } from '../../../platform/ping';
import type { Welcome } from './Welcome';

const MESH_LOST_MS = 10_000;
const ADAPTER_OFF_MS = 1000;
const LAN_PING_MS = 3000;
/** Shorter frames carry nothing for a device. */
const SHORTEST_FRAME = 7;

/** The road to the mesh: the phone's own Bluetooth, the cloud broker, or a gateway's broker on the LAN. */
export class Transport {
  constructor(private readonly page: Welcome) {}

  listen(): void {
    const { page } = this;
    page.endWith(QxBleApi.on('onMeshStatus', status => this.meshStatus(status)));
    page.endWith(QxBleApi.on('onDataGenerated', frame => this.carry(frame)));
    page.endWith(QxBleApi.on('onServiceConnected', () => this.rejoin()));
    page.endWith(QxBleApi.on('bluetoothState', state => this.adapterState(state)));
    page.endWith(QxBleApi.on('onMeshSwitchResult', result => events.emit('change_mesh_info', result)));
    page.endWith(QxBleApi.on('onBatteryStatus', status => events.emit('get_battery_status', status)));
    page.endWith(QxBleApi.on('onDeviceConfigChanged', data => {
      if (data.length >= 6) MeshUtil.pingSingleDevice(BleUtil.byte2HexStrInv(data, 0, 6));
    }));
    page.on('mesh_status', status => status === 1 && this.joinedByBroker());
    page.on('get_gate_way_btAddr', () => void this.checkGateway());
    page.on('remote_relogin', value => value === 1 && void this.checkGateway());
    page.on('gate_way_ip', () => void this.checkIp());
    page.endWith(network.onChange(info => {
      ConfigStore.putValue('wifiStatus', info.type);
      void this.checkIp();
    }));
  }

  /** What the bridge does not send itself goes to the broker of the present road. */
  private carry({ uuid, data }: { uuid: string; data: number[] }): void {
    if (data.length < SHORTEST_FRAME) return;
    if (RemoteUtil.IS_CONNECT_BY_BLE) void MqttClientUtil.mqttPublic(data);
    else void MultiMqttClientUtil.mqttPublic(uuid ? `/mesh/${uuid}/rx` : MqttUtil.MULTI_SEND_TOPIC, data);
  }

  private meshStatus(status: number): void {
    if (!RemoteUtil.IS_CONNECT_BY_BLE && !RemoteUtil.MQTT_SET_DATA_TRANSMIT_BY_BLE) return;
    if (!isDemo()) AppGlobals.JOIN_MESH = status === MeshState.JOINED ? 1 : 0;
    if (status === MeshState.JOINED) this.joined();
    if (status === MeshState.LOST || status === MeshState.JOIN_FAILED) this.outOfReach();
  }

  private joined(): void {
    this.page.cancel('gatewayCheck');
    if (RemoteUtil.IS_CONNECT_BY_BLE && !RemoteUtil.SET_DATA_TRANSMIT_BY_BLE) {
      RemoteUtil.setDataTransmitByBLE(true);
      MqttUtil.closeRemoteTopic(AppGlobals.UUID);
    }
    AppGlobals.IS_SCAN_DEVICE = false;
    this.page.cancel('relay');
    this.page.pings.keepPresent();
    if (PingUtil.IS_PING_SINGLE) this.page.pings.pingSingle();
  }

  private outOfReach(): void {
    if (AppGlobals.NEXT_APP_STATE === 'background') PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
    if (!isDemo()) PingUtil.PING_STATUS = 0;
    const isBusy = AppGlobals.IS_SCAN_DEVICE || AppGlobals.ADD_ALL_ROOM_ID !== -1 || AppGlobals.DELETE_BTADDR !== '' || AppGlobals.DELETE_ALL_BTADDR.length > 0;
    if (RemoteUtil.BLE_MANAGER_STATE === 'on' && !isBusy && !isUnset(ConfigStore.getValue('phone'))) void this.bleToRemote(MESH_LOST_MS);
  }

  private joinedByBroker(): void {
    const isOnCloudRoad = RemoteUtil.IS_CONNECT_BY_BLE;
    if (AppGlobals.JOIN_MESH !== 1 && !this.page.state.isSplash) {
      toastShort(MessageCatalog.t(isOnCloudRoad ? 'remote_control_tips2' : 'mqtt_control_tips1'));
    }
    AppGlobals.JOIN_MESH = 1;
    AppGlobals.IS_SCAN_DEVICE = false;
    this.page.pings.keepPresent();
    if (isOnCloudRoad) this.page.pings.syncTimeAfterPing = true;
  }

  /** The bridge's own service came back and has forgotten its mesh. */
  private rejoin(): void {
    if (isUnset(ConfigStore.getValue('homeUid')) || isUnset(ConfigStore.getValue('using'))) return;
    if (RemoteUtil.IS_CONNECT_BY_BLE) {
      this.page.pings.rejoinPending = true;
      QxBleApi.switchNet(String(AppGlobals.MESH_ID), AppGlobals.USING_PWD, AppGlobals.USING_NAME, true);
    }
    RemoteUtil.setDataTransmitByBLE(false);
    if (RemoteUtil.IS_CONNECT_BY_BLE) PingUtil.pingDataDelay(AppGlobals.ALL_DEVICES_NUM);
  }

  adapterState(state: string): void {
    RemoteUtil.BLE_MANAGER_STATE = state;
    if (state === 'on' && this.page.state.dialog === 'bluetoothOff') this.page.closeDialog();
    if (this.isBluetoothGone()) {
      AppGlobals.JOIN_MESH = 0;
      void this.bleToRemote(ADAPTER_OFF_MS);
    }
  }

  /** The phone's own link was in use, and its adapter is off. */
  isBluetoothGone(): boolean {
    return RemoteUtil.BLE_MANAGER_STATE === 'off' && RemoteUtil.SET_DATA_TRANSMIT_BY_BLE && RemoteUtil.IS_CONNECT_BY_BLE;
  }

  /** Nothing changes for a phone that has joined meanwhile, or has gone to another home. */
  private useCloudRoad(home: string): void {
    if (AppGlobals.JOIN_MESH === 1 || AppGlobals.UUID !== home) return;
    RemoteUtil.setDataTransmitByBLE(false);
    MqttUtil.startRemoteTopic(home);
  }

  private async isGatewayOnline(address: string, home: string): Promise<boolean> {
    const outcome = await HttpUtil.newGet<{ exist?: boolean }>(`${AppGlobals.BASE_URL}mqtt/gateway/v1/gwBdAddr/${address}`);
    return outcome.ok && outcome.reply.exist === true && AppGlobals.UUID === home && !isDemo();
  }

  /** Follows a new look-up of the home's gateway: learns its address, and relays while the phone cannot join. */
  private async checkGateway(): Promise<void> {
    const home = AppGlobals.UUID;
    // The virtual home has none, and stays.
    if (home === DEMO_HOME_UID) return;
    AppGlobals.MESH_DEMO = 0;
    const address = AppGlobals.HOMEKIT_BTADDR || AppGlobals.WIFI_GATE_WAY_BTADDR;
    const findGateway = async () => {
      if (!address || !(await this.isGatewayOnline(address, home))) return false;
      void ServerUtil.getIpByServer(address);
      return true;
    };
    void HttpUtil.getLoginAuthority();
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') {
      if (await findGateway()) this.page.after('joinMesh', 600, () => this.useCloudRoad(home));
      else events.emit('ble_modal', 1);
      return;
    }
    AppGlobals.LOADING_TYPE = LoadingKind.JOIN;
    // A phone that joins in time cancels this and stays on Bluetooth.
    this.page.after('gatewayCheck', RemoteUtil.IS_PROVIDER_REMOTE ? 600 : 3000, () => {
      void findGateway().then(isFound => isFound && this.useCloudRoad(home));
    });
    void findGateway();
  }

  /** Once the cloud says that the gateway is there, the phone has the delay to join by itself. */
  async bleToRemote(delayMs: number): Promise<void> {
    const isAllowed = !isProvider() || RemoteUtil.IS_PROVIDER_REMOTE;
    if (!isAllowed || isVisitor() || isDemo()) return;
    const home = AppGlobals.UUID;
    const stored = (suffix: 'homeKitBtAddr' | 'wifiBtAddr') => {
      const address = ConfigStore.getValue(homeKey(home, suffix));
      return isUnset(address) ? undefined : String(address);
    };
    AppGlobals.HOMEKIT_BTADDR = stored('homeKitBtAddr') ?? AppGlobals.HOMEKIT_BTADDR;
    AppGlobals.WIFI_GATE_WAY_BTADDR = stored('wifiBtAddr') ?? AppGlobals.WIFI_GATE_WAY_BTADDR;
    const address = AppGlobals.HOMEKIT_BTADDR || AppGlobals.WIFI_GATE_WAY_BTADDR;
    if (address && (await this.isGatewayOnline(address, home))) this.page.after('relay', delayMs, () => this.useCloudRoad(home));
  }

  private async checkIp(): Promise<void> {
    const address = AppGlobals.HOMEKIT_IP;
    const isThere = await ping(address, LAN_PING_MS);
    if (AppGlobals.HOMEKIT_IP === address) RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isThere;
  }
}
