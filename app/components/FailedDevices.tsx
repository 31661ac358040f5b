import { FlatList, StyleSheet } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { isJoined } from '../core/guards';
import { MessageCatalog } from '../core/MessageCatalog';
import { deviceIcon, type DeviceLike } from './deviceIcons';
import { Dialog } from './Dialog';
import { Icon } from './Icon';
import { ListRow } from './ListRow';
import { look } from './look';

interface FailedDevicesProps {
  devices: readonly (DeviceLike & { controlId: string | number; index: number; name: string })[];
  /** "Cancel" and the back key. */
  onClose: () => void;
  /** "Retry" */
  onRetry?: () => void;
  /** "Confirm": it is left at that. */
  onConfirm?: () => void;
}

/** "Config failed": the devices that have not taken what they were sent. */
export function FailedDevices({ devices, onClose, onRetry, onConfirm }: FailedDevicesProps) {
  const { t } = MessageCatalog;
  const buttons = onRetry && [{ name: t('modal_txt3'), onPress: onClose }, { name: t('system_not_found_tips2'), onPress: onRetry, kind: 'main' as const }];
  // Then a touch tells why.
  const hasLeft = AppGlobals.JOIN_MESH !== 1;
  return (
    <Dialog title={t('scene_fail')} onClose={onClose} onConfirm={onConfirm} buttons={buttons}>
      <FlatList
        data={devices}
        keyExtractor={({ controlId, index }) => `${controlId} ${index}`}
        style={[styles.list, { height: devices.length * look.row }]}
        renderItem={({ item }) => {
          const icon = deviceIcon(item);
          return <ListRow title={item.name} icon={icon && <Icon name={icon} size={24} />} onPress={hasLeft ? () => void isJoined() : undefined} />;
        }}
      />
    </Dialog>
  );
}

const styles = StyleSheet.create({ list: { flexGrow: 0, flexShrink: 1 } });
