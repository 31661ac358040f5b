import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset, readJson } from '../../../core/ConfigStore';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { DeviceUnit, GroupRecord } from '../../../core/types/cloud';
import type { CloudChange, RoomRef } from '../../../core/events';
import type { StatusMap, UnitView } from '../../../core/types/mesh';
import { GroupService } from '../../../cloud/services/GroupService';
import { RoomDataUtil } from '../../../cloud/sync/RoomDataUtil';
import { ServerUtil } from '../../../cloud/sync/ServerUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { MeshUtil } from '../../../mesh/MeshUtil';
import { PingUtil } from '../../../mesh/PingUtil';
import { Page2Demo } from '../demoHome';
import { groupTile, keepUnchanged, roomRows, roomTiles } from '../tiles/room';
import { applyStatus } from '../tiles/statusMap';
import type { FaultRecord, GroupTile, LightTile, RoomRow, UnitTile, WholeRoom } from '../tiles/types';
import { liveTile, roomUnits } from '../tiles/units';

export interface RoomContent {
  tiles: LightTile[];
  rows: RoomRow[];
  whole: WholeRoom;
}

const ALL_DEVICES_ROOM = 0;

export const isPinging = (): boolean =>
  AppGlobals.MESH_DEMO !== 1 &&
  PingUtil.PING_STATUS !== PingUtil.PING_FINISH &&
  (!AppGlobals.ALL_DEVICES.length || AppGlobals.ALL_DEVICES.length < AppGlobals.ALL_DEVICES_NUM);

/**
 * The rooms of the lights tab and what the current one holds, joined from the mesh, the home's cached
 * records and, for a visitor, the names kept on the mesh.
 */
export class RoomData {
  /** -1 until the rooms are known. */
  currentRoomId = -1;
  currentRoomName = MessageCatalog.t('room0');
  rooms: RoomRef[] = [];
  faults: FaultRecord[] = [];

  private units: UnitTile[] = [];
  private groups: GroupTile[] = [];
  private content: RoomContent = { tiles: [], rows: [], whole: { allValue: 50, allOnOff: false, allHsl: false, allCtl: false, allLevel: false } };

  constructor(private readonly onChange: (content: RoomContent) => void) {}

  get isAllDevices(): boolean {
    return this.currentRoomId === ALL_DEVICES_ROOM;
  }

  clear(): void {
    this.rooms = [];
    this.units = [];
    this.groups = [];
    this.show({ tiles: [], rows: [], whole: this.content.whole });
  }

  /** Asks for the rooms; they arrive as `light_rooms`, or at once where no server is asked. */
  loadRooms(): void {
    if (AppGlobals.MESH_DEMO === 1) {
      const demo = Page2Demo.initRoomDataDemo(this.currentRoomId);
      this.takeRooms(demo?.data ?? [{ groupId: ALL_DEVICES_ROOM, name: MessageCatalog.t('room0') }]);
    } else if (AppGlobals.AUTHORITY === AppGlobals.VISITER) {
      const rooms = AppGlobals.VISITER_ROOMS.filter(({ roomId }) => roomId !== 0 && roomId < AppGlobals.LIGHT_GROUP_NUM);
      this.takeRooms([...rooms.map(({ roomId, name }) => ({ groupId: roomId, name })), { groupId: ALL_DEVICES_ROOM, name: MessageCatalog.t('room0') }]);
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
    if (AppGlobals.MESH_DEMO === 1) MeshUtil.getAllDevices('Page2');
    else void this.loadGroups().then(() => this.rebuildUnits());
  }

  private async loadGroups(): Promise<void> {
    const uid = AppGlobals.UUID;
    if (isUnset(ConfigStore.getValue('homeUid'))) return;
    if (AppGlobals.AUTHORITY === AppGlobals.VISITER) {
      this.groups = AppGlobals.VISITER_GROUPS.map(groupTile);
      return;
    }
    let groups = readJson<{ groups: GroupRecord[] }>(homeKey(uid, 'homeGroup'))?.groups;
    if (!groups) {
      const reply = await GroupService.getGroupList({ homeUid: uid, groupType: AppGlobals.GROUP_TYPE_GROUP });
      if (reply.error || uid !== AppGlobals.UUID) return;
      groups = reply.groups;
    }
    this.groups = groups!.filter(({ groupType }) => groupType === AppGlobals.GROUP_TYPE_GROUP).map(groupTile);
  }

  /** Joins the mesh's units with the home's records. */
  rebuildUnits(): void {
    if (this.currentRoomId === -1) return;
    const live = MeshUtil.initAllDevicesByType([AppGlobals.LIGHT_TYPE, AppGlobals.SWITCH_TYPE]);
    if (AppGlobals.AUTHORITY === AppGlobals.VISITER) {
      this.units = live.filter(({ group }) => group.includes(this.currentRoomId)).map(unit => ({ ...liveTile(unit), sort: 0, isRhythm: false }));
    } else {
      const cached = readJson<{ deviceUnits: DeviceUnit[] }>(homeKey(AppGlobals.UUID, 'homeDeviceUnitGroups'));
      // The list comes back as `home_device_unit_group`.
      if (!cached) return void ServerUtil.initHomeDeviceUnitGroups({ action: 'update' });
      this.units = roomUnits(live, cached.deviceUnits, this.currentRoomId, isPinging() && AppGlobals.JOIN_MESH === 1);
    }
    this.redraw();
  }

  /** The demo home's lists, which arrive whole. */
  takeDemoUnits(units: UnitView[]): void {
    if (this.currentRoomId === -1 || !units.length) return;
    const kinds = [AppGlobals.LIGHT_TYPE, AppGlobals.SWITCH_TYPE];
    this.units = units.filter(({ apperanceType, group }) => kinds.includes(apperanceType) && group.includes(this.currentRoomId)).map(liveTile);
    this.redraw();
  }

  takeDemoGroups(groups: { controlId: number | string; name: string; sort?: number; isRhythm?: boolean }[]): void {
    this.groups = groups.map(({ controlId, name, sort, isRhythm }) => groupTile({ groupId: Number(controlId), name, sort, rhythmEffective: isRhythm }));
    this.redraw();
  }

  takeStatus(status: StatusMap): void {
    this.units = applyStatus(this.units, status);
    this.redraw();
  }

  /** Keeps one group's name and order up to date while the tab is not in front. */
  updateGroup({ groupId }: CloudChange): void {
    const record = readJson<{ groups: GroupRecord[] }>(homeKey(AppGlobals.UUID, 'homeGroup'))?.groups.find(group => group.groupId === groupId);
    const others = this.groups.filter(({ controlId }) => controlId !== groupId);
    this.groups = record ? [...others, groupTile(record)] : others;
  }

  /** A unit's record changed: names are taken over in place, anything else builds the room anew. */
  updateDeviceUnit({ resourceType, bdAddr }: CloudChange): void {
    const isNameOnly = ['DeviceUnit', 'DeviceUnitAttr', 'homeDeviceUnit', 'homeDeviceUnitAttr'].includes(resourceType ?? '');
    if (!isNameOnly) return this.rebuildUnits();
    if (!this.units.some(({ controlId }) => controlId === bdAddr)) return;
    const cached = readJson<{ deviceUnits: DeviceUnit[] }>(homeKey(AppGlobals.UUID, 'homeDeviceUnitGroups'))?.deviceUnits ?? [];
    const records = new Map(cached.filter(record => record.bdAddr === bdAddr).map(record => [`${record.bdAddr}${record.unit}`, record]));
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

  /** Shows at once what was asked of the lamps; their reports follow. */
  assume(isIt: (tile: LightTile) => boolean, state: { onOff: boolean; level?: number }): void {
    const members = new Set(this.content.tiles.filter(isIt).flatMap(tile => (tile.isGroup ? tile.controlId : tile.uid)));
    this.units = this.units.map(unit => {
      const isMember = members.has(unit.uid) || unit.group.some(id => members.has(id)) || this.isPartOfLamp(unit, isIt);
      if (!isMember || !unit.isLine) return unit;
      return { ...unit, onOff: state.onOff, level: state.level === undefined ? unit.level : unit.isLevel ? state.level : unit.level };
    });
    this.redraw();
  }

  /** A desk lamp's one tile stands for several units. */
  private isPartOfLamp(unit: UnitTile, isIt: (tile: LightTile) => boolean): boolean {
    return this.content.tiles.some(tile => !tile.isGroup && tile.index === AppGlobals.UNIT_MASK_ALL && tile.controlId === unit.controlId && isIt(tile));
  }

  redraw(): void {
    if (this.isAllDevices) {
      const rows = roomRows(this.units, this.rooms, MessageCatalog.t('devices_no_rooms'));
      const { whole } = roomTiles(this.units.filter(({ group }) => group.length), [], [], 0);
      return this.show({ tiles: [], rows, whole });
    }
    const { tiles, whole } = roomTiles(this.units, this.groups, this.faults, BleUtil.getCurrentTimeStamp());
    this.show({ tiles: keepUnchanged(this.content.tiles, tiles, tile => tile.uid), rows: [], whole });
  }

  private show(content: RoomContent): void {
    this.content = content;
    this.onChange(content);
  }
}
