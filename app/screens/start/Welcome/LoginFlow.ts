import { accountRequests } from '../../../cloud/account/accountRequests';
import { getLoginAuthority, noteHomes } from '../../../cloud/HttpUtil/home';
import { AppGlobals } from '../../../core/AppGlobals';
import { isProvider, isVisitor, LoginStatus, sameHomeCheck, sameMeshCheck } from '../../../core/conditions';
import { ConfigStore, isUnset, readJson, storedText } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { pause } from '../../../core/pause';
import { sameSessionCheck } from '../../../core/session';
import { withTimeout } from '../../../core/withTimeout';
import { askHomeGateway } from '../../../home/data/ServerUtil/gateways';
import { getAllMeshInfo } from '../../../home/data/ServerUtil/homes';
import { getMeshUid, loadHomeScenes, refreshLists } from '../../../home/data/ServerUtil/lists';
import { showShortcuts } from '../../../home/lists/QuickSceneUtil/quickList';
import { loadAreas } from '../../../home/lists/RoomDataUtil/rooms';
import { closeHome, loseHome } from '../../../home/transports/leaveAccount';
import { hasSession } from '../../../home/transports/opening';
import { adoptStoredHome, enterHome, findHomeGateway, forgetStoredHome, hasStoredHome, joinStoredMesh } from '../../../home/transports/storedHome';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import type { Welcome } from './Welcome';

const RETRY_MS = 10_000;
/** Time for the phone to join the mesh by itself, before the gateway is used. */
const JOIN_MS = 1000;
const LONGEST_SPLASH_MS = 5000;
/** Timeout for the account's homes, before the stored one is joined. */
const QUICK_MS = 500;

/** Leads from the stored session into the home's mesh: online, or with the data stored on the phone. */
export class LoginFlow {
  constructor(private readonly page: Welcome) {}

  async start(phone: string): Promise<void> {
    Object.assign(AppGlobals, { JOIN_MESH: 0, LOGIN_STATUS: LoginStatus.LOGGED_IN, MESH_DEMO: 0 });
    ConfigStore.putValue('result', '0');
    const stored = ConfigStore.getValue('customer');
    if (!isUnset(stored) && stored !== AppGlobals.VISITER) return this.getHomeList(String(stored));
    const [isSameMesh, isSameSession] = [sameMeshCheck(), sameSessionCheck()];
    return this.findAccountType(phone, () => isSameMesh() && isSameSession());
  }

  /** After a visit, the phone doesn't know the type of the account itself. On a slow network, the home tab opens before the answer. */
  private async findAccountType(phone: string, isCurrent: () => boolean): Promise<void> {
    const kind = await accountRequests.customerType();
    if (!isCurrent() || (!kind.ok && kind.reason === 'expired')) return;
    if (!kind.ok) return this.page.after('repeatLogin', RETRY_MS, () => isCurrent() && void this.findAccountType(phone, isCurrent));
    ConfigStore.putValue('phone', phone);
    ConfigStore.putValue('customer', kind.reply);
    // A role that is already known for the stored home stays.
    if (isVisitor() || isProvider(kind.reply)) AppGlobals.AUTHORITY = kind.reply;
    if (!this.page.hasLeftStart || !isProvider()) return this.getHomeList(kind.reply);
    // Providers choose whose home to open, and not on the home tab.
    closeHome();
    forgetStoredHome();
    this.page.navigation.popToTop();
    this.page.open('LoginNoHome');
  }

  /** Logs in again with the stored session, if there is one. */
  restart(): void {
    if (!hasSession()) return;
    this.page.keepSplash(LONGEST_SPLASH_MS);
    void this.start(storedText('phone'));
    this.page.comeBack();
  }

  private async getHomeList(accountType: string): Promise<void> {
    // Requests the gateway without waiting for the list of homes, as the stored home is usually still in it.
    const home = storedText('homeUid');
    const gateway = hasStoredHome() && !isProvider(accountType) ? { home, asked: askHomeGateway(home) } : undefined;
    let isSameHome = sameHomeCheck();
    const asked = accountRequests.homeList(true);
    const isEntered = !(await withTimeout(QUICK_MS, asked)) && !!gateway && !this.page.hasLeftStart && this.enterEarly(gateway.asked);
    if (isEntered) isSameHome = sameHomeCheck();
    const list = await asked;
    if (!list.ok) return;
    const homes = list.reply;
    if (isEntered || this.page.hasLeftStart) {
      if (isSameHome()) this.page.transports.takeHomes(homes);
      return void (isEntered && getAllMeshInfo(homes, 0, []));
    }
    const storedName = readJson('homeList')?.find(({ uuid }) => uuid === home)?.name;
    noteHomes(homes);
    AppGlobals.AUTHORITY = accountType;
    if (!isProvider(accountType) || RemoteUtil.IS_PROVIDER_REMOTE) {
      void this.openHome(storedName, gateway);
      await pause(0);
      void getAllMeshInfo(homes, 0, []);
      return;
    }
    forgetStoredHome();
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
    this.page.goOn(1000);
  }

  /** On a slow network, joins the stored home before the list of homes arrives, so that its lamps are reached when the home tab opens. */
  private enterEarly(gateway: ReturnType<typeof askHomeGateway>): boolean {
    AppGlobals.HOME_LIST = readJson('homeList') ?? [];
    if (!adoptStoredHome()) return false;
    void findHomeGateway(AppGlobals.UUID, gateway);
    void enterHome(AppGlobals.UUID);
    return true;
  }

  private async openHome(storedName = '', early?: { home: string; asked: ReturnType<typeof askHomeGateway> }): Promise<void> {
    if (adoptStoredHome()) {
      // The home opens after this answer, which may already be there. All other requests for the home come later.
      const opening = findHomeGateway(AppGlobals.UUID, early?.home === AppGlobals.UUID ? early.asked : undefined).then(() => this.openMain());
      await pause(0);
      void enterHome(AppGlobals.UUID);
      return opening;
    } else if (hasStoredHome()) {
      loseHome();
      AppGlobals.LOST_HOME = storedName;
    }
    this.openMain();
  }

  private openMain(): void {
    if (!this.page.hasLeftStart) this.page.goOn(2000);
  }

  /** Without the cloud, joins the mesh with the stored list of homes. */
  startFromCache(): void {
    if (!this.joinRemembered()) return;
    this.page.goOn(0);
    this.repeat();
  }

  /** The account's homes are not loaded yet, which doesn't mean that there are none. Providers choose from the stored list. */
  enterRemembered(): void {
    if (isProvider()) {
      AppGlobals.HOME_LIST = readJson('homeList') ?? [];
      forgetStoredHome();
      this.repeat();
    } else if (this.joinRemembered()) {
      void findHomeGateway(AppGlobals.UUID);
    }
  }

  private joinRemembered(): boolean {
    AppGlobals.HOME_LIST = readJson('homeList') ?? AppGlobals.HOME_LIST;
    if (!adoptStoredHome()) return false;
    // The account's list may be loaded, and only another service has failed.
    if (!AppGlobals.HOME_MESH_LIST.length) joinStoredMesh();
    return true;
  }

  /** Asks for the home list every 10 s until the cloud answers. */
  repeat(): void {
    this.page.after('repeatLogin', RETRY_MS, () => {
      this.repeat();
      void this.retry();
    });
  }

  private async retry(): Promise<void> {
    const isSameHome = sameHomeCheck();
    const homes = await accountRequests.homeList();
    if (!homes.ok || !isSameHome()) return;
    this.page.cancel('repeatLogin');
    events.emit('network_error', 0);
    if (!this.page.transports.takeHomes(homes.reply)) return;
    void this.reloadHome();
    if (AppGlobals.JOIN_MESH === 1) this.page.transports.phone.replaceIfOff();
    else void this.page.transports.gateway.bleToRemote(JOIN_MS);
  }

  private async reloadHome(): Promise<void> {
    const home = AppGlobals.UUID;
    void getLoginAuthority();
    void loadHomeScenes();
    void loadAreas();
    await Promise.all([refreshLists(), getMeshUid()]);
    if (AppGlobals.UUID === home) void showShortcuts();
  }
}
