import { accountRequests } from '../../../cloud/account/accountRequests';
import { noteHomes } from '../../../cloud/HttpUtil/home';
import type { Outcome } from '../../../cloud/HttpUtil/outcome';
import { AppGlobals } from '../../../core/AppGlobals';
import { isProvider, LoginStatus } from '../../../core/conditions';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { askHomeGateway } from '../../../home/data/ServerUtil/gateways';
import { leaveAccount } from '../../../home/transports/leaveAccount';
import { screenOfAccount } from '../../../home/transports/opening';
import { adoptStoredHome, enterHome, findHomeGateway } from '../../../home/transports/storedHome';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { BusyTip, hideBusy, isBusy, showBusy } from '../busy';
import { maskedAccount } from '../maskedAccount';

/** Goes on as the stored account, without a password. */
export class ReLogin extends Screen<{ account: string }> {
  state = { account: maskedAccount(String(ConfigStore.getValue('phone'))) };

  async goOn(): Promise<void> {
    if (isBusy(this)) return;
    showBusy(this, BusyTip.LOGGING_IN);
    Object.assign(AppGlobals, { LOGIN_STATUS: LoginStatus.LOGGED_IN, MESH_DEMO: 0 });
    ConfigStore.putValue('result', '0');
    const kind = await this.role();
    // The user may have left the page before the answer arrived.
    if (!this.isMounted) return;
    if (!kind.ok) return this.stop(kind.error);
    const list = await accountRequests.homeList(true);
    if (!this.isMounted) return;
    if (!list.ok) return this.stop(list.error);
    const role = kind.reply;
    noteHomes(list.reply);
    AppGlobals.AUTHORITY = role;
    if (isProvider(role)) {
      ConfigStore.putValue('using', '0');
      if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
    } else if (adoptStoredHome()) {
      const opening = findHomeGateway(AppGlobals.UUID, askHomeGateway(AppGlobals.UUID));
      void enterHome(AppGlobals.UUID);
      await opening;
    }
    if (this.isMounted) this.replaceBy(screenOfAccount());
  }

  private stop(message: string): void {
    hideBusy(this);
    toastShort(message);
  }

  /** A stored visitor role comes from a shared home and isn't the account's role. */
  private async role(): Promise<Outcome<string>> {
    const stored = ConfigStore.getValue('customer');
    if (!isUnset(stored) && stored !== AppGlobals.VISITER) return { ok: true, reply: stored };
    const kind = await accountRequests.customerType();
    if (kind.ok) ConfigStore.putValue('customer', kind.reply);
    return kind;
  }

  useOtherAccount(): void {
    leaveAccount();
    this.replaceBy('Login');
  }

  private replaceBy(route: RouteName): void {
    hideBusy(this);
    this.navigation.goBack();
    this.navigation.navigate(route);
  }
}
