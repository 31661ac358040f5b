import { StyleSheet } from 'react-native';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { CharacterBoxes } from './CharacterBoxes';
import { CONFIRMING_CHARACTERS, LogoutAccount } from './LogoutAccount';

function LogoutAccountView({ screen: page, state }: { screen: LogoutAccount; state: LogoutAccount['state'] }) {
  const t = MessageCatalog.t;
  return (
    <Page
      title={t('account')}
      scrolls
      foot={<Button kind="warn" title={t('logout_account')} onPress={() => page.setState({ isAsking: true })} />}
    >
      <ListRow isPanel title={t('phone_number')} right={<Text style={styles.phone}>{state.phone}</Text>} />
      {state.isAsking && <Question page={page} typed={state.typed} />}
    </Page>
  );
}

function Question({ page, typed }: { page: LogoutAccount; typed: string }) {
  const t = MessageCatalog.t;
  const buttons = [
    { name: t('modal_txt3'), onPress: () => page.cancelAsking() },
    { name: t('modal_txt2'), kind: 'warn' as const, onPress: () => void page.confirm() },
  ];
  const close = () => page.setState({ isAsking: false });
  if (!AppGlobals.IS_THEME_IMAGE_LOCAL) return <Dialog title={t('logout_account_tips')} message={t('logout_account_tips1')} onClose={close} buttons={buttons} />;
  return (
    <Dialog message={t('logout_account_tips2')} closesOutside onClose={close} buttons={buttons}>
      <CharacterBoxes name={t('logout_account_tips2')} count={CONFIRMING_CHARACTERS} value={typed} onChangeText={text => page.setState({ typed: text })} />
      <Text style={styles.note}>{t('logout_account_tips3')}</Text>
    </Dialog>
  );
}

export default screen(LogoutAccount, LogoutAccountView);

const styles = StyleSheet.create({
  // Not truncated, because the user must type its last characters.
  phone: { maxWidth: 220, paddingVertical: 8, textAlign: 'right', color: look.faint },
  note: { marginTop: 12, fontSize: look.small, lineHeight: 19, color: look.faint },
});
