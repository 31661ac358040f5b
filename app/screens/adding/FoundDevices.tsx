import { ScrollView, StyleSheet } from 'react-native';
import { panelIcon } from '../../components/deviceIcons';
import { Dialog } from '../../components/Dialog';
import { Icon, type IconName } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { DeviceScan } from '../../home/adding/DeviceScan';
import { isAnyBridge } from '../../home/adding/kinds';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';

const kinds: { [appearance: number]: MessageKey | undefined } = {
  [AppGlobals.APPEARANCE_MOTORIZED_SWITCH]: 'on_off',
  [AppGlobals.APPEARANCE_MOTORIZED_CURTAINS]: 'bottom3',
  [AppGlobals.APPEARANCE_AIR_PANEL]: 'air_conditioning_panel',
};

const pictureOf = (pid: number, cid: number): IconName =>
  panelIcon(SwitchLayoutConst.getSwitchButtons(pid, cid), SwitchLayoutConst.getSwitchLayout(pid, cid)) ?? 'LAMP_ON';

interface FoundDevicesProps {
  scan: DeviceScan;
  onClose: () => void;
  onConfirm: () => void;
  /** The device is also found by the code on it. */
  onCode?: () => void;
}

/** Devices nearby that are in no home yet. The chosen one is lit. */
export function FoundDevices({ scan, onClose, onConfirm, onCode }: FoundDevicesProps) {
  const { t } = MessageCatalog;
  const { found, chosen } = useObservable(scan.state);
  return (
    <Dialog title={t('modal_txt6')} onClose={onClose} onConfirm={onConfirm}>
      <ScrollView style={styles.list}>
        {onCode && <ListRow title={t('scan_it')} icon={<Icon name="ZHUTI_ICON_SCAN" size={22} />} onPress={onCode} />}
        {!found.length && <Text style={styles.waiting}>{t('scan_device_by_qr_tips6')}</Text>}
        {found.map(({ btAddr, apperance, pid, cid }) => (
          <ListRow
            key={btAddr} title={btAddr} subtitle={t(kinds[apperance] ?? (isAnyBridge(pid, cid) ? 'bridge' : 'bottom2'))}
            icon={<Icon name={apperance === AppGlobals.APPEARANCE_MOTORIZED_SWITCH ? pictureOf(pid, cid) : 'LAMP_ON'} size={24} />}
            isSingle checked={btAddr === chosen} onPress={() => scan.choose(btAddr)}
          />
        ))}
      </ScrollView>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  // Rows bring their own distance from the edge.
  list: { flexGrow: 0, marginHorizontal: -20 },
  waiting: { color: look.faint, textAlign: 'center', paddingVertical: 12 },
});
