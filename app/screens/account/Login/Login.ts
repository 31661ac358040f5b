import { accountError, accountRequests } from '../../../cloud/account/accountRequests';
import { getLoginAuthority, noteHomes } from '../../../cloud/HttpUtil/home';
import { MqttClientUtil } from '../../../cloud/MqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isProvider, LoginStatus } from '../../../core/conditions';
import { ConfigStore, isUnset, storedText } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { HomeKitModel } from '../../../core/homeKitModel';
import { loadHomeAhead } from '../../../core/loadHomeAhead';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { settings } from '../../../core/settings';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { leaveAccount, closeHome } from '../../../home/transports/leaveAccount';
import { screenOfAccount } from '../../../home/transports/opening';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { BusyTip, hideBusy, isBusy, showBusy } from '../busy';

export interface LoginState {
  account: string;
  password: string;
  hasConsent: boolean;
}

/** After this time the next screen covers the form, so that nobody sees its field being cleared. */
const COVERED_MS = 1000;

export class Login extends Screen<LoginState> {
  state: LoginState = { account: storedText('phone'), password: storedText('phone') && storedText('password'), hasConsent: false };

  /** The pending log-in. */
  private attempt?: { account: string; password: string };

  protected override mounted(): void {
    HomeKitModel.IS_HOME_KIT_MODEL = false;
    loadHomeAhead(this);
  }

  private missing(): MessageKey | undefined {
    const { account, password, hasConsent } = this.state;
    if (!account) return 'please_input_phone';
    if (!password) return 'please_input_pwd';
    return AppGlobals.IS_THEME_IMAGE_LOCAL && !hasConsent ? 'register_tip6' : undefined;
  }

  /** Clears the old password, as the user returns with a new one and would type it behind the old one. */
  findPassword(): void {
    this.setState({ password: '' });
    this.navigation.navigate('FindPwdPhone');
  }

  async submit(): Promise<void> {
    const missing = this.missing();
    if (missing) return toastShort(MessageCatalog.t(missing));
    if (!(await HttpUtil.getNetInfo())) return toastShort(MessageCatalog.t('check_net'));
    // A space that was copied with the account can't be seen.
    return this.login(this.state.account.trim(), this.state.password);
  }

  private async login(account: string, password: string): Promise<void> {
    if (isBusy(this)) return;
    if (isUnset(ConfigStore.getValue('apperance'))) void HttpUtil.getCidPidInfo();
    else MeshUtil.getPid();
    if (settings.reviewAccount && account.toUpperCase() === settings.reviewAccount.toUpperCase() && password === settings.reviewPassword) {
      AppGlobals.LOGIN_STATUS = LoginStatus.WITHOUT_ACCOUNT;
      MeshUtil.saveDemo();
      return this.navigation.navigate('Main');
    }
    HomeKitModel.IS_HOME_KIT_MODEL = false;
    showBusy(this, BusyTip.LOGGING_IN);
    // On a slow network, a second tap waits for the request that was already sent.
    if (this.attempt?.account === account && this.attempt.password === password) return;
    this.forgetHome();
    const attempt = (this.attempt = { account, password });
    // Ignores a late response if the user has left, or has entered another account or password.
    const isWanted = () => this.isMounted && this.attempt === attempt;
    const error = await accountRequests.logIn(account, password, () => {
      if (isWanted() && account !== storedText('phone')) leaveAccount();
      return isWanted();
    });
    if (!isWanted()) return;
    if (error !== undefined) return this.stop(accountError(error));
    this.sessionOpened(account, password);
    await this.enter(isWanted);
  }

  private forgetHome(): void {
    ConfigStore.putValue('homeUid', '0');
    ConfigStore.putValue('using', '0');
    Object.assign(AppGlobals, { UUID: '', MESH_ID: '' });
    void MeshUtil.joinMeshSyncData();
  }

  private sessionOpened(account: string, password: string): void {
    closeHome();
    MqttClientUtil.mqttStart();
    Object.assign(AppGlobals, { LOGIN_STATUS: LoginStatus.LOGGED_IN, MESH_DEMO: 0 });
    ConfigStore.putValue('phone', account);
    ConfigStore.putValue('password', password);
    ConfigStore.putValue('isGateWayServerConfig', 'true');
    ConfigStore.putValue('result', '0');
  }

  /** The role, not the number of homes, decides where the user lands. */
  private async enter(isWanted: () => boolean): Promise<void> {
    const homeList = accountRequests.homeList(true);
    const customerKind = accountRequests.customerType();
    // Otherwise the owner couldn't change anything at first: a home opens with the fewest rights while the role is unknown.
    void getLoginAuthority();
    const kind = await customerKind;
    if (!isWanted()) return;
    if (!kind.ok) return this.stop(kind.error);
    const list = await homeList;
    if (!isWanted()) return;
    if (!list.ok) return this.stop(list.error);
    const customerType = kind.reply;
    const homes = list.reply;
    AppGlobals.AUTHORITY = customerType;
    ConfigStore.putValue('customer', customerType);
    noteHomes(homes);
    this.after('covered', COVERED_MS, () => this.setState({ password: '' }));
    this.stop();
    if (!isProvider()) void ServerUtil.getAllMeshInfo(homes, 0, []);
    else if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
    this.navigation.navigate(screenOfAccount());
    void HttpUtil.getCidPidInfo();
  }

  private stop(message?: string): void {
    this.attempt = undefined;
    hideBusy(this);
    if (message) toastShort(message);
  }
}
