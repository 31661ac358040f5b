import { FlatList, StyleSheet } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { requireMesh } from '../core/guards';
import { MessageCatalog } from '../core/MessageCatalog';
import { deviceIcon, type DeviceLike } from './deviceIcons';
import { Dialog } from './Dialog';
import { Icon } from './Icon';
import { ListRow } from './ListRow';
import { look } from './look';

interface FailedDevicesProps {
  devices: readonly (DeviceLike & { controlId: string | number; index: number; name: string })[];
  /** Called by "Cancel" and the back key. */
  onClose: () => void;
  /** Called by "Retry". */
  onRetry?: () => void;
  /** Called by "Confirm": the user accepts the failure. */
  onConfirm?: () => void;
}

/** "Config failed": lists the devices that have not accepted a command. */
export function FailedDevices({ devices, onClose, onRetry, onConfirm }: FailedDevicesProps) {
  const { t } = MessageCatalog;
  const buttons = onRetry && [{ name: t('modal_txt3'), onPress: onClose }, { name: t('system_not_found_tips2'), onPress: onRetry, kind: 'main' as const }];
  // If the phone has left the mesh, a tap on a device says so.
  const hasLeft = AppGlobals.JOIN_MESH !== 1;
  return (
    <Dialog title={t('scene_fail')} onClose={onClose} onConfirm={onConfirm} buttons={buttons}>
      <FlatList
        data={devices}
        keyExtractor={({ controlId, index }) => `${controlId} ${index}`}
        style={[styles.list, { height: devices.length * look.row }]}
        renderItem={({ item }) => {
          const icon = deviceIcon(item);
          return <ListRow title={item.name} icon={icon && <Icon name={icon} size={24} />} onPress={hasLeft ? () => void requireMesh() : undefined} />;
        }}
      />
    </Dialog>
  );
}

const styles = StyleSheet.create({ list: { flexGrow: 0, flexShrink: 1 } });
