import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { look } from '../../../components/look';
import { Text } from '../../../components/Text';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { AccountForm } from '../AccountForm';
import { ReLogin } from './ReLogin';

function ReLoginView({ screen: page, state }: { screen: ReLogin; state: ReLogin['state'] }) {
  const t = MessageCatalog.t;
  return (
    <AccountForm title={t('login')}>
      <View style={styles.account}>
        <Text numberOfLines={1} style={styles.name}>{state.account}</Text>
        <Text style={styles.hint}>{t('current_account')}</Text>
      </View>
      <Button title={t('current_account_login')} onPress={() => void page.goOn()} />
      <Button kind="plain" title={t('other_account_login')} onPress={() => page.useOtherAccount()} />
    </AccountForm>
  );
}

export default screen(ReLogin, ReLoginView);

const styles = StyleSheet.create({
  account: { alignItems: 'center', paddingVertical: 16, gap: 6 },
  name: { fontSize: 20, fontWeight: '600' },
  hint: { color: look.faint },
});
