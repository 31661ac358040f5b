import { AppGlobals } from '../../../core/AppGlobals';
import { isAddingAll, isDemo, isMember, isVisitor } from '../../../core/conditions';
import { isUnset } from '../../../core/ConfigStore';
import { refuse } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { findPosition } from '../../../home/data/findPosition';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HomeHub } from '../../../home/hub/HomeHub';
import { rememberedHome } from '../../../home/hub/HomeTitle';
import type { HomeDialog, HubPage, HubState } from '../../../home/hub/HubPage';
import { DemoDataUtil } from '../../../home/lists/DemoDataUtil';
import { QuickSceneUtil } from '../../../home/lists/QuickSceneUtil';
import { VisiterDataUtil } from '../../../home/lists/VisiterDataUtil';
import { awaitsPersonalVersion, homeOpening, opensFirstHome } from '../../../home/transports/opening';
import { isWithoutDevices } from '../../../home/transports/storedHome';
import { MeshUtil } from '../../../home/MeshUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { DialogActions } from './DialogActions';
import { HomePicker } from './HomePicker';
import { Tiles } from './Tiles';

export interface HomeTabState extends HubState {
  dialog?: HomeDialog;
  place: string;
  isRefreshing: boolean;
  /** The home's lists are being loaded for the first time on this phone. */
  awaitsScenes: boolean;
  awaitsShortcuts: boolean;
  /** The last mesh status that the bridge has reported. */
  meshStatus: number;
  /** Changes with the language, so that all texts are rendered again. */
  locale: string;
}

const CONNECTING_MS = 10_000;
const REFRESH_MS = 2000;
/** Longest wait for the home's lists, which load slowly over a slow network. After that, the home is shown as far as it is known. */
const WAITING_MS = 30_000;
/** Longest wait for an account's first home to open. */
const OPENING_MS = 10_000;

/** The home tab. It stays mounted behind the other tabs, and with it the hub that keeps the app in sync with the mesh. */
export class HomeTab extends Screen<HomeTabState, { tag?: string }> implements HubPage {
  state: HomeTabState = {
    ...rememberedHome(), netName: '', isJoinMesh: false, isConnectByBt: false, data: [],
    inviteUid: '', inviteTips: '', lostHome: '', configNum: 0, allConfigNum: 0,
    hardName: '', hardRoomId: 0, hardRoomName: MessageCatalog.t('room0'),
    place: '', isRefreshing: false, awaitsScenes: false, awaitsShortcuts: false, meshStatus: 0, locale: MessageCatalog.locale,
  };

  readonly hub = new HomeHub(this);
  readonly tiles = new Tiles(this);
  readonly homes = new HomePicker(this);
  readonly answers = new DialogActions(this);

  isInFront = true;
  /** A screen that may change the tiles was opened. */
  private isAway = false;
  private noNetwork = MessageCatalog.t('page1_txt1');

  protected override mounted(): void {
    this.on('create', step => (step === HomeChange.SWITCHED || step === HomeChange.GONE) && this.awaitTiles());
    this.on('scene_data', () => this.setState({ awaitsScenes: false }));
    this.on('quick_data', () => this.setState({ awaitsShortcuts: false }));
    this.awaitTiles(opensFirstHome(homeOpening(this.params.tag)));
    this.addCleanup(QxBleApi.on('onMeshStatus', meshStatus => this.setState({ meshStatus })));
    this.on('custom_tab_bar', () => {
      this.isAway = false;
    });
    this.on('setLanguage', () => {
      const { hasNoHome } = this;
      this.noNetwork = MessageCatalog.t('page1_txt1');
      this.setState({ locale: MessageCatalog.locale, ...(hasNoHome && { useName: this.noNetwork }) });
    });
    this.hub.listen();
  }

  /** `isOpening`: a new account's first home opens automatically. */
  private awaitTiles(isOpening = false): void {
    const isWaiting = isOpening || isMember() && !isUnset(AppGlobals.UUID) && !(readHome('homeGroup') && readHome('homeScene'));
    this.setState({ awaitsScenes: isWaiting, awaitsShortcuts: isWaiting });
    if (!isWaiting) return;
    this.after('tiles', isOpening ? OPENING_MS : WAITING_MS, () => {
      // No home opens before the user has answered.
      if (isOpening && awaitsPersonalVersion()) this.awaitTiles(true);
      else this.setState({ awaitsScenes: false, awaitsShortcuts: false });
    });
  }

  /** True while the title says that there is no network. */
  get hasNoHome(): boolean {
    return this.state.useName === this.noNetwork;
  }

  /** Opens a screen that may change the tiles. They are not updated until it closes, and then at once. */
  openAway(route: RouteName, params: object = {}): void {
    this.isAway = true;
    this.navigation.navigate(route, { ...params, callback: () => this.returned() });
  }

  protected override blurred(): void {
    if (this.isAway) this.isInFront = false;
  }

  protected override focused(): void {
    this.returned();
  }

  /** Called by the screen's callback, and when this tab gets the focus again. */
  private returned(): void {
    if (!this.isAway) return;
    this.isAway = false;
    this.isInFront = true;
    if (isDemo()) MeshUtil.getAllDevices('Page1');
    else this.showShortcuts();
  }

  showShortcuts(units = MeshUtil.initAllDevices()): void {
    if (!this.isInFront) return;
    if (isDemo()) DemoDataUtil.initQuickDemo(units);
    else if (isVisitor()) VisiterDataUtil.initQuickVisiter(units);
    else void QuickSceneUtil.showShortcuts(units);
  }

  showScenes(): void {
    if (isDemo()) DemoDataUtil.initSceneDemo();
    else if (isVisitor()) VisiterDataUtil.initPage1SceneVisiter();
    else void QuickSceneUtil.showStoredScenes();
  }

  /** Pull to refresh: reads the home's lists again. */
  async refresh(): Promise<void> {
    this.setState({ isRefreshing: true });
    this.after('refresh', REFRESH_MS, () => this.setState({ isRefreshing: false }));
    const { UUID } = AppGlobals;
    if (!isMember()) return;
    this.showScenes();
    await ServerUtil.refreshLists();
    if (AppGlobals.UUID === UUID) void QuickSceneUtil.showShortcuts();
  }

  geolocationInit(): void {
    void findPosition().then(found => {
      if (!found || !this.isMounted) return;
      const { longitude, latitude } = found;
      Object.assign(AppGlobals, { LONGITUDE: longitude, LATITUDE: latitude });
      this.setState({ place: `${longitude},${latitude}` });
    });
  }

  /** Replaces whatever dialog is open. Until a user has answered the one about the personal version, no other opens. */
  showModal(dialog: HomeDialog): void {
    if (awaitsPersonalVersion() && dialog !== 'personalVersion') return;
    // A running batch configuration keeps its counts.
    if (dialog !== 'homes' && !isAddingAll()) this.setState({ configNum: 0, allConfigNum: 0 });
    this.setState({ dialog });
    this.cancel('connecting');
    if (dialog !== 'connecting') return;
    if (this.hasNoHome) this.awaitTiles(true);
    this.after('connecting', CONNECTING_MS, () => {
      this.onRequestClose();
      if (!isWithoutDevices()) refuse('toast5');
    });
  }

  onRequestClose(): void {
    const { dialog } = this.state;
    if (dialog === 'batch' || (dialog === 'personalVersion' && awaitsPersonalVersion())) return;
    this.cancel('connecting');
    this.setState({ dialog: undefined });
    // No home has opened, so no tiles will arrive.
    if (dialog === 'connecting' && this.hasNoHome) this.awaitTiles();
    // The account's first home may not have opened yet.
    if (dialog === 'personalVersion' && opensFirstHome(homeOpening(this.params.tag))) this.awaitTiles(true);
  }

  onRequestCloseAddAll(): void {
    if (this.state.dialog === 'batch') this.setState({ dialog: undefined });
  }
}
