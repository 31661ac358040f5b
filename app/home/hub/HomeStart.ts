import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { RequestPermissionUtil } from '../../core/permissions';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { isOnBluetooth, isOnCloud } from '../../mesh/transport/transport';
import { awaitsPersonalVersion, homeOpening, type HomeOpening } from '../transports/opening';
import { isWithoutDevices } from '../transports/storedHome';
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

/** Opens the home tab with the home or dialog that `homeOpening` chooses. */
export class HomeStart {
  constructor(private readonly page: HubPage, private readonly parts: Parts) {}

  listen(): void {
    this.page.on('remote_management', tag => this.isHud(tag));
    this.page.on('request_permissions', () => {
      const opening = homeOpening();
      if (opening === 'onlyHome' || opening === 'nearbyHome') this.open(opening);
    });
    // Over a slow network, the account's homes arrive after the start.
    this.page.on('home_list', () => {
      if (this.page.state.dialog !== 'noHome' || !AppGlobals.HOME_LIST.length) return;
      this.page.onRequestClose();
      this.open(homeOpening(this.page.params.tag));
    });
    this.page.on('using_home_delete', () => {
      this.parts.title.showNoHome();
      this.isHud(this.page.params.tag);
    });
  }

  /** `tag` names the screen that led here. */
  isHud(tag?: string): void {
    this.page.setState({ lostHome: AppGlobals.LOST_HOME });
    AppGlobals.LOST_HOME = '';
    if (awaitsPersonalVersion()) this.page.showModal('personalVersion');
    this.open(homeOpening(tag));
  }

  /** Continues the start after the question about the personal version. */
  goOn(): void {
    const opening = homeOpening(this.page.params.tag);
    if (opening === 'noHome' || opening === 'permissions') this.open(opening);
  }

  private open(opening: HomeOpening): void {
    const { busy, title, nearby, switching } = this.parts;
    switch (opening) {
      case 'enteredHome':
        return this.openEntered();
      case 'scannedHome':
        busy.show(LATEST_CONFIGURATION);
        return this.openEntered();
      case 'virtualHome':
        title.showDemo();
        return toastShort(MessageCatalog.t('toast2'));
      case 'customersHome':
        return void this.openCustomersHome();
      case 'storedHome':
        return this.openStoredHome();
      case 'networks':
        return this.openList('NetManagement');
      case 'homes':
        return this.openList('HomeManagement');
      case 'noHome':
        return this.page.showModal('noHome');
      case 'permissions':
        // Asked after the question about the personal version, whose answer continues with `goOn`.
        return void (awaitsPersonalVersion() || RequestPermissionUtil.requestPermission());
      case 'onlyHome':
        return switching.chooseHome(AppGlobals.HOME_LIST[0]);
      case 'nearbyHome':
        return nearby.search();
    }
  }

  /** The previous screen has started the join, which may have finished while this page was loading. */
  private openEntered(): void {
    this.parts.title.show();
    if (AppGlobals.JOIN_MESH === 1) this.showJoined();
  }

  private openList(route: 'NetManagement' | 'HomeManagement'): void {
    this.parts.title.showNoHome();
    this.page.navigation.navigate(route, { tag: 'Page1', callback: () => {} });
  }

  /** Remotely, only one mesh at a time can be managed. */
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

  /** Shows the stored home, which the start screen has begun to join. */
  private openStoredHome(): void {
    const { page } = this;
    page.setState({ useName: AppGlobals.USING_HOME_NAME, netName: AppGlobals.USING_NAME });
    if (AppGlobals.JOIN_MESH === 1) this.showJoined();
    else if (!isWithoutDevices()) page.showModal('connecting');
    page.showScenes();
    page.showShortcuts();
  }

  private showJoined(): void {
    const isConnectByBt = isOnBluetooth();
    toastShort(MessageCatalog.t(isConnectByBt ? 'toast2' : isOnCloud() ? 'remote_control_tips2' : 'mqtt_control_tips1'));
    this.page.setState({ isJoinMesh: true, isConnectByBt });
    if (PingUtil.PING_STATUS === PingUtil.PING_STATUS_FINISH || AppGlobals.ALL_DEVICES_NUM === 1) this.parts.ping.pingGetGroup(200);
    this.page.geolocationInit();
  }
}
