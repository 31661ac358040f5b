import { Button } from '../../components/Button';
import { EmptyState } from '../../components/EmptyState';
import { Page } from '../../components/Page';
import { Choices } from '../../components/SettingRows';
import { WaitingRows } from '../../components/WaitingRows';
import type { DeviceKind } from '../../core/deviceKinds';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../core/Screen';
import { readRooms, roomKindOf, type Room } from '../../home/lists/roomLists';
import { LoadFailed } from '../LoadFailed';

interface RoomSelectParams {
  /** The present room; 0 for none. */
  roomId: number;
  /** The kind of device: "light", "switch" or "curtain"; all others are in the rooms for sensors. */
  apperanceType: DeviceKind;
  /** Also gets the present list of rooms, as one may have been added since the page below was opened. */
  callback: (roomId: number, rooms: readonly Room[]) => void;
}

declare module '../../core/routes' {
  interface RouteParams {
    RoomSelect: RoomSelectParams;
  }
}

interface RoomSelectState {
  /** Undefined until loaded. */
  rooms?: Room[];
  hasLoadFailed: boolean;
  /** Undefined until the user selects a room. */
  chosen?: number;
}

/** Hands back the room that the user has chosen. */
export class RoomSelect extends Screen<RoomSelectState, RoomSelectParams> {
  state: RoomSelectState = { hasLoadFailed: false };

  protected override mounted(): void {
    this.on('home_group', () => void this.load());
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const rooms = await readRooms(roomKindOf(this.params.apperanceType));
    this.setState({ rooms, hasLoadFailed: !rooms });
  }

  get chosen(): number {
    return this.state.chosen ?? this.params.roomId;
  }

  done(): void {
    const { rooms } = this.state;
    // Without a list, the room stays as it was.
    if (rooms) this.params.callback(rooms.find(({ roomId }) => roomId === this.chosen)?.roomId ?? 0, rooms);
    this.navigation.goBack();
  }
}

function RoomSelectView({ screen: page, state: { rooms, hasLoadFailed } }: ViewProps<RoomSelect>) {
  const { t } = MessageCatalog;
  const choices = rooms?.map(({ roomId: value, name }) => ({ value, name }));
  return (
    <Page scrolls title={t('room')} foot={<Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
      {hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} />
        : !choices ? <WaitingRows />
        : choices.length ? <Choices choices={choices} chosen={page.chosen} onChoose={chosen => page.setState({ chosen })} />
        : <EmptyState />}
    </Page>
  );
}

export default screen(RoomSelect, RoomSelectView);
