import { Button } from '../../../components/Button';
import { TextField } from '../../../components/TextField';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen } from '../../../core/Screen';
import { AccountForm } from '../AccountForm';

const MOBILE_DIGITS = 11;

class FindPwdPhone extends Screen<{ phone: string }> {
  state = { phone: '' };

  next(): void {
    const phone = this.state.phone.trim();
    // With a downloaded theme, accounts are mobile numbers only.
    const isComplete = AppGlobals.IS_THEME_IMAGE_LOCAL ? phone !== '' : phone.length === MOBILE_DIGITS;
    if (isComplete) this.navigation.navigate('FindPwdCode', { phone });
    else toastShort(MessageCatalog.t('please_input_phone'));
  }
}

function FindPwdPhoneView({ screen: page, state }: { screen: FindPwdPhone; state: FindPwdPhone['state'] }) {
  const t = MessageCatalog.t;
  return (
    <AccountForm title={t('find_password')} heading={t('find_pwd_tips1')} hint={t('find_pwd_tips2')}>
      <TextField
        name={t('account')} value={state.phone} placeholder={t('please_input_phone')} keyboardType={AppGlobals.IS_THEME_IMAGE_LOCAL ? 'default' : 'number-pad'}
        autoComplete="username" onChangeText={phone => page.setState({ phone })} onSubmit={() => page.next()}
      />
      <Button title={t('next_step')} onPress={() => page.next()} />
    </AccountForm>
  );
}

export default screen(FindPwdPhone, FindPwdPhoneView);
