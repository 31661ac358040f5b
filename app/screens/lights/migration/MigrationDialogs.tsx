import { ScrollView, StyleSheet } from 'react-native';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import type { Migration } from './Migration';

const kinds: { [appearance: number]: MessageKey | undefined } = {
  [AppGlobals.APPEARANCE_MOTORIZED_SWITCH]: 'on_off',
  [AppGlobals.APPEARANCE_GENERIC_LIGHT_SOURCE]: 'bottom2',
};

export function MigrationDialogs({ migration }: { migration: Migration }) {
  const { t } = MessageCatalog;
  const { dialog, found, chosen } = useObservable(migration.state);
  const close = () => migration.close();
  switch (dialog) {
    case 'question':
      return <Dialog title={t('configuration_migration')} message={t('configuration_migration_tips1').trim()} onClose={close} onConfirm={() => migration.search()} />;
    case 'tooFar':
      return <Dialog message={t('remote_control_tips1')} onClose={close} buttons={[{ name: t('close'), onPress: close }]} />;
    case 'found':
      return (
        <Dialog title={t('modal_txt6')} onClose={close} onConfirm={() => migration.confirm()}>
          <ScrollView style={styles.list}>
            {!found.length && <Text style={styles.waiting}>{t('scan_device_by_qr_tips6')}</Text>}
            {found.map(({ btAddr, apperance }) => (
              <ListRow key={btAddr} title={btAddr} subtitle={t(kinds[apperance] ?? 'bottom3')} isSingle checked={btAddr === chosen} onPress={() => migration.choose(btAddr)} />
            ))}
          </ScrollView>
        </Dialog>
      );
    default:
      return null;
  }
}

const styles = StyleSheet.create({
  // Rows bring their own distance from the edge.
  list: { flexGrow: 0, marginHorizontal: -20 },
  waiting: { color: look.faint, textAlign: 'center', paddingVertical: 12 },
});
