import { ScrollView, StyleSheet, View } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { Card } from '../../../components/Card';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LoadFaultDialog } from '../../../components/LoadFaultDialog';
import { look } from '../../../components/look';
import { NavBar } from '../../../components/NavBar';
import { Section } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { entriesOf } from './entries';
import { MineTab, type MineTabState } from './MineTab';

interface Props {
  screen: MineTab;
  state: MineTabState;
}

function MineTabView({ screen: page, state }: Props) {
  const t = MessageCatalog.t;
  const account = state.phone || t('no_login');
  return (
    <View style={styles.fill}>
      <NavBar title={t('page5_txt1')} onTitlePress={AppGlobals.IS_THEME_IMAGE_LOCAL ? () => page.tapTitle() : undefined} />
      <ScrollView contentContainerStyle={styles.content}>
        <Card>
          <Touchable role="button" name={account} onPress={() => page.openAccount()} style={styles.account}>
            <Icon name="ME_ICON_USER" size={44} />
            <Text numberOfLines={2} style={[styles.name, account.length > LONG_NAME && styles.longName]}>{account}</Text>
            <Icon name="ARROW_ICON_RIGHT" size={14} />
          </Touchable>
        </Card>
        {entriesOf(page, state).map(block => (
          <Section key={block[0].title}>
            {block.map(({ title, icon, hasNews, news, onPress }) => (
              <ListRow
                key={title}
                title={t(title)}
                value={hasNews && news ? t(news) : undefined}
                icon={<Icon name={icon} size={22} />}
                hasNews={hasNews}
                onPress={onPress}
              />
            ))}
          </Section>
        ))}
      </ScrollView>
      <Dialogs screen={page} state={state} />
    </View>
  );
}

function Dialogs({ screen: page, state: { dialog, fault, logNumber } }: Props) {
  const t = MessageCatalog.t;
  const close = () => page.closeDialog();
  if (dialog === 'localLogin') {
    return (
      <ActionSheet
        title={t('local_login')}
        onClose={close}
        actions={[
          { name: t('scan_it'), onPress: () => page.open('ScanQR', { tag: 'Page5' }) },
          { name: t('login_local'), onPress: () => page.open('NetManagement', { tag: 'Page5' }) },
        ]}
      />
    );
  }
  if (dialog === 'logNumber') {
    return (
      <Dialog closesOutside onClose={close} buttons={[]}>
        <Touchable role="button" name={String(logNumber)} onPress={close}>
          <Text style={styles.logNumber}>{String(logNumber).split('').map(digit => `${digit} `)}</Text>
        </Touchable>
      </Dialog>
    );
  }
  if (dialog === 'loadFault' && fault) return <LoadFaultDialog roomName={fault.hardRoomName} deviceName={fault.hardName} onClose={close} onConfirm={() => page.followFault()} />;
  return null;
}

export default screen(MineTab, MineTabView);

/** Longer names get a smaller font, as a narrow phone would truncate them. */
const LONG_NAME = 16;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { paddingBottom: 20 },
  account: { minHeight: 84, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 14 },
  name: { flex: 1, minWidth: 0, fontSize: look.title, fontWeight: '600' },
  longName: { fontSize: look.text },
  logNumber: { paddingVertical: 12, fontSize: 44, fontWeight: '600', textAlign: 'center' },
});
