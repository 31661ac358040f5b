import { MqttClientUtil } from '../../../cloud/MqttClientUtil';
import { HttpUtil } from '../../../cloud/HttpUtil';
import { loadHome, readHome } from '../../../cloud/sync/homeCache';
import { QuickSceneUtil } from '../../../cloud/sync/QuickSceneUtil';
import { RoomDataUtil } from '../../../cloud/sync/RoomDataUtil';
import { ServerUtil } from '../../../cloud/sync/ServerUtil';
import { AdvanceSceneConstants } from '../../../commands/AdvanceSceneConstants';
import { AdvanceSceneUtil } from '../../../commands/AdvanceSceneUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import type { HomeEventRecord } from '../../../core/types/remote';
import { MeshUtil } from '../../../mesh/MeshUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import type { HubPage } from './HubPage';

/** Devices are often changed many at a time. */
const DEVICES_QUIET_MS = 100;

type Reload = (change: HomeEventRecord) => unknown;

/** Somebody else changed the home on the server: the phone reads what changed again and tells its screens. */
export class CloudPushes {
  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.on('push_emitter', change => void this.reloads[change.resourceType]?.(change));
    this.page.on('update_gateway_info', () => void this.airGatewaySaved());
    this.page.endWith(QxBleApi.on('onQxLogData', line => void MqttClientUtil.mqttPublicLog(line)));
  }

  private readonly airSystems: Reload = async change => {
    const { gateways, units } = await ServerUtil.initHomeAirSystem();
    if (gateways) {
      QuickSceneUtil.initAri(gateways, this.page.state.quickData);
      events.emit('home_air_system', gateways);
    }
    if (units) events.emit('home_air_system_devices', change);
  };

  private readonly devices: Reload = change => this.page.after('devices', DEVICES_QUIET_MS, () => void this.loadDevices(change));

  private async loadDevices(change: HomeEventRecord): Promise<void> {
    if (!(await ServerUtil.initHomeDevice())) return;
    events.emit('home_device', change);
    if (change.action !== 'delete') return;
    await ServerUtil.initHomeDeviceUnitGroups(change);
    this.page.initQuick(MeshUtil.initAllDevices());
  }

  private readonly units: Reload = async change => {
    const document = await loadHome('homeDeviceUnit');
    if (!document) return;
    events.emit('home_device_unit', change);
    this.page.initQuick(MeshUtil.initAllDevices());
    await ServerUtil.getHomeDeviceUnitGroups(change, document);
  };

  private readonly groups: Reload = async change => {
    if (change.action !== 'update' && change.action !== 'delete') return;
    if (!(await loadHome('homeGroup'))) return;
    events.emit('home_group', change);
    this.page.initQuick(MeshUtil.initAllDevices());
  };

  private readonly scenes: Reload = async change => {
    const document = await loadHome('homeScene');
    if (!document) return;
    QuickSceneUtil.initHomeScene(document.scenes);
    events.emit('home_scene', change);
  };

  private readonly gateway: Reload = ({ action }) => {
    if (action === 'online' || action === 'update') return ServerUtil.getIpByServerByProvider();
    if (action !== 'offline') return undefined;
    AppGlobals.HOMEKIT_IP = '';
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
    return undefined;
  };

  private readonly sceneNames: Reload = async () => {
    if (await AdvanceSceneUtil.cacheSimple()) events.emit('mesh_advance_scene_simple', '1');
  };

  private readonly sceneDocument: Reload = async () => {
    if (await AdvanceSceneUtil.cacheDetail()) events.emit('mesh_advance_scene_detail', '1');
  };

  /** By the server's names, older and newer. */
  private readonly reloads: Readonly<Record<string, Reload>> = {
    AirSystem: this.airSystems, meshAirSystem: this.airSystems,
    AirSystem2: this.airSystems, AirSystem2Device: this.airSystems, AirSystem2DevicePanel: this.airSystems,
    Device: this.devices, homeDevice: this.devices,
    DeviceButton: change => events.emit('home_device_button', change),
    homeDeviceButton: change => events.emit('home_device_button', change),
    DeviceUnit: this.units, homeDeviceUnit: this.units, DeviceUnitAttr: this.units, homeDeviceUnitAttr: this.units,
    DeviceUnitGroup: change => ServerUtil.initHomeDeviceUnitGroups(change),
    homeDeviceUnitGroup: change => ServerUtil.initHomeDeviceUnitGroups(change),
    Group: this.groups, homeGroup: this.groups,
    Rhythm: () => ServerUtil.initHomeRhythm(), homeRhythm: () => ServerUtil.initHomeRhythm(),
    Scene: this.scenes, homeScene: this.scenes,
    AdvanceSceneSimple: this.sceneNames,
    AdvanceSceneDetail: this.sceneDocument,
    meshAdvanceScene: async change => {
      await this.sceneNames(change);
      await this.sceneDocument(change);
    },
    Gateway: this.gateway, MeshGateway: this.gateway,
    Home: () => HttpUtil.getHomeList(),
    Mesh: () => RoomDataUtil.initAreas(),
  };

  private async airGatewaySaved(): Promise<void> {
    const gateways = readHome('homeAirSystem')?.airSystems ?? (await ServerUtil.initHomeAirSystem()).gateways;
    if (gateways) QuickSceneUtil.initAri(gateways, this.page.state.quickData);
  }
}
