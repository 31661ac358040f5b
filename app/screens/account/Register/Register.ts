import { accountError, accountRequests, SHORTEST_PASSWORD } from '../../../cloud/account/accountRequests';
import { MqttClientUtil } from '../../../cloud/MqttClientUtil';
import { requestCode } from '../../../cloud/services/captcha';
import { ServerErrors } from '../../../cloud/services/ServerErrors';
import { AppGlobals } from '../../../core/AppGlobals';
import { LoginStatus } from '../../../core/conditions';
import { ConfigStore } from '../../../core/ConfigStore';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { leaveAccount } from '../../../home/transports/leaveAccount';
import { BusyTip, hideBusy, showBusy } from '../busy';
import { startCountdown } from '../CodeCountdown';

export interface RegisterState {
  account: string;
  code: string;
  password: string;
  hasConsent: boolean;
  /** Until another code may be asked for. */
  secondsLeft?: number;
  /** A request is pending. */
  isRegistering: boolean;
  /** The number has an account already. */
  isDuplicate: boolean;
}

export class Register extends Screen<RegisterState> {
  state: RegisterState = { account: '', code: '', password: '', hasConsent: false, isRegistering: false, isDuplicate: false };

  sendCode(): void {
    if (!this.state.account) return toastShort(MessageCatalog.t('please_input_phone'));
    startCountdown(this);
    void requestCode(this.state.account);
  }

  private missing(): MessageKey | undefined {
    const { account, code, password, hasConsent } = this.state;
    if (!account) return 'please_input_phone';
    if (!code) return 'get_code_tips3';
    if (password.length < SHORTEST_PASSWORD) return 'input_pwd_tips1';
    return AppGlobals.IS_THEME_IMAGE_LOCAL && !hasConsent ? 'register_tip6' : undefined;
  }

  async submit(): Promise<void> {
    const missing = this.missing();
    if (missing) return toastShort(MessageCatalog.t(missing));
    // A second request would be refused, as the account exists by then.
    if (this.state.isRegistering) return;
    this.setState({ isRegistering: true });
    showBusy(this, BusyTip.LOGGING_IN, AppGlobals.LOADING_TIME);
    await this.register();
    hideBusy(this);
    this.setState({ isRegistering: false });
  }

  private async register(): Promise<void> {
    const { account, code, password } = this.state;
    const error = await accountRequests.register(account, code, password);
    // After leaving the page, the user may have logged in with another account.
    if (!this.isMounted) return;
    if (error === undefined) {
      toastShort(MessageCatalog.t('register_tips1'));
      return this.logIn(account, password);
    }
    if (error === ServerErrors.USER_DUPLICATE) this.setState({ isDuplicate: true });
    else toastShort(accountError(error));
  }

  /** A new account starts without homes, so the data of the phone's previous account is deleted first. */
  private async logIn(account: string, password: string): Promise<void> {
    leaveAccount();
    const error = await accountRequests.logIn(account, password, () => this.isMounted);
    if (!this.isMounted) return;
    if (error !== undefined) return toastShort(accountError(error));
    MqttClientUtil.mqttStart();
    Object.assign(AppGlobals, { LOGIN_STATUS: LoginStatus.LOGGED_IN, MESH_DEMO: 0, HOME_LIST: [], AUTHORITY: AppGlobals.ADMIN });
    ConfigStore.putValue('phone', account);
    ConfigStore.putValue('customer', AppGlobals.ADMIN);
    this.navigation.popToTop();
    this.navigation.navigate('Main');
  }
}
