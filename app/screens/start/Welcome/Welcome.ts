import { MqttClientUtil, LogUtil } from '../../../cloud/MqttClientUtil';
import { OtaUtil } from '../../../commands/firmware/OtaUtil';
import { AppGlobals, nowhere } from '../../../core/AppGlobals';
import { AppUpdateState } from '../../../core/AppUpdateState';
import { isDemo, isLoggedIn, isProvider, isVisitor, LoginStatus } from '../../../core/conditions';
import { ConfigStore, isUnset, storedText } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { Loading } from '../../../core/feedback';
import { HomeKitModel } from '../../../core/homeKitModel';
import { applyLanguage } from '../../../core/language';
import { forgetHome } from '../../../core/lifetimes';
import { drawHomeAhead } from '../../../core/loadHomeAhead';
import { LoadingKind } from '../../../core/LoadingKind';
import { RequestPermissionUtil } from '../../../core/permissions';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { session } from '../../../core/session';
import { acceptTheme, openTheme, themeReply } from '../../../core/theme';
import { HttpUtil } from '../../../home/HttpUtil';
import { HomeRoads } from '../../../home/roads/HomeRoads';
import { closeHome } from '../../../home/roads/leaveAccount';
import { MultiMqttClientUtil } from '../../../home/roads/MultiMqttClientUtil';
import { hasSession, screenAfterStart } from '../../../home/roads/opening';
import { saveDemo } from '../../../home/roads/virtualHome';
import { becomeVisitor } from '../../../home/roads/visit';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../../mesh/road/GatewayAppProtocol';
import { RemoteUtil } from '../../../mesh/road/RemoteUtil';
import { isIos } from '../../../platform/os';
import { AppUpgrade } from './AppUpgrade';
import { Consent } from './Consent';
import { Foreground } from './Foreground';
import { LoginRoad } from './LoginRoad';
import { Permissions } from './Permissions';

export type WelcomeDialog = 'localLogin' | 'bluetoothOff' | 'homekitRefused' | 'homekitTip' | 'permissions';

export interface WelcomeState {
  isSplash: boolean;
  /** The next screen is on its way: the splash stays, where otherwise the ways in would flash up. */
  isLeaving: boolean;
  /** The privacy consent is pending. */
  isFirst: boolean;
  /** A newer version of the app is on offer. */
  isUpdate: boolean;
  dialog?: WelcomeDialog;
  /** Draws everything again after a change of theme or language. */
  look: number;
}

/** A busy phone takes longer for a slide than the 300 ms it should last. */
const SLIDE_MS = 1000;
const LONGEST_SPLASH_MS = 3000;

/** The start screen. It lies below every other screen for as long as the app runs, and so keeps the roads to the home. */
export class Welcome extends Screen<WelcomeState> {
  state: WelcomeState = { isSplash: true, isLeaving: false, isFirst: isUnset(ConfigStore.getValue('firstUsing')), isUpdate: false, look: 0 };

  /** The start is over: what its requests still answer no longer leads anywhere. */
  hasLeftStart = false;

  readonly login = new LoginRoad(this);
  readonly roads = new HomeRoads(this);
  readonly consent = new Consent(this);
  readonly upgrade = new AppUpgrade(this);
  readonly permissions = new Permissions(this);
  private readonly foreground = new Foreground(this);

  constructor(...given: ConstructorParameters<typeof Screen<WelcomeState>>) {
    super(...given);
    QxBleApi.qxBleInit();
    const themeAddress = openTheme();
    if (themeAddress) {
      void HttpUtil.newGet(themeAddress, themeReply).then(outcome => {
        if (outcome.ok && acceptTheme(outcome.reply)) this.redraw();
      });
    }
  }

  protected override mounted(): void {
    session.begin();
    HomeKitModel.IS_HOME_KIT_MODEL = false;
    LogUtil.setMqttUpdateLog(false);
    this.resetRunTime();
    this.listen();

    // What the person waits for is asked first.
    const phone = ConfigStore.getValue('phone');
    const isKnown = !isUnset(phone);
    if (isKnown && isProvider(ConfigStore.getValue('customer'))) Object.assign(AppGlobals, { UUID: '', MESH_ID: '' });
    if (hasSession()) void this.login.start(String(phone));
    this.goOn();
    this.consent.userAgree();
    if (isKnown) MqttClientUtil.mqttStart();
    applyLanguage(ConfigStore.getValue('language'));
    this.redraw();
    RequestPermissionUtil.REQUEST_PERMISSION = true;
    this.foreground.listen();

    QxBleApi.getVersion();
    OtaUtil.registerMeshDataChannel();
    QxBleApi.setlibClearList(false);
    QxBleApi.attrbutesManagementEnable(true);
    if (isIos) QxBleApi.qxRCTReady();
  }

  private resetRunTime(): void {
    AppUpdateState.APP_CURRENT_VERSION = '';
    forgetHome();
    Object.assign(AppGlobals, {
      ...nowhere(), UUID: storedText('homeUid'), MESH_ID: storedText('using'),
      LOADING_TYPE: LoadingKind.NONE, HOME_LIST: [], LOGIN_STATUS: LoginStatus.LOGGED_OUT,
    } satisfies Partial<typeof AppGlobals>);
    GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
    RemoteUtil.IS_PROVIDER_REMOTE = false;
  }

  private listen(): void {
    this.on('token_out_time', () => this.sessionExpired());
    this.on('network_error', error => this.reachability(error));
    this.on('broker_lost', () => this.brokerLost());
    this.on('ble_modal', () => {
      const isRemoteOnly = isVisitor() || (isProvider() && !RemoteUtil.IS_PROVIDER_REMOTE);
      if (isRemoteOnly) this.setState({ dialog: 'bluetoothOff' });
    });
    this.endWith(QxBleApi.on('version', version => this.upgrade.versionKnown(version)));
    this.endWith(QxBleApi.on('bluetoothState', state => this.adapterState(state)));
    this.roads.listen();
    this.permissions.listen();
  }

  adapterState(state: string): void {
    if (state === 'on' && this.state.dialog === 'bluetoothOff') this.closeDialog();
    this.roads.phone.adapterState(state);
  }

  /** Ends the splash and opens what follows. There is one such timer: the last call decides when. Nobody waits longer than this for the cloud. */
  goOn(delayMs = LONGEST_SPLASH_MS): void {
    if (screenAfterStart() === 'Main') drawHomeAhead(this);
    this.after('next', delayMs, () => this.leave());
  }

  /** An offered upgrade is answered first. */
  leave(): void {
    if (this.state.isUpdate) return;
    const { isSplash, isLeaving } = this.state;
    this.setState({ isSplash: false });
    const next = screenAfterStart();
    if (!next || this.hasLeftStart) return;
    if (next !== 'Login' && !AppGlobals.HOME_LIST.length) this.login.enterRemembered();
    if (isSplash || isLeaving) this.keepSplash(SLIDE_MS);
    this.open(next);
  }

  /** Until the next screen covers this one. */
  keepSplash(longestMs: number): void {
    this.setState({ isLeaving: true });
    this.after('leaving', longestMs, () => this.setState({ isLeaving: false }));
  }

  open(route: RouteName, params?: object): void {
    this.hasLeftStart = true;
    if (route === 'Login') session.isLogInOpened = true;
    this.navigation.navigate(route, params);
  }

  protected override focused(): void {
    if (isLoggedIn()) {
      this.cancel('foreground');
      // A log-in that broke off half-way has not learnt the account's role and homes, and whoever went to Apple Home has left them.
      const isNowhere = !AppGlobals.AUTHORITY && !AppGlobals.UUID;
      if (this.hasLeftStart && (isNowhere || isUnset(ConfigStore.getValue('customer')))) this.login.restart();
      else this.comeBack();
    }
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
  }

  /** Whoever has an account does not stay here. */
  comeBack(): void {
    this.hasLeftStart = false;
    if (isProvider()) ConfigStore.putValue('using', '0');
    this.goOn();
  }

  protected override blurred(): void {
    this.setState({ isSplash: false });
  }

  /** Only the end of the app closes this screen. */
  protected override unmounted(): void {
    MultiMqttClientUtil.mqttClose();
    MqttClientUtil.mqttClose();
  }

  /** Back to the log-in, once for each session that ends. */
  private sessionExpired(): void {
    session.hasExpired = true;
    this.cancel('next');
    this.cancel('repeatLogin');
    if (isDemo() || this.state.isUpdate) return;
    AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_OUT;
    // The broker would refuse the old session again and again. The log-in connects with the new one.
    MqttClientUtil.mqttClose();
    this.hasLeftStart = true;
    this.setState({ isSplash: false });
    Loading.hidden();
    if (session.isLogInOpened || screenAfterStart() !== 'Login') return;
    this.navigation.popToTop();
    this.open('Login');
  }

  private reachability(error: number): void {
    AppGlobals.NETWORK_ERROR = error;
    const customer = ConfigStore.getValue('customer');
    if (isUnset(customer) || customer === AppGlobals.VISITER || session.hasExpired) return;
    // A service that is out of reach ends no session.
    if (error !== 1) AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_IN;
    if (error !== 1 || customer === AppGlobals.USER || isProvider(customer)) return;
    if (this.isFocused) this.login.startFromCache();
    else this.askAgain();
  }

  /** The account's services are asked whether they are gone too; until they say so, the session stands. */
  private brokerLost(): void {
    const customer = ConfigStore.getValue('customer');
    const isAsked = !isUnset(customer) && customer !== AppGlobals.VISITER && customer !== AppGlobals.USER && !isProvider(customer);
    if (isAsked && !session.hasExpired && !this.isFocused) this.askAgain();
  }

  /** Failures come more often than the retry, and do not put it off. */
  private askAgain(): void {
    if (!this.isPending('repeatLogin')) this.login.repeat();
  }

  redraw(): void {
    this.setState({ look: this.state.look + 1 });
  }

  closeDialog(): void {
    const { dialog } = this.state;
    this.setState({ dialog: undefined });
    // The notes have taken the place of the word about it.
    if (dialog === 'permissions' && RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
  }

  // the ways in

  openLocalLogin(): void {
    ConfigStore.putValue('data', '0');
    ConfigStore.putValue('using', '0');
    this.setState({ dialog: 'localLogin' });
  }

  enterAsVisitor(): void {
    this.closeDialog();
    closeHome();
    becomeVisitor();
    AppGlobals.MESH_DEMO = 0;
    this.open('Main', { tag: 'Welcome' });
  }

  enterVirtualHome(): void {
    AppGlobals.LOGIN_STATUS = LoginStatus.WITHOUT_ACCOUNT;
    saveDemo();
    this.open('Main');
  }

  openHomeKit(): void {
    this.setState({ dialog: QxBleApi.homekitAuth() === 0 ? 'homekitTip' : 'homekitRefused' });
  }
}
