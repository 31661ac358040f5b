import { ScrollView } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Dialog, type DialogProps } from './Dialog';
import { Icon } from './Icon';
import { ListRow } from './ListRow';
import type { TickItem } from './RoomTicks';

interface FailedDevicesProps extends Pick<DialogProps, 'onClose' | 'buttons'> {
  title?: string;
  devices: readonly TickItem[];
}

/** Those that did not answer, after everything else is done. */
export function FailedDevices({ title = MessageCatalog.t('scene_fail'), devices, ...dialog }: FailedDevicesProps) {
  return (
    <Dialog title={title} {...dialog}>
      <ScrollView>
        {devices.map(({ key, name, icon }) => <ListRow key={key} title={name} icon={icon && <Icon name={icon} size={24} />} />)}
      </ScrollView>
    </Dialog>
  );
}
