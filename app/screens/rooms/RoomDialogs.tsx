import { ScrollView, StyleSheet } from 'react-native';
import { ActionSheet } from '../../components/ActionSheet';
import { Dialog } from '../../components/Dialog';
import { Icon } from '../../components/Icon';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { RoomList } from './RoomList';

/** The dialogs of a list of rooms, one at a time. */
export function RoomDialogs({ page, state: { dialog, name } }: { page: RoomList; state: RoomList['state'] }) {
  const { t } = MessageCatalog;
  const room = page.chosen?.name ?? '';
  const close = () => page.closeDialog();
  switch (dialog) {
    case 'menu':
      return (
        <ActionSheet
          title={room}
          onClose={close}
          actions={[
            { name: t('update_name'), icon: <Icon name="ICON_BIANJI" size={22} />, onPress: () => page.ask('rename') },
            { name: t('sort'), icon: <Icon name="ICON_MOVE" size={22} />, onPress: () => page.startSorting() },
            { name: t('delete'), icon: <Icon name="ICON_DELETE" size={22} />, isWarning: true, onPress: () => page.ask('delete') },
          ]}
        />
      );
    case 'add':
    case 'rename': {
      const confirm = () => void (dialog === 'add' ? page.add() : page.rename());
      return (
        <Dialog title={t('modal_txt7')} onClose={close} onConfirm={confirm}>
          <TextField name={t('modal_txt7')} placeholder={t('modal_txt7')} value={name} onChangeText={text => page.setState({ name: text })} onSubmit={confirm} autoFocus />
        </Dialog>
      );
    }
    case 'delete':
      return <Dialog title={room} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => void page.delete()} />;
    case 'inUse':
      return <Dialog message={t('modal_txt18')} onClose={close} buttons={[{ name: t('modal_txt2'), onPress: close, kind: 'main' }]} />;
    case 'help':
      return (
        <Dialog title={t('page5_txt4')} closesOutside onClose={close} buttons={[{ name: t('close'), onPress: close }]}>
          <ScrollView>
            {(['room_tips1', 'room_tips2', 'room_tips3', 'room_tips4'] as const).map(key => <Text key={key} style={styles.tip}>{t(key)}</Text>)}
          </ScrollView>
        </Dialog>
      );
    default:
      return null;
  }
}

const styles = StyleSheet.create({ tip: { paddingVertical: 8, lineHeight: 21 } });
