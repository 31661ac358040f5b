import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { HomeChange } from '../../core/HomeChange';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { isInFront } from '../../core/navigation';
import { keepUnchanged } from '../../core/same';
import type { QuickOperationItem } from '../../core/types/home';
import { getAllDevices } from '../../mesh/control/askLists';
import { authorityAdminOrUser } from '../../mesh/devices/lookups';
import { QxBleApi } from '../../mesh/QxBleApi';
import { onBackKey, leaveApp } from '../../platform/backKey';
import { isAndroid } from '../../platform/os';
import { loadAreas } from '../lists/RoomDataUtil/rooms';
import { HomeSync } from '../sync/HomeSync';
import { BusyOverlay } from './BusyOverlay';
import { CloudPushes } from './CloudPushes';
import { DeviceList } from './DeviceList';
import { DeviceReports } from './DeviceReports';
import { DeviceStates } from './DeviceStates';
import { DirectLink } from './DirectLink';
import { GatewayLink } from './GatewayLink';
import { GroupReports } from './GroupReports';
import { HomeStart } from './HomeStart';
import { HomeSwitching } from './HomeSwitching';
import { HomeTitle, rememberedHome } from './HomeTitle';
import type { HubPage } from './HubPage';
import { LoadFaults } from './LoadFaults';
import { MeshPing } from './MeshPing';
import { MeshStatus } from './MeshStatus';
import { NearbyHomes } from './NearbyHomes';
import { TabVisits } from './TabVisits';

/** Lists are published with every report of the mesh. Tiles read their on/off state from their units; the rest has rarely changed. */
const withoutState = (tile: QuickOperationItem): QuickOperationItem => ('quickId' in tile ? { ...tile, onOff: false } : tile);

const keyOfQuick = (tile: QuickOperationItem): string =>
  'quickId' in tile ? `${tile.quickId} ${tile.index}` : `${tile.btAddr} ${'systemType' in tile ? tile.systemType : ''}`;

/**
 * The only listener for events of the mesh bridge and of the cloud, whatever screen is in front. It keeps
 * `AppGlobals` and the caches in sync with the home and tells the screens.
 */
export class HomeHub {
  readonly busy: BusyOverlay;
  readonly ping: MeshPing;
  readonly switching: HomeSwitching;
  readonly start: HomeStart;
  readonly faults = new LoadFaults();
  readonly sync: HomeSync;
  private readonly title: HomeTitle;
  private readonly listeners: readonly { listen(): void }[];

  constructor(private readonly page: HubPage) {
    const title = (this.title = new HomeTitle(page));
    const busy = (this.busy = new BusyOverlay(page));
    const ping = (this.ping = new MeshPing(page, busy));
    const switching = (this.switching = new HomeSwitching(page));
    const sync = (this.sync = new HomeSync(page));
    const nearby = new NearbyHomes(page, switching);
    const start = (this.start = new HomeStart(page, { busy, title, ping, switching, nearby }));
    this.listeners = [
      title, busy, sync, new GatewayLink(page), ping, switching, nearby, start,
      new MeshStatus(page, busy, ping), new DeviceList(page, sync), new DeviceStates(page), new DeviceReports(page, busy),
      new GroupReports(page, title), new TabVisits(page), new CloudPushes(page), new DirectLink(page),
    ];
  }

  /** Call this once, when the page is mounted. Opens a home; the listeners end with the page. */
  listen(): void {
    const { page } = this;
    // The page may have been rendered in advance, for another home.
    page.setState(rememberedHome());
    for (const listener of this.listeners) listener.listen();
    page.addCleanup(atEndOf('mesh', this.faults.forget));
    page.on('quick_data', tiles => page.setState({ quickData: keepUnchanged(page.state.quickData, tiles.map(withoutState), keyOfQuick) }));
    page.on('scene_data', sceneData => page.setState({ sceneData }));
    page.on('create', step => this.changed(step));
    page.on('show_modal_tips', () => page.showModal('noPermission'));
    page.addCleanup(QxBleApi.on('add_scene', () => authorityAdminOrUser() && page.showModal('newScene')));
    page.on('hard_fault', reply => {
      const fault = page.isInFront ? this.faults.take(reply) : undefined;
      if (!fault) return;
      page.setState(fault);
      page.showModal('loadFault');
    });
    page.addCleanup(() => {
      AppGlobals.LOADING_TYPE = LoadingKind.JOIN;
    });
    if (isAndroid) page.addCleanup(onBackKey(() => isInFront('Main') && this.leave()));
    page.isInFront = true;
    this.start.isHud(page.params.tag);
  }

  /** The home tab is the first screen: behind it lies only the start. */
  private leave(): true {
    leaveApp();
    return true;
  }

  /** What other screens announce with `create`. */
  private changed(step: number): void {
    const { page, title } = this;
    switch (step) {
      case HomeChange.SWITCHED:
      case HomeChange.ADDED:
        if (step === HomeChange.SWITCHED) AppGlobals.LOADING_TYPE = LoadingKind.JOIN;
        title.clear();
        title.show();
        return void loadAreas();
      case HomeChange.SCENES:
        return page.showScenes();
      case HomeChange.QUICK:
        if (isDemo()) getAllDevices('Page1');
        else page.showShortcuts();
        return;
      case HomeChange.GONE:
        title.showNoHome();
        return title.show();
      case HomeChange.DEMO:
        return title.showDemo();
    }
  }
}
