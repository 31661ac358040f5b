import { ScrollView, StyleSheet } from 'react-native';
import { deviceIcon } from '../../components/deviceIcons';
import { Dialog } from '../../components/Dialog';
import { Icon, type IconName } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { AppGlobals } from '../../core/AppGlobals';
import { kindOfProduct, nameOfKind } from '../../core/deviceKinds';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { DeviceScan, FoundDevice } from '../../home/adding/DeviceScan';
import { addingKinds, isAnyBridge } from '../../home/adding/kinds';

/** Devices that aren't shown on any tab. */
const others: Partial<Record<number, { name: MessageKey; icon: IconName }>> = {
  [AppGlobals.APPEARANCE_AIR_PANEL]: { name: 'air_conditioning_panel', icon: 'SHEBEI_ICON_KT' },
  [AppGlobals.APPEARANCE_NETWORK_DEVICE]: { name: 'gateway', icon: 'DSF_ICON_HOMEKIT_ONLINE' },
};

function nameOf(device: FoundDevice): MessageKey {
  const { apperance, pid, cid } = device;
  if (isAnyBridge(pid, cid)) return 'bridge';
  if (addingKinds.serialModule.lists(device)) return 'ble_485';
  return others[apperance]?.name ?? nameOfKind(kindOfProduct(apperance) ?? AppGlobals.LIGHT_TYPE);
}

function pictureOf({ apperance, pid, cid }: FoundDevice): IconName {
  const apperanceType = kindOfProduct(apperance);
  const isLamp = !apperanceType || apperanceType === AppGlobals.LIGHT_TYPE;
  return others[apperance]?.icon ?? (isLamp ? undefined : deviceIcon({ pid, cid, apperanceType, onOff: false })) ?? 'LAMP_ON';
}

interface FoundDevicesProps {
  scan: DeviceScan;
  onClose: () => void;
  onConfirm: () => void;
  /** Set if the device can also be found by its QR code. */
  onCode?: () => void;
}

/** Devices nearby that are in no home yet. The chosen one lights up. */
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
  // Rows have their own margin. The height is fixed, so that no row moves away from the finger when another device is found.
  list: { flexGrow: 0, height: 6.5 * look.row, marginHorizontal: -20 },
  waiting: { color: look.faint, textAlign: 'center', paddingVertical: 12 },
});
