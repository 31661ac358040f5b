import { Button } from '../../components/Button';
import { EmptyState } from '../../components/EmptyState';
import { WaitingRows } from '../../components/WaitingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { RoomTab } from './RoomTab';

/** Shown in place of devices, with a button to add one. */
export function NoDevices({ page, canAdd }: { page: RoomTab; canAdd: boolean }) {
  const { t } = MessageCatalog;
  const { isRead, isNoNetwork } = page.state;
  if (!isRead && !isNoNetwork) return <WaitingRows />;
  return <EmptyState>{canAdd && !isNoNetwork && <Button title={t('room_details_txt1')} onPress={() => page.adding.open()} />}</EmptyState>;
}
