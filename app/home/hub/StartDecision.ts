import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor, isProvider } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { lacksPermissions, RequestPermissionUtil } from '../../core/permissions';
import { PingUtil } from '../../mesh/road/PingUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { isOnBluetooth, isOnCloud } from '../../mesh/road/road';
import { hasStoredHome, isWithoutDevices } from '../roads/storedHome';
import type { BusyOverlay } from './BusyOverlay';
import type { HomeSwitching } from './HomeSwitching';
import type { HomeTitle } from './HomeTitle';
import type { HubPage } from './HubPage';
import type { MeshPing } from './MeshPing';
import type { NearbyHomes } from './NearbyHomes';

const LATEST_CONFIGURATION = 1;

interface Parts {
  busy: BusyOverlay;
  title: HomeTitle;
  ping: MeshPing;
  switching: HomeSwitching;
  nearby: NearbyHomes;
}

/** Which home the page opens on. */
export class StartDecision {
  constructor(private readonly page: HubPage, private readonly parts: Parts) {}

  listen(): void {
    this.page.on('remote_management', tag => this.isHud(tag));
    this.page.on('request_permissions', () => {
      if (this.isHomeAwaited) this.findHome();
    });
    this.page.on('using_home_delete', () => {
      this.parts.title.showNoHome();
      this.isHud(this.page.params.tag);
    });
  }

  /** `tag` names the screen that led here. */
  isHud(tag = ''): void {
    const { busy, title } = this.parts;
    if (!isProvider() && isUnset(ConfigStore.getValue('goToHomeApp'))) this.page.showModal('personalVersion');
    if (tag === 'CreateHome') return this.openEntered();
    if (isDemo()) {
      title.showDemo();
      return toastShort(MessageCatalog.t('toast2'));
    }
    if (tag === 'Welcome' && isVisitor()) return this.openList('NetManagement');
    if (tag === 'ScanQR') {
      busy.show(LATEST_CONFIGURATION);
      return this.openEntered();
    }
    const isCustomers = tag === 'ProjectManagement' || tag === 'Project';
    // It is unset once the home is lost.
    if (isCustomers && !isUnset(ConfigStore.getValue('homeUid'))) return void this.openCustomersHome();
    if (isProvider()) return this.openList('HomeManagement');
    if (!AppGlobals.HOME_LIST.length) return this.page.showModal('noHome');
    if (hasStoredHome()) this.openStoredHome();
    else if (lacksPermissions()) this.askPermissions();
    else this.findHome();
  }

  /** The screen before has led the phone there; it may have joined while this page was loading. */
  private openEntered(): void {
    this.parts.title.initData();
    if (AppGlobals.JOIN_MESH === 1) this.showJoined();
  }

  /** What the question about the personal version had kept back. */
  goOn(): void {
    const mayHaveHome = !isDemo() && !isVisitor() && !isProvider();
    if (mayHaveHome && !AppGlobals.HOME_LIST.length && AppGlobals.JOIN_MESH !== 1) this.page.showModal('noHome');
    else this.askPermissions();
  }

  /** Android finds no mesh without them; the answer leads on. One question comes after the other. */
  askPermissions(): void {
    if (this.page.state.dialog === 'personalVersion' || !lacksPermissions() || !this.isHomeAwaited) return;
    void RequestPermissionUtil.requestPermission();
  }

  /** The account has homes, and none was opened yet. */
  private get isHomeAwaited(): boolean {
    return !isDemo() && !isVisitor() && !isProvider() && !hasStoredHome() && AppGlobals.HOME_LIST.length > 0;
  }

  private openList(route: 'NetManagement' | 'HomeManagement'): void {
    this.parts.title.showNoHome();
    this.page.navigation.navigate(route, { tag: 'Page1', callback: () => {} });
  }

  /** Its owner has let the provider in. From afar one mesh at a time can be managed. */
  private async openCustomersHome(): Promise<void> {
    const home = { uuid: String(ConfigStore.getValue('homeUid')), name: AppGlobals.USING_HOME_NAME };
    const { switching } = this.parts;
    this.page.showModal('connecting');
    const meshs = await switching.findMeshes(home);
    if (meshs) {
      switching.switchHome(home, meshs.slice(0, 1));
      RemoteUtil.IS_PROVIDER_REMOTE = true;
    } else if (ConfigStore.getValue('homeUid') === home.uuid) {
      // The provider stays where they were.
      ConfigStore.putValue('homeUid', AppGlobals.UUID || '0');
    }
  }

  /** The start screen has begun to join it. */
  private openStoredHome(): void {
    const { page } = this;
    page.setState({ useName: AppGlobals.USING_HOME_NAME, netName: AppGlobals.USING_NAME });
    if (AppGlobals.JOIN_MESH === 1) this.showJoined();
    else if (!isWithoutDevices()) page.showModal('connecting');
    page.initScene();
    page.initQuick();
  }

  private showJoined(): void {
    const isConnectByBt = isOnBluetooth();
    toastShort(MessageCatalog.t(isConnectByBt ? 'toast2' : isOnCloud() ? 'remote_control_tips2' : 'mqtt_control_tips1'));
    this.page.setState({ isJoinMesh: true, isConnectByBt });
    if (PingUtil.PING_STATUS === PingUtil.PING_STATUS_FINISH || AppGlobals.ALL_DEVICES_NUM === 1) this.parts.ping.pingGetGroup(200);
    this.page.geolocationInit();
  }

  private findHome(): void {
    const [home, ...others] = AppGlobals.HOME_LIST;
    if (others.length) this.parts.nearby.search();
    else this.parts.switching.chooseHome(home);
  }
}
