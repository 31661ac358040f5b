import { afterFrame } from '../../core/afterFrame';
import { AppGlobals } from '../../core/AppGlobals';
import { kindsOn } from '../../core/deviceKinds';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import { withTimeout } from '../../core/withTimeout';
import { RoomDataUtil } from '../../home/lists/RoomDataUtil';
import { baseRoom, readRooms, type RoomKind } from '../../home/lists/roomLists';
import { BleUtil } from '../../mesh/BleUtil';
import { deviceTiles, roomRows, roomTiles } from '../lights/tiles/room';
import { TileData } from '../lights/tiles/TileData';
import type { GroupTile, RoomContent, UnitTile } from '../lights/tiles/types';
import type { UnitFilter } from '../lights/tiles/units';

/** How long devices wait for the list of rooms. */
const LIST_MS = 2000;

/** The rooms of a tab, and the content of the current room or of the whole home. */
export class RoomData extends TileData {
  /** -1 until the rooms are known. */
  currentRoomId = -1;
  currentRoomName = MessageCatalog.t('room0');
  rooms: RoomRef[] = [];
  /** The devices of all rooms are shown. */
  isWholeHome = false;
  /** All devices are shown because there are no rooms. */
  private isWithoutRooms = false;

  constructor(readonly kind: RoomKind, onChange: (content: RoomContent) => void) {
    super(onChange);
  }

  get isAllDevices(): boolean {
    return this.currentRoomId === baseRoom(this.kind);
  }

  protected get place(): UnitFilter | undefined {
    if (this.currentRoomId === -1) return undefined;
    return { kinds: kindsOn(this.kind), rooms: this.isWholeHome || this.isAllDevices ? undefined : [this.currentRoomId] };
  }

  override clear(): void {
    this.rooms = [];
    this.currentRoomName = MessageCatalog.t('room0');
    super.clear();
  }

  loadRooms(): void {
    this.askForAreas();
    void this.askForRooms();
  }

  /** Areas are only shown on other pages, so this one is rendered first. */
  protected askForAreas(): void {
    afterFrame(() => void RoomDataUtil.loadAreas());
  }

  private async askForRooms(): Promise<void> {
    const home = AppGlobals.UUID;
    const asked = readRooms(this.kind);
    // Devices are shown without waiting any longer for the list of rooms.
    if (!(await withTimeout(LIST_MS, asked)) && AppGlobals.UUID === home && !this.rooms.length) {
      if (this.currentRoomId === -1) this.takeRooms([]);
      else this.reload();
    }
    const rooms = await asked;
    if (rooms && AppGlobals.UUID === home) this.takeRooms([...rooms].sort(BleUtil.dataSort).map(({ roomId, name }) => ({ groupId: roomId, name })));
  }

  /** The current room stays while it is in the list; otherwise the first one is shown. */
  takeRooms(rooms: RoomRef[]): void {
    this.rooms = rooms;
    const isChosen = this.isAllDevices && !this.isWithoutRooms;
    const isCurrent = ({ groupId }: RoomRef) => groupId === this.currentRoomId && !this.isWithoutRooms;
    // A home without rooms still has its devices.
    const allDevices = { groupId: baseRoom(this.kind), name: MessageCatalog.t('room0') };
    this.choose(rooms.find(isCurrent) ?? (isChosen ? undefined : rooms[0]) ?? allDevices);
    this.isWithoutRooms = this.isAllDevices && !isChosen;
    this.reload();
  }

  choose({ groupId, name }: RoomRef): void {
    if (groupId !== this.currentRoomId) this.units = [];
    this.currentRoomId = groupId;
    this.currentRoomName = name;
    this.isWithoutRooms = false;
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
