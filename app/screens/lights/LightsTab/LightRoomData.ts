import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor } from '../../../core/conditions';
import { events, type RoomRef } from '../../../core/events';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { LoadFaults } from '../../../home/hub/LoadFaults';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { RoomData } from '../../tabs/RoomData';
import { Page2Demo } from '../demoHome';
import { roomTiles } from '../tiles/room';
import type { GroupTile, RoomContent, UnitTile } from '../tiles/types';

/** The rooms of the lights tab, with the one for all devices last, and the content of the current room. */
export class LightRoomData extends RoomData {
  readonly faults = new LoadFaults();

  constructor(onChange: (content: RoomContent) => void) {
    super('light', onChange);
  }

  override clear(): void {
    this.faults.forget();
    super.clear();
  }

  /** Asks for the rooms; they arrive as `light_rooms`, or at once where no server is asked. */
  override loadRooms(): void {
    const allDevices = { groupId: 0, name: MessageCatalog.t('room0') };
    if (isDemo()) {
      this.takeRooms(Page2Demo.roomsToShow(this.currentRoomId)?.data ?? [allDevices]);
      events.emit('change_room', this.currentRoomId);
    } else if (isVisitor()) {
      const rooms = AppGlobals.VISITER_ROOMS.filter(({ roomId }) => roomId !== 0 && roomId < AppGlobals.LIGHT_GROUP_NUM);
      this.takeRooms([...rooms.map(({ roomId, name }) => ({ groupId: roomId, name })), allDevices]);
    } else {
      void RoomDataUtil.showStoredRooms();
      this.askForAreas();
    }
  }

  override choose(room: RoomRef): void {
    super.choose(room);
    AppGlobals.LIGHT_ROOM_ID = room.groupId;
  }

  protected override arrangeRoom(units: UnitTile[], groups: GroupTile[]) {
    return roomTiles(units, groups, this.faults.recent);
  }
}
