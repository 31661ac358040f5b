import { PlacePicker } from '../../components/PlacePicker';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { RoomTab, RoomTabState } from './RoomTab';

/** The list of rooms, which opens by a tap on the tab's title. */
export function RoomPicker({ page, state: { rooms, roomId } }: { page: RoomTab; state: RoomTabState }) {
  return (
    <PlacePicker
      title={MessageCatalog.t('room')}
      places={rooms.map(room => ({ key: String(room.groupId), name: room.name, isCurrent: room.groupId === roomId, onPress: () => page.chooseRoom(room) }))}
      manage={{ name: MessageCatalog.t('home_details_txt3'), onPress: () => void page.openRoomManagement() }}
      onClose={() => page.closeDialog()}
    />
  );
}
