import { ScrollView, StyleSheet } from 'react-native';
import { deviceIcon, panelIcon } from '../../components/deviceIcons';
import { Dialog } from '../../components/Dialog';
import { Icon, type IconName } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { DeviceScan, FoundDevice } from '../../home/adding/DeviceScan';
import { addingKinds, isAnyBridge } from '../../home/adding/kinds';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';

const kinds: { [appearance: number]: MessageKey | undefined } = {
  [AppGlobals.APPEARANCE_MOTORIZED_SWITCH]: 'on_off',
  [AppGlobals.APPEARANCE_MOTORIZED_CURTAINS]: 'bottom3',
  [AppGlobals.APPEARANCE_GENERIC_SENSOR]: 'bottom4',
  [AppGlobals.APPEARANCE_AIR_PANEL]: 'air_conditioning_panel',
  [AppGlobals.APPEARANCE_NETWORK_DEVICE]: 'gateway',
};

function nameOf(device: FoundDevice): MessageKey {
  if (isAnyBridge(device.pid, device.cid)) return 'bridge';
  return addingKinds.serialModule.lists(device) ? 'ble_485' : kinds[device.apperance] ?? 'bottom2';
}

function pictureOf({ apperance, pid, cid }: FoundDevice): IconName {
  switch (apperance) {
    case AppGlobals.APPEARANCE_MOTORIZED_SWITCH: return panelIcon(SwitchLayoutConst.getSwitchButtons(pid, cid), SwitchLayoutConst.getSwitchLayout(pid, cid)) ?? 'LAMP_ON';
    case AppGlobals.APPEARANCE_MOTORIZED_CURTAINS: return deviceIcon({ pid, cid, apperanceType: AppGlobals.CURTAIN_TYPE, onOff: false }) ?? 'LAMP_ON';
    case AppGlobals.APPEARANCE_GENERIC_SENSOR: return 'DEVICE_CGQ_ICON';
    case AppGlobals.APPEARANCE_AIR_PANEL: return 'SHEBEI_ICON_KT';
    case AppGlobals.APPEARANCE_NETWORK_DEVICE: return 'DSF_ICON_HOMEKIT_ONLINE';
    default: return 'LAMP_ON';
  }
}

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
        {onCode && <ListRow title={t('scan_it')} icon={<Icon name="ZHUTI_ICON_SCAN" size={24} />} onPress={onCode} />}
        {!found.length && <Text style={styles.waiting}>{t('scan_device_by_qr_tips6')}</Text>}
        {found.map(device => (
          <ListRow
            key={device.btAddr} title={device.btAddr} subtitle={t(nameOf(device))}
            icon={<Icon name={pictureOf(device)} size={24} />}
            isSingle checked={device.btAddr === chosen} onPress={() => scan.choose(device.btAddr)}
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
