import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { getHomeList, getLoginAuthority } from '../../cloud/HttpUtil/home';
import type { HomeEventKind } from '../../cloud/MqttClientUtil/HomeEventBatch';
import { mqttPublicLog } from '../../cloud/MqttClientUtil/operations';
import { AppGlobals } from '../../core/AppGlobals';
import { isMember, isProvider } from '../../core/conditions';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import type { HomeEventRecord } from '../../core/types/remote';
import { getAllDevices } from '../../mesh/control/askLists';
import { unitsNow } from '../../mesh/devices/units';
import { QxBleApi } from '../../mesh/QxBleApi';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { loadHome } from '../data/loadHome';
import { loadHomeAirSystems } from '../data/ServerUtil/airSystems';
import { getIpByServerByProvider } from '../data/ServerUtil/gateways';
import { loadHomeDevices, loadHomeRhythms } from '../data/ServerUtil/lists';
import { getHomeDeviceUnitGroups, loadHomeUnits } from '../data/ServerUtil/unitGroups';
import { showScenes } from '../lists/QuickSceneUtil/sceneTiles';
import { loadAreas } from '../lists/RoomDataUtil/rooms';
import { forgetHomeOf } from '../members/lostHome';
import { AdvanceSceneUtil } from '../scenes/AdvanceSceneUtil';
import type { HubPage } from './HubPage';

/** Devices are often changed many at a time. */
const DEVICES_QUIET_MS = 100;
const RETRY_MS = 30_000;

type Reload = (change: HomeEventRecord) => unknown;

/** Reloads data that others have changed on the server, and tells the screens. */
export class CloudPushes {
  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.on('push_emitter', change => this.take(change));
    this.page.addCleanup(QxBleApi.on('onQxLogData', line => void mqttPublicLog(line)));
  }

  private take(change: HomeEventRecord): void {
    void this.reloads[change.resourceType as HomeEventKind]?.(change);
  }

  /** Retries a failed reload, as the server doesn't repeat its notification. Editing an old list would undo the changes of others. */
  private later(change: HomeEventRecord): void {
    this.page.after(`again ${change.resourceType}`, RETRY_MS, () => isMember() && this.take(change));
  }

  private readonly airSystems: Reload = async change => {
    const { gateways, units } = await loadHomeAirSystems();
    if (gateways) events.emit('home_air_system', gateways);
    if (units) events.emit('home_air_system_devices', change);
  };

  private readonly devices: Reload = change => this.page.after('devices', DEVICES_QUIET_MS, () => void this.loadDevices(change));

  private async loadDevices(change: HomeEventRecord): Promise<void> {
    if (!(await loadHomeDevices())) return this.later(change);
    events.emit('home_device', change);
    // The records of a lamp are created again when its mode is changed. It was removed from the list here, but never left the mesh.
    if (change.action === 'create' && !unitsNow().device(change.bdAddr ?? '')) getAllDevices('CloudPushes');
    if (change.action !== 'delete') return;
    await loadHomeUnits(change);
    this.page.showShortcuts();
  }

  private readonly units: Reload = async change => {
    const document = await loadHome('homeDeviceUnit');
    if (!document) return this.later(change);
    events.emit('home_device_unit', change);
    this.page.showShortcuts();
    await getHomeDeviceUnitGroups(change, document);
  };

  private readonly groups: Reload = async change => {
    if (change.action !== 'update' && change.action !== 'delete') return;
    if (!(await loadHome('homeGroup'))) return this.later(change);
    events.emit('home_group', change);
    this.page.showShortcuts();
  };

  private readonly scenes: Reload = async change => {
    const document = await loadHome('homeScene');
    if (!document) return this.later(change);
    showScenes(document.scenes);
    events.emit('home_scene', change);
  };

  private readonly gateway: Reload = ({ action }) => {
    if (action === 'online' || action === 'update') return getIpByServerByProvider();
    if (action !== 'offline') return undefined;
    AppGlobals.HOMEKIT_IP = '';
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
    return undefined;
  };

  private readonly sceneNames: Reload = async () => {
    if (await AdvanceSceneUtil.cacheSimple()) events.emit('mesh_advance_scene_simple', '1');
  };

  private readonly sceneDocument: Reload = async () => {
    if (await AdvanceSceneUtil.cacheDetail()) events.emit('mesh_advance_scene_detail', '1');
  };

  /** The home's name, members or roles have changed. The user may no longer be a member. */
  private readonly home: Reload = async change => {
    const { UUID, HOME_LIST, USING_HOME_NAME } = AppGlobals;
    const lostHome = HOME_LIST.find(({ uuid }) => uuid === UUID)?.name ?? USING_HOME_NAME;
    events.emit('update_member', change);
    const [homes] = await Promise.all([getHomeList(), isMember() && getLoginAuthority()]);
    const isLost = homes && !homes.some(({ uuid }) => uuid === UUID);
    if (!isLost || AppGlobals.UUID !== UUID || !isMember() || isProvider()) return;
    forgetHomeOf(UUID, HomeChange.GONE);
    this.page.onRequestClose();
    this.page.setState({ lostHome });
  };

  private readonly reloads: Readonly<Record<HomeEventKind, Reload>> = {
    AirSystem: this.airSystems, meshAirSystem: this.airSystems,
    AirSystem2: this.airSystems, AirSystem2Device: this.airSystems, AirSystem2DevicePanel: this.airSystems,
    Device: this.devices, homeDevice: this.devices,
    DeviceButton: change => events.emit('home_device_button', change),
    homeDeviceButton: change => events.emit('home_device_button', change),
    DeviceUnit: this.units, homeDeviceUnit: this.units, DeviceUnitAttr: this.units, homeDeviceUnitAttr: this.units,
    DeviceUnitGroup: change => loadHomeUnits(change),
    homeDeviceUnitGroup: change => loadHomeUnits(change),
    Group: this.groups, homeGroup: this.groups,
    Rhythm: () => loadHomeRhythms(), homeRhythm: () => loadHomeRhythms(),
    Scene: this.scenes, homeScene: this.scenes,
    AdvanceSceneSimple: this.sceneNames,
    AdvanceSceneDetail: this.sceneDocument,
    meshAdvanceScene: async change => {
      await this.sceneNames(change);
      await this.sceneDocument(change);
    },
    Gateway: this.gateway, MeshGateway: this.gateway,
    Home: this.home,
    Mesh: () => loadAreas(),
  };
}
