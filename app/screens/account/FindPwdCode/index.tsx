import { requestCode } from '../../../cloud/services/captcha';
import { Button } from '../../../components/Button';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen } from '../../../core/Screen';
import { AccountForm, LabelledField, SendCode } from '../AccountForm';
import { startCountdown } from '../CodeCountdown';

interface State {
  code: string;
  secondsLeft?: number;
  /** A code was asked for on this screen. */
  isGetCode: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    FindPwdCode: { phone: string };
  }
}

class FindPwdCode extends Screen<State, { phone: string }> {
  state: State = { code: '', isGetCode: false };

  sendCode(): void {
    startCountdown(this);
    this.setState({ isGetCode: true });
    void requestCode(this.params.phone);
  }

  next(): void {
    const { code, isGetCode } = this.state;
    if (!code) return toastShort(MessageCatalog.t('get_code_tips3'));
    if (AppGlobals.IS_THEME_IMAGE_LOCAL && !isGetCode) return toastShort(MessageCatalog.t('find_pwd_tips4'));
    this.navigation.navigate('FindPwd', { phone: this.params.phone, code });
  }
}

function FindPwdCodeView({ screen: page, state }: { screen: FindPwdCode; state: State }) {
  const t = MessageCatalog.t;
  return (
    <AccountForm title={t('find_password')} heading={t('find_pwd_tips3')} hint={t('find_pwd_tips4')}>
      <LabelledField
        label={t('code')} value={state.code} placeholder={t('code')} keyboardType="number-pad" maxLength={6} onChangeText={code => page.setState({ code })}
        onSubmit={() => page.next()}
        right={<SendCode secondsLeft={state.secondsLeft} onPress={() => page.sendCode()} />}
      />
      <Button title={t('next_step')} onPress={() => page.next()} />
    </AccountForm>
  );
}

export default screen(FindPwdCode, FindPwdCodeView);
