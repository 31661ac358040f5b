import { AppGlobals } from '../../core/AppGlobals';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import { RoomDataUtil } from '../../home/lists/RoomDataUtil';
import { baseRoom, readRooms, type RoomKind } from '../../home/lists/roomLists';
import { BleUtil } from '../../mesh/BleUtil';
import { deviceTiles, roomRows, roomTiles } from '../lights/tiles/room';
import { TileData } from '../lights/tiles/TileData';
import type { GroupTile, RoomContent, UnitTile } from '../lights/tiles/types';
import type { Place } from '../lights/tiles/units';

/** The rooms of a tab and what the current one holds, or the whole home. */
export class RoomData extends TileData {
  /** -1 until the rooms are known. */
  currentRoomId = -1;
  currentRoomName = MessageCatalog.t('room0');
  rooms: RoomRef[] = [];
  /** The devices of all rooms are shown. */
  isWholeHome = false;

  constructor(readonly kind: RoomKind, onChange: (content: RoomContent) => void) {
    super(onChange);
  }

  protected get deviceKinds(): readonly string[] {
    return [this.kind];
  }

  get isAllDevices(): boolean {
    return this.currentRoomId === baseRoom(this.kind);
  }

  protected get place(): Place | undefined {
    if (this.currentRoomId === -1) return undefined;
    return { kinds: this.deviceKinds, rooms: this.isWholeHome || this.isAllDevices ? undefined : [this.currentRoomId] };
  }

  override clear(): void {
    this.rooms = [];
    super.clear();
  }

  loadRooms(): void {
    const home = AppGlobals.UUID;
    void readRooms(this.kind).then(rooms => {
      if (rooms && AppGlobals.UUID === home) this.takeRooms([...rooms].sort(BleUtil.dataSort).map(({ roomId, name }) => ({ groupId: roomId, name })));
    });
    void RoomDataUtil.initAreas();
  }

  /** The current room stays while it is in the list; otherwise the first one is shown. */
  takeRooms(rooms: RoomRef[]): void {
    this.rooms = rooms;
    const current = rooms.find(({ groupId }) => groupId === this.currentRoomId) ?? (this.isAllDevices ? undefined : rooms[0]);
    if (current) this.choose(current);
    // A home without rooms still has its devices.
    else this.choose({ groupId: baseRoom(this.kind), name: MessageCatalog.t('room0') });
    this.reload();
  }

  choose({ groupId, name }: RoomRef): void {
    if (groupId !== this.currentRoomId) this.units = [];
    this.currentRoomId = groupId;
    this.currentRoomName = name;
  }

  protected arrange(units: UnitTile[], groups: GroupTile[]): RoomContent {
    if (this.isWholeHome) return { tiles: deviceTiles(units, groups), rows: [], units };
    return this.isAllDevices
      ? { tiles: [], rows: roomRows(units, this.rooms, MessageCatalog.t('devices_no_rooms'), this.kind), units: units.filter(({ group }) => group.length) }
      : { tiles: this.arrangeRoom(units, groups), rows: [], units };
  }

  protected arrangeRoom(units: UnitTile[], groups: GroupTile[]) {
    return roomTiles(units, groups, []);
  }
}
