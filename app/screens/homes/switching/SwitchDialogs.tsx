import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { TextField } from '../../../components/TextField';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import type { HomeSwitch } from './HomeSwitch';

/** What the user is asked on the way into another home. */
export function SwitchDialogs({ homeSwitch }: { homeSwitch: HomeSwitch }) {
  const { t } = MessageCatalog;
  const { question, areas } = useObservable(homeSwitch.state);
  const cancel = () => homeSwitch.cancel();
  const byBluetooth = { name: t('connection_selection_tips3'), onPress: () => homeSwitch.ask('areas'), kind: 'main' as const };
  const retry = { name: t('system_not_found_tips2'), onPress: () => homeSwitch.retry(), kind: 'main' as const };
  switch (question) {
    case 'noWifi':
      return (
        <Dialog
          title={t('connection_selection')} message={t('connection_selection_tips1').trimEnd()} closesOutside onClose={cancel}
          buttons={[{ name: t('connection_selection_tips2'), onPress: cancel }, byBluetooth]}
        />
      );
    case 'areas':
      return (
        <Dialog title={t('add_devices_tips1')} onClose={cancel}>
          <ScrollView style={styles.list}>
            {areas.map(area => <ListRow key={area.meshId} title={area.meshName} isSingle checked={false} onPress={() => homeSwitch.byBluetooth(area)} />)}
          </ScrollView>
        </Dialog>
      );
    case 'noGateway':
      return <Dialog title={t('system_not_found')} message={t('system_not_found_tips1').trimEnd()} onClose={cancel} buttons={[retry, byBluetooth]} />;
    case 'failed':
      return (
        <Dialog
          title={t('system_not_found')} message={t('system_not_found_tips3').trimEnd()} onClose={cancel}
          buttons={[retry, { name: t('system_not_found_tips4'), onPress: () => homeSwitch.ask('address') }, { name: t('modal_txt3'), onPress: cancel }]}
        />
      );
    case 'address':
      return <AddressDialog onClose={cancel} onConfirm={host => homeSwitch.byAddress(host)} />;
    default:
      return null;
  }
}

function AddressDialog({ onClose, onConfirm }: { onClose: () => void; onConfirm: (host: string) => void }) {
  const name = MessageCatalog.t('system_not_found_tips5');
  const [host, setHost] = useState('');
  const confirm = () => onConfirm(host.trim());
  return (
    <Dialog title={name} onClose={onClose} onConfirm={confirm}>
      <TextField name={name} placeholder={name} value={host} onChangeText={setHost} onSubmit={confirm} keyboardType="url" autoFocus />
    </Dialog>
  );
}

const styles = StyleSheet.create({
  // Rows have their own margin.
  list: { flexGrow: 0, marginHorizontal: -20 },
});
