import { GroupService } from '../../../cloud/services/GroupService';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor } from '../../../core/conditions';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { events, type CloudChange, type RoomRef } from '../../../core/events';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { keepUnchanged } from '../../../core/same';
import type { UnitView } from '../../../core/types/mesh';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { LoadFaults } from '../../../home/hub/LoadFaults';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { PingUtil } from '../../../mesh/road/PingUtil';
import { Page2Demo } from '../demoHome';
import { groupTile, roomRows, roomTiles } from '../tiles/room';
import type { GroupTile, LightTile, RoomRow, UnitTile } from '../tiles/types';
import { liveTile, roomUnits } from '../tiles/units';

export interface RoomContent {
  tiles: LightTile[];
  rows: RoomRow[];
  /** All that "Full control" acts on. */
  units: UnitTile[];
}

const ALL_DEVICES_ROOM = 0;

export const emptyRoom: RoomContent = { tiles: [], rows: [], units: [] };

export const isPinging = (): boolean =>
  !isDemo() &&
  PingUtil.PING_STATUS !== PingUtil.PING_FINISH &&
  (!AppGlobals.ALL_DEVICES.length || AppGlobals.ALL_DEVICES.length < AppGlobals.ALL_DEVICES_NUM);

const cachedGroups = () => readHome('homeGroup')?.groups;
const cachedUnits = () => readHome('homeDeviceUnitGroups')?.deviceUnits;

/**
 * One notice stands for all that came within moments, and may name a device that was only changed. The list of
 * devices has been read again by then, that of their units has not.
 */
export function deletedDevices(named = ''): string[] {
  const devices = readHome('homeDevice')?.devices;
  if (!devices) return [];
  const present = new Set(devices.map(({ bdAddr }) => bdAddr));
  const known = new Set([named, ...(cachedUnits() ?? []).map(({ bdAddr }) => bdAddr)]);
  return [...known].filter(address => address && !present.has(address));
}

/**
 * The rooms of the lights tab and what the current one holds, joined from the mesh, the home's cached
 * records and, for a visitor, the names kept on the mesh.
 */
export class RoomData {
  /** -1 until the rooms are known. */
  currentRoomId = -1;
  currentRoomName = MessageCatalog.t('room0');
  rooms: RoomRef[] = [];
  readonly faults = new LoadFaults();

  private units: UnitTile[] = [];
  private groups: GroupTile[] = [];
  private content = emptyRoom;

  constructor(private readonly onChange: (content: RoomContent) => void) {}

  get isAllDevices(): boolean {
    return this.currentRoomId === ALL_DEVICES_ROOM;
  }

  clear(): void {
    this.rooms = [];
    this.units = [];
    this.groups = [];
    this.faults.forget();
    this.show(emptyRoom);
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

  /** Builds the current room anew from all its sources. */
  reload(): void {
    if (isDemo()) MeshUtil.getAllDevices('Page2');
    else if (!isUnset(ConfigStore.getValue('homeUid'))) void this.loadGroups().then(areKnown => areKnown && this.rebuildUnits());
  }

  /** False when the server did not tell them: what is shown stays. */
  private async loadGroups(): Promise<boolean> {
    const uid = AppGlobals.UUID;
    if (isVisitor()) {
      this.groups = AppGlobals.VISITER_GROUPS.map(groupTile);
      return true;
    }
    let groups = cachedGroups();
    if (!groups) {
      const reply = await GroupService.getGroupList({ homeUid: uid, groupType: AppGlobals.GROUP_TYPE_GROUP });
      if (reply.error || !reply.groups || uid !== AppGlobals.UUID) return false;
      groups = reply.groups;
    }
    this.groups = groups.filter(({ groupType }) => groupType === AppGlobals.GROUP_TYPE_GROUP).map(groupTile);
    return true;
  }

  /** Joins the mesh's units with the home's records. */
  private rebuildUnits(): void {
    if (this.currentRoomId === -1) return;
    const live = MeshUtil.initAllDevicesByType([AppGlobals.LIGHT_TYPE, AppGlobals.SWITCH_TYPE]);
    if (isVisitor()) {
      this.units = live.filter(({ group }) => group.includes(this.currentRoomId)).map(unit => ({ ...liveTile(unit), sort: 0, isRhythm: false }));
    } else {
      const cached = cachedUnits();
      // The list comes back as `home_device_unit_group`.
      if (!cached) return void ServerUtil.initHomeDeviceUnitGroups({ action: 'update' });
      this.units = roomUnits(live, cached, this.currentRoomId, isPinging() && AppGlobals.JOIN_MESH === 1);
    }
    this.redraw();
  }

  /** The demo home's units; its groups follow at once, and with them the room is drawn. */
  takeDemoUnits(units: UnitView[]): void {
    if (this.currentRoomId === -1 || !units.length) return;
    const kinds = [AppGlobals.LIGHT_TYPE, AppGlobals.SWITCH_TYPE];
    this.units = units.filter(({ apperanceType, group }) => kinds.includes(apperanceType) && group.includes(this.currentRoomId)).map(liveTile);
  }

  takeDemoGroups(groups: { controlId: number | string; name: string; sort?: number; isRhythm?: boolean }[]): void {
    if (this.currentRoomId === -1) return;
    this.groups = groups.map(({ controlId, name, sort, isRhythm }) => groupTile({ groupId: Number(controlId), name, sort, rhythmEffective: isRhythm }));
    this.redraw();
  }

  /** Keeps one group's name and order up to date while the tab is not in front. */
  updateGroup({ groupId }: CloudChange): void {
    const records = cachedGroups();
    if (!records) return;
    const record = records.find(group => group.groupId === groupId);
    const changed = record ? [groupTile(record)] : [];
    const isKnown = this.groups.some(({ controlId }) => controlId === groupId);
    this.groups = isKnown ? this.groups.flatMap(group => (group.controlId === groupId ? changed : group)) : [...this.groups, ...changed];
  }

  /** A unit's record changed: names are taken over in place, anything else builds the room anew. */
  updateDeviceUnit({ resourceType }: CloudChange): void {
    const isNameOnly = ['DeviceUnit', 'DeviceUnitAttr', 'homeDeviceUnit', 'homeDeviceUnitAttr'].includes(resourceType ?? '');
    if (!isNameOnly) return this.rebuildUnits();
    // One notice may stand for many that came within moments.
    const records = new Map(cachedUnits()?.map(record => [`${record.bdAddr}${record.unit}`, record]));
    this.units = this.units.map(unit => {
      const record = records.get(unit.uid);
      return record ? { ...unit, name: record.name, pid: record.pid } : unit;
    });
    this.redraw();
  }

  removeDevice(address: string): void {
    this.units = this.units.filter(({ controlId }) => controlId !== address);
    this.redraw();
  }

  showsDevice(address: string | undefined): boolean {
    return this.units.some(({ controlId }) => controlId === address);
  }

  showsGroup(groupId: number | undefined): boolean {
    return this.content.tiles.some(tile => tile.isGroup && tile.controlId === groupId);
  }

  /** What is as before stays the same object, and is not drawn again. */
  redraw(): void {
    const { content, isAllDevices } = this;
    const key = ({ uid }: LightTile) => uid;
    const units = keepUnchanged(content.units, isAllDevices ? this.units.filter(({ group }) => group.length) : this.units, key);
    if (isAllDevices) return this.show({ tiles: [], rows: roomRows(this.units, this.rooms, MessageCatalog.t('devices_no_rooms')), units });
    const tiles = roomTiles(units, this.groups, this.faults.recent);
    this.show({ tiles: keepUnchanged(content.tiles, tiles, key), rows: [], units });
  }

  private show(content: RoomContent): void {
    this.content = content;
    this.onChange(content);
  }
}
