import { ScrollView, StyleSheet, View } from 'react-native';
import { Dialog } from '../../../components/Dialog';
import { Icon, type IconName } from '../../../components/Icon';
import { LoadFaultDialog } from '../../../components/LoadFaultDialog';
import { Text } from '../../../components/Text';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { RoomPicker } from '../../tabs/RoomPicker';
import type { RoomTabState } from '../../tabs/RoomTab';
import { MenuDialogs } from '../tiles/MenuDialogs';
import type { LightsTab } from './LightsTab';

/** The tab's dialogs, one at a time. */
export function Dialogs({ page, state }: { page: LightsTab; state: RoomTabState }) {
  const close = () => page.closeDialog();
  switch (state.dialog) {
    case 'rooms':
      return <RoomPicker page={page} state={state} />;
    case 'loadFault': {
      const { fault } = page.faultAlerts;
      return fault && <LoadFaultDialog roomName={fault.hardRoomName} deviceName={fault.hardName} onClose={close} onConfirm={() => page.faultAlerts.follow()} />;
    }
    case 'help':
      return <Help onClose={close} />;
    default:
      return <MenuDialogs page={page} dialog={state.dialog} />;
  }
}

const helpRows: [IconName | undefined, MessageKey][] = [
  ['ADD_ICON', 'page2_tips1'], ['SET_ICON_MORE', 'page2_tips2'], ['LAMP_ON_RGB', 'page2_tips3'], ['CONTROL_LAMP_ICON_RGB', 'page2_tips4'], [undefined, 'page2_tips5'],
];

/** A tap anywhere closes it. */
function Help({ onClose }: { onClose: () => void }) {
  return (
    <Dialog title={MessageCatalog.t('page5_txt4')} closesOutside onClose={onClose} buttons={[{ name: MessageCatalog.t('close'), onPress: onClose }]}>
      <ScrollView>
        {helpRows.map(([icon, text]) => (
          <View key={text} style={styles.help}>
            <View style={styles.helpIcon}>{icon && <Icon name={icon} size={22} />}</View>
            <Text style={styles.helpText}>{MessageCatalog.t(text)}</Text>
          </View>
        ))}
      </ScrollView>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  help: { flexDirection: 'row', alignItems: 'center', paddingVertical: 8, gap: 12 },
  helpIcon: { width: 26, alignItems: 'center' },
  helpText: { flex: 1 },
});
