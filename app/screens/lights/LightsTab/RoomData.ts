import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor } from '../../../core/conditions';
import { events, type RoomRef } from '../../../core/events';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { LoadFaults } from '../../../home/hub/LoadFaults';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { Page2Demo } from '../demoHome';
import { roomRows, roomTiles } from '../tiles/room';
import { TileData } from '../tiles/TileData';
import type { GroupTile, RoomContent, UnitTile } from '../tiles/types';
import type { Place } from '../tiles/units';

const ALL_DEVICES_ROOM = 0;

/** The rooms of the lights tab and what the current one holds. */
export class RoomData extends TileData {
  /** -1 until the rooms are known. */
  currentRoomId = -1;
  currentRoomName = MessageCatalog.t('room0');
  rooms: RoomRef[] = [];
  readonly faults = new LoadFaults();

  get isAllDevices(): boolean {
    return this.currentRoomId === ALL_DEVICES_ROOM;
  }

  protected get place(): Place | undefined {
    if (this.currentRoomId === -1) return undefined;
    return { kinds: [AppGlobals.LIGHT_TYPE, AppGlobals.SWITCH_TYPE], rooms: this.isAllDevices ? undefined : [this.currentRoomId] };
  }

  override clear(): void {
    this.rooms = [];
    this.faults.forget();
    super.clear();
  }

  /** Asks for the rooms; they arrive as `light_rooms`, or at once where no server is asked. */
  loadRooms(): void {
    const allDevices = { groupId: ALL_DEVICES_ROOM, name: MessageCatalog.t('room0') };
    if (isDemo()) {
      this.takeRooms(Page2Demo.initRoomDataDemo(this.currentRoomId)?.data ?? [allDevices]);
      events.emit('change_room', this.currentRoomId);
    } else if (isVisitor()) {
      const rooms = AppGlobals.VISITER_ROOMS.filter(({ roomId }) => roomId !== 0 && roomId < AppGlobals.LIGHT_GROUP_NUM);
      this.takeRooms([...rooms.map(({ roomId, name }) => ({ groupId: roomId, name })), allDevices]);
    } else {
      void RoomDataUtil.initRoomData();
      void RoomDataUtil.initAreas();
    }
  }

  /** The current room stays while it is in the list; otherwise the first one is shown. */
  takeRooms(rooms: RoomRef[]): void {
    this.rooms = rooms;
    const current = rooms.find(({ groupId }) => groupId === this.currentRoomId) ?? rooms[0];
    if (current) this.choose(current);
    this.reload();
  }

  choose({ groupId, name }: RoomRef): void {
    if (groupId !== this.currentRoomId) this.units = [];
    this.currentRoomId = groupId;
    this.currentRoomName = name;
    AppGlobals.LIGHT_ROOM_ID = groupId;
  }

  protected arrange(units: UnitTile[], groups: GroupTile[]): RoomContent {
    return this.isAllDevices
      ? { tiles: [], rows: roomRows(units, this.rooms, MessageCatalog.t('devices_no_rooms')), units: units.filter(({ group }) => group.length) }
      : { tiles: roomTiles(units, groups, this.faults.recent), rows: [], units };
  }
}
