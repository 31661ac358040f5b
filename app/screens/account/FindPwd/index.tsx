import { accountError, accountRequests, SHORTEST_PASSWORD } from '../../../cloud/account/accountRequests';
import { Button } from '../../../components/Button';
import { AppGlobals } from '../../../core/AppGlobals';
import { isLoggedIn } from '../../../core/conditions';
import { ConfigStore } from '../../../core/ConfigStore';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen } from '../../../core/Screen';
import { sameSessionCheck } from '../../../core/session';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { AccountForm, LabelledField } from '../AccountForm';
import { leaveToLogin } from '../leaveToLogin';

interface State {
  password: string;
  nextPassword: string;
  /** The server has not answered yet. */
  isSaving: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    FindPwd: { phone: string; code: string };
  }
}

export class FindPwd extends Screen<State, { phone: string; code: string }> {
  state: State = { password: '', nextPassword: '', isSaving: false };

  async submit(): Promise<void> {
    const { password, nextPassword } = this.state;
    // A code counts once: a second request would only be refused.
    if (this.state.isSaving) return;
    if (password.length < SHORTEST_PASSWORD) return toastShort(MessageCatalog.t('input_pwd_tips1'));
    if (password !== nextPassword) return toastShort(MessageCatalog.t('please_input_pwd'));
    this.setState({ isSaving: true });
    const isSameSession = sameSessionCheck();
    const error = await accountRequests.resetPassword(this.params.phone, this.params.code, password);
    this.setState({ isSaving: false });
    // The user has already logged in again.
    if (!isSameSession()) return;
    if (error !== undefined) return toastShort(accountError(error));
    toastShort(MessageCatalog.t('find_pwd_tips8'));
    // The session of the old password is over.
    if (isLoggedIn()) return leaveToLogin(this.navigation);
    ConfigStore.putValue('phone', '0');
    ConfigStore.putValue('password', '0');
    if (AppGlobals.JOIN_MESH === 1) QxBleApi.exitNet();
    this.navigation.navigate('Login');
  }
}

function FindPwdView({ screen: page, state }: { screen: FindPwd; state: State }) {
  const t = MessageCatalog.t;
  return (
    <AccountForm title={t('find_password')} heading={t('find_pwd_tips5')} hint={t('find_pwd_tips6')}>
      <LabelledField label={t('password')} value={state.password} placeholder={t('please_input_pwd')} secret autoComplete="new-password" onChangeText={password => page.setState({ password })} />
      <LabelledField
        label={t('find_pwd_tips7')} value={state.nextPassword} placeholder={t('please_input_pwd')} secret autoComplete="new-password"
        onChangeText={nextPassword => page.setState({ nextPassword })} onSubmit={() => void page.submit()}
      />
      <Button title={t('modal_txt2')} isBusy={state.isSaving} onPress={() => void page.submit()} />
    </AccountForm>
  );
}

export default screen(FindPwd, FindPwdView);
