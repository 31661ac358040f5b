import { HttpUtil } from '../../../cloud/HttpUtil';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { HomeMeshService } from '../../../cloud/services/HomeMeshService';
import { QuickSceneUtil } from '../../../cloud/sync/QuickSceneUtil';
import { ServerUtil } from '../../../cloud/sync/ServerUtil';
import { MultiMqttClientUtil } from '../../../cloud/MultiMqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset, readJson, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import type { HomeSummary, MeshRecord } from '../../../core/types/cloud';
import { GatewayAppProtocol } from '../../../mesh/GatewayAppProtocol';
import { MeshUtil } from '../../../mesh/MeshUtil';
import { PingUtil } from '../../../mesh/PingUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { RemoteUtil } from '../../../mesh/RemoteUtil';
import type { Welcome } from './Welcome';

const RETRY_MS = 10_000;
const BROKER_POLL_MS = 100;
const BROKER_POLLS = 40;

/** From the stored session to the home's mesh: online, or with what the phone remembers. */
export class LoginRoad {
  constructor(private readonly page: Welcome) {}

  async start(phone: string): Promise<void> {
    Object.assign(AppGlobals, { JOIN_MESH: 0, LOGIN_STATUS: 2, MESH_DEMO: 0 });
    ConfigStore.putValue('result', '0');
    const stored = ConfigStore.getValue('customer');
    if (!isUnset(stored) && stored !== AppGlobals.VISITER) return this.getHomeList(String(stored));
    const detail = await HttpUtil.get<{ body: { customerType: string } }>(`${AppGlobals.BASE_URL}api/customer/v1/detail`);
    if (!detail.ok || this.page.hasLeftStart) return;
    const { customerType } = detail.reply.body;
    ConfigStore.putValue('phone', phone);
    ConfigStore.putValue('customer', customerType);
    return this.getHomeList(customerType);
  }

  /** Logs in again with the stored session, if there is one. */
  restart(): void {
    const phone = ConfigStore.getValue('phone');
    if (!isUnset(phone) && !isUnset(ConfigStore.getValue('token'))) void this.start(String(phone));
  }

  private async getHomeList(accountType: string): Promise<void> {
    const reply = await HttpUtil.get<{ body: HomeSummary[] }>(AppGlobals.GET_HOME_LIST);
    if (!reply.ok) return;
    writeJson('homeList', reply.reply.body);
    AppGlobals.HOME_LIST = reply.reply.body;
    if (this.page.hasLeftStart) return;
    AppGlobals.AUTHORITY = accountType;
    if (!this.page.isProvider(accountType) || RemoteUtil.IS_PROVIDER_REMOTE) {
      this.openHome();
      void ServerUtil.getAllMeshInfo(AppGlobals.HOME_LIST, 0, []);
      return;
    }
    this.forgetHome();
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
    this.page.removeTime('LoginNoHome', 1000);
  }

  private forgetHome(): void {
    ConfigStore.putValue('homeUid', '0');
    ConfigStore.putValue('using', '0');
  }

  /** Takes up the stored home and mesh, if the account still has them. */
  adoptStoredHome(): boolean {
    const [uid, using] = [ConfigStore.getValue('homeUid'), ConfigStore.getValue('using')];
    const home = isUnset(uid) || isUnset(using) ? undefined : AppGlobals.HOME_LIST.find(({ uuid }) => uuid === uid);
    if (!home) return false;
    Object.assign(AppGlobals, { UUID: home.uuid, MESH_ID: String(using), USING_NAME: home.name, USING_HOME_NAME: home.name });
    const mesh = home.homes.find(({ meshId }) => String(meshId) === String(using));
    if (mesh) this.adoptMesh({ meshId: mesh.meshId, pwd: mesh.password });
    return true;
  }

  /** Id and password of the current mesh always belong together. */
  private adoptMesh({ meshId, pwd }: Pick<MeshRecord, 'meshId' | 'pwd'>): void {
    Object.assign(AppGlobals, { MESH_ID: String(meshId), USING_NET: String(meshId), USING_PWD: pwd, MESH_PWD: pwd });
  }

  private openHome(): void {
    const hadHome = !isUnset(ConfigStore.getValue('homeUid')) && !isUnset(ConfigStore.getValue('using'));
    if (!this.adoptStoredHome()) {
      if (hadHome) this.forgetHome();
      return this.page.removeTime('Main', 2000);
    }
    void this.enterMesh(AppGlobals.UUID);
    void this.findGateway(AppGlobals.UUID);
  }

  private async enterMesh(home: string): Promise<void> {
    const reply = await HomeMeshService.getHomeMeshList(home);
    // The person may have gone to another home or to the virtual one meanwhile.
    if (reply.error || !reply.meshs?.length || AppGlobals.UUID !== home || AppGlobals.MESH_DEMO === 1) return;
    const { meshs } = reply;
    AppGlobals.HOME_MESH_LIST = meshs;
    const current = meshs.find(({ meshId }) => String(meshId) === String(AppGlobals.MESH_ID)) ?? meshs[0];
    this.adoptMesh(current);
    ConfigStore.putValue('using', String(current.meshId));
    if (meshs.length === 1) MeshUtil.joinMesh(String(current.meshId), current.pwd, AppGlobals.USING_NAME, true);
    else this.enterByGateway(current, home);
    void MeshUtil.syncGroupsVersion(current.meshId);
    void MeshUtil.joinMeshSyncData();
    RemoteUtil.setMultiGatewayMeshIDs(meshs);
  }

  /** A home with several meshes is reached through its gateway; the phone joins none by Bluetooth. */
  private enterByGateway({ meshId, pwd, name }: MeshRecord, home: string): void {
    this.findBroker(home, BROKER_POLLS);
    PingUtil.PING_STATUS = 0;
    PingUtil.IS_FIRST_JOIN_MESH = true;
    RemoteUtil.IS_CONNECT_BY_BLE = true;
    QxBleApi.API_set_mesh_info(String(meshId), pwd, name, true);
    RemoteUtil.setDataTransmitByBLE(false);
  }

  private findBroker(home: string, polls: number): void {
    const gateway = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === home);
    if (gateway) {
      MultiMqttClientUtil.mqttClose();
      MultiMqttClientUtil.mqttStart(`mqtt://${gateway.hostName}:${gateway.port}`);
    } else if (polls > 1 && AppGlobals.UUID === home) {
      this.page.after('broker', BROKER_POLL_MS, () => this.findBroker(home, polls - 1));
    }
  }

  private async findGateway(home: string): Promise<void> {
    const reply = await DeviceUtil.getHomeGatewayList(home);
    if (this.page.hasLeftStart || AppGlobals.UUID !== home) return;
    if (!reply.error) {
      const bdAddr = reply.homeGateways?.[0]?.bdAddr;
      if (bdAddr) {
        AppGlobals.HOMEKIT_BTADDR = bdAddr;
        ConfigStore.putValue(homeKey(home, 'homeKitBtAddr'), bdAddr);
      }
      events.emit('get_gate_way_btAddr', bdAddr ? 1 : 0);
    }
    this.page.removeTime('Main', 2000);
  }

  /** Without the cloud the stored home list leads into the mesh. */
  startFromCache(): void {
    AppGlobals.HOME_LIST = readJson<HomeSummary[]>('homeList') ?? AppGlobals.HOME_LIST;
    if (!this.adoptStoredHome()) return;
    MeshUtil.joinMesh(String(AppGlobals.MESH_ID), AppGlobals.USING_PWD, AppGlobals.USING_NAME, true);
    this.page.removeTime('Main', 0);
    this.repeat();
  }

  /** Asks for the home list every 10 s until the cloud answers. */
  repeat(): void {
    this.page.after('repeatLogin', RETRY_MS, () => {
      this.repeat();
      void this.retry();
    });
  }

  private async retry(): Promise<void> {
    const reply = await HttpUtil.get<{ body: HomeSummary[] }>(AppGlobals.GET_HOME_LIST);
    if (!reply.ok) return;
    this.page.cancel('repeatLogin');
    writeJson('homeList', reply.reply.body);
    events.emit('network_error', 0);
    const home = AppGlobals.UUID;
    void ServerUtil.initHomeDevice();
    void ServerUtil.initHomeScene();
    const lists = Promise.all([
      ServerUtil.initHomeDeviceUnitGroups({ action: 'update' }), ServerUtil.initHomeGroup(), ServerUtil.initHomeRhythm(), ServerUtil.getMeshUid(),
    ]);
    void lists.then(() => {
      if (AppGlobals.UUID === home) void QuickSceneUtil.initQuick(MeshUtil.initAllDevices());
    });
    const isBluetoothGone = RemoteUtil.BLE_MANAGER_STATE === 'off' && RemoteUtil.SET_DATA_TRANSMIT_BY_BLE && RemoteUtil.IS_CONNECT_BY_BLE;
    if (AppGlobals.JOIN_MESH !== 1 || isBluetoothGone) {
      AppGlobals.JOIN_MESH = 0;
      void this.page.transport.bleToRemote(1000);
    }
  }
}
