import { Button } from '../../../components/Button';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen } from '../../../core/Screen';
import { AccountForm, LabelledField, SendCode } from '../AccountForm';
import { startCountdown } from '../CodeCountdown';

interface State {
  account: string;
  code: string;
  password: string;
  repeated: string;
  secondsLeft?: number;
}

/** A form without a request of its own: the next step is `FindPwdPhone`, which resets a forgotten password. */
class ForgetPassword extends Screen<State> {
  state: State = { account: '', code: '', password: '', repeated: '' };
}

function ForgetPasswordView({ screen: page, state }: { screen: ForgetPassword; state: State }) {
  const t = MessageCatalog.t;
  return (
    <AccountForm title={t('find_password')}>
      <LabelledField label={t('account')} value={state.account} placeholder={t('please_input_phone')} onChangeText={account => page.setState({ account })} />
      <LabelledField
        label={t('code')} value={state.code} placeholder={t('code')} maxLength={4} onChangeText={code => page.setState({ code })}
        right={<SendCode secondsLeft={state.secondsLeft} onPress={() => startCountdown(page)} />}
      />
      <LabelledField label={t('password')} value={state.password} placeholder={t('please_input_pwd')} secret onChangeText={password => page.setState({ password })} />
      <LabelledField label={t('find_pwd_tips7')} value={state.repeated} placeholder={t('please_input_pwd')} secret onChangeText={repeated => page.setState({ repeated })} />
      <Button title={t('next_step')} onPress={() => page.navigation.navigate('FindPwdPhone')} />
    </AccountForm>
  );
}

export default screen(ForgetPassword, ForgetPasswordView);
