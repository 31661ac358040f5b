import { accountRequests } from '../../../cloud/account/accountRequests';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { sameSessionCheck } from '../../../core/session';
import { leaveAccount } from '../../../home/transports/leaveAccount';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { ANSWER_MS, BusyTip, hideBusy, isBusy, showBusy } from '../busy';

export const CONFIRMING_CHARACTERS = 6;

interface State {
  phone: string;
  isAsking: boolean;
  /** The last characters of the account, typed to confirm. */
  typed: string;
}

/** Deletes the account on the server, then everything of it on the phone. */
export class LogoutAccount extends Screen<State> {
  state: State = { phone: isUnset(ConfigStore.getValue('phone')) ? '' : String(ConfigStore.getValue('phone')), isAsking: false, typed: '' };

  /** "Cancel" forgets what was typed; closing the dialog otherwise keeps it. */
  cancelAsking(): void {
    this.setState({ isAsking: false, typed: '' });
  }

  async confirm(): Promise<void> {
    const { typed, phone } = this.state;
    const isConfirmed = typed.length === CONFIRMING_CHARACTERS && phone.slice(-CONFIRMING_CHARACTERS) === typed;
    if (AppGlobals.IS_THEME_IMAGE_LOCAL && !isConfirmed) return toastShort(MessageCatalog.t('logout_account_tips2'));
    if (isBusy(this)) return;
    showBusy(this, BusyTip.PLEASE_WAIT, ANSWER_MS);
    const isSameSession = sameSessionCheck();
    const error = await accountRequests.deleteAccount();
    hideBusy(this);
    if (!isSameSession()) return;
    if (error !== undefined) {
      this.setState({ isAsking: false });
      return toastShort(error);
    }
    const using = String(ConfigStore.getValue('using'));
    QxBleApi.clearMeshGroupNameInfo(using);
    QxBleApi.clearFingerPrint(using);
    // Also a mesh that is still being joined.
    QxBleApi.exitNet();
    leaveAccount();
    this.navigation.popToTop();
  }
}
