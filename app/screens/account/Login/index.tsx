import { Button } from '../../../components/Button';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { AccountForm, Consent, LabelledField, TextLink } from '../AccountForm';
import { Login, type LoginState } from './Login';

function LoginView({ screen: page, state }: { screen: Login; state: LoginState }) {
  const t = MessageCatalog.t;
  const isBuiltInLook = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const isFaint = !isBuiltInLook && !(state.account && state.password);
  return (
    <AccountForm title={t('login')}>
      <LabelledField
        label={t('account')} value={state.account} placeholder={t('please_input_name')} autoComplete="username"
        onChangeText={account => page.setState({ account })}
      />
      <LabelledField
        label={t('password')} value={state.password} placeholder={t('please_input_pwd')} secret autoComplete="current-password"
        onChangeText={password => page.setState({ password })} onSubmit={() => void page.submit()}
      />
      {isBuiltInLook && <Consent checked={state.hasConsent} onPress={() => page.setState({ hasConsent: !state.hasConsent })} navigation={page.navigation} />}
      <Button title={t('login')} style={isFaint && { opacity: 0.5 }} onPress={() => void page.submit()} />
      {!isBuiltInLook && <TextLink title={t('sign_up')} onPress={() => page.navigation.navigate('Register')} />}
      <TextLink title={t('forget_pwd')} onPress={() => page.findPassword()} />
    </AccountForm>
  );
}

export default screen(Login, LoginView);
