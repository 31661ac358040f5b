import { MqttClientUtil, LogUtil } from '../../../cloud/MqttClientUtil';
import { OtaUtil } from '../../../commands/firmware/OtaUtil';
import { AppGlobals, noCurrentHome } from '../../../core/AppGlobals';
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
import { HomeTransports } from '../../../home/transports/HomeTransports';
import { closeHome } from '../../../home/transports/leaveAccount';
import { MultiMqttClientUtil } from '../../../home/transports/MultiMqttClientUtil';
import { hasSession, screenAfterStart } from '../../../home/transports/opening';
import { saveDemo } from '../../../home/transports/virtualHome';
import { becomeVisitor } from '../../../home/transports/visit';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { isIos } from '../../../platform/os';
import { AppUpgrade } from './AppUpgrade';
import { Consent } from './Consent';
import { Foreground } from './Foreground';
import { LoginFlow } from './LoginFlow';
import { Permissions } from './Permissions';

export type WelcomeDialog = 'localLogin' | 'bluetoothOff' | 'homekitRefused' | 'homekitTip' | 'permissions';

export interface WelcomeState {
  isSplash: boolean;
  /** The next screen is opening. The splash stays, as the log-in options would otherwise flash up. */
  isLeaving: boolean;
  /** The privacy consent is pending. */
  isFirst: boolean;
  /** A newer version of the app is on offer. */
  isUpdate: boolean;
  dialog?: WelcomeDialog;
  /** Renders everything again after a change of theme or language. */
  look: number;
}

/** A busy phone takes longer for a slide than the 300 ms it should last. */
const SLIDE_MS = 1000;
const LONGEST_SPLASH_MS = 3000;

/** The start screen. It stays below all other screens while the app runs, and so maintains the transports to the home. */
export class Welcome extends Screen<WelcomeState> {
  state: WelcomeState = { isSplash: true, isLeaving: false, isFirst: isUnset(ConfigStore.getValue('firstUsing')), isUpdate: false, look: 0 };

  /** The start is over: late answers to its requests no longer open a screen. */
  hasLeftStart = false;

  readonly login = new LoginFlow(this);
  readonly transports = new HomeTransports(this);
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

    // Requests that the user is waiting for come first.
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
      ...noCurrentHome(), UUID: storedText('homeUid'), MESH_ID: storedText('using'),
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
    this.addCleanup(QxBleApi.on('version', version => this.upgrade.versionKnown(version)));
    this.addCleanup(QxBleApi.on('bluetoothState', state => this.adapterState(state)));
    this.transports.listen();
    this.permissions.listen();
  }

  adapterState(state: string): void {
    if (state === 'on' && this.state.dialog === 'bluetoothOff') this.closeDialog();
    this.transports.phone.adapterState(state);
  }

  /** Ends the splash and opens the next screen; the last call decides when. The default is the longest wait for the cloud. */
  goOn(delayMs = LONGEST_SPLASH_MS): void {
    if (screenAfterStart() === 'Main') drawHomeAhead(this);
    this.after('next', delayMs, () => this.leave());
  }

  /** Does nothing while an upgrade is offered: the user must answer first. */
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

  /** Shows the splash until the next screen covers this one. */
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
      // After an interrupted log-in, the account's role and homes are unknown. After a switch to Apple Home, the homes have been left.
      const isNowhere = !AppGlobals.AUTHORITY && !AppGlobals.UUID;
      if (this.hasLeftStart && (isNowhere || isUnset(ConfigStore.getValue('customer')))) this.login.restart();
      else this.comeBack();
    }
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
  }

  /** A user with an account doesn't stay on this screen. */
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

  /** Returns to the log-in, once for each expired session. */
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
    // An unreachable service doesn't end the session.
    if (error !== 1) AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_IN;
    if (error !== 1 || customer === AppGlobals.USER || isProvider(customer)) return;
    if (this.isFocused) this.login.startFromCache();
    else this.askAgain();
  }

  /** Checks whether the account's services are unreachable too. Until then, the session stays valid. */
  private brokerLost(): void {
    const customer = ConfigStore.getValue('customer');
    const isAsked = !isUnset(customer) && customer !== AppGlobals.VISITER && customer !== AppGlobals.USER && !isProvider(customer);
    if (isAsked && !session.hasExpired && !this.isFocused) this.askAgain();
  }

  /** Failures are more frequent than retries, and must not postpone them. */
  private askAgain(): void {
    if (!this.isPending('repeatLogin')) this.login.repeat();
  }

  redraw(): void {
    this.setState({ look: this.state.look + 1 });
  }

  closeDialog(): void {
    const { dialog } = this.state;
    this.setState({ dialog: undefined });
    // The explanation of the permissions has replaced the message about Bluetooth.
    if (dialog === 'permissions' && RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
  }

  // the log-in options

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
