import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { AccountForm, Consent, LabelledField, SendCode, TextLink } from '../AccountForm';
import { Register, type RegisterState } from './Register';

function RegisterView({ screen: page, state }: { screen: Register; state: RegisterState }) {
  const t = MessageCatalog.t;
  const close = () => page.setState({ isDuplicate: false });
  return (
    <AccountForm title={t('create_one_account')}>
      <LabelledField
        label={t('account')} value={state.account} placeholder={t('please_input_phone')} keyboardType="number-pad"
        onChangeText={account => page.setState({ account: account.trim() })}
      />
      <LabelledField
        label={t('code')} value={state.code} placeholder={t('code')} keyboardType="number-pad" maxLength={6} onChangeText={code => page.setState({ code })}
        right={<SendCode secondsLeft={state.secondsLeft} onPress={() => page.sendCode()} />}
      />
      <LabelledField
        label={t('password')} value={state.password} placeholder={t('please_input_pwd')} secret autoComplete="new-password"
        onChangeText={password => page.setState({ password })} onSubmit={() => void page.submit()}
      />
      {AppGlobals.IS_THEME_IMAGE_LOCAL && (
        <Consent checked={state.hasConsent} onPress={() => page.setState({ hasConsent: !state.hasConsent })} navigation={page.navigation} />
      )}
      <Button title={t('create_account')} isBusy={state.isRegistering} onPress={() => void page.submit()} />
      <TextLink title={`${t('has_account')} ${t('login')}`} onPress={() => page.navigation.goBack()} />
      {state.isDuplicate && (
        <Dialog onClose={close} buttons={[{ name: t('modal_txt2'), kind: 'main', onPress: close }]}>
          <Text style={{ textAlign: 'center', lineHeight: 22 }}>
            {t('register_tips2')} <Text style={{ color: theme().text.prompt }}>{t('authority_tips2')}</Text>
          </Text>
        </Dialog>
      )}
    </AccountForm>
  );
}

export default screen(Register, RegisterView);
