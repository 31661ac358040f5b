import { AppGlobals } from '../../../core/AppGlobals';
import type { GroupRecord } from '../../../core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import type { GroupTile, LightTile, RoomRow, UnitTile } from './types';

const wholeHome: readonly number[] = [0, AppGlobals.LIGHT_GROUP_NUM, AppGlobals.CURTAIN_GROUP_NUM];

/** A device that reports a load fault, with its rooms and groups. */
type Faulty = { btAddr: string; group: readonly number[] };

type GroupSource = Pick<GroupRecord, 'groupId' | 'name'> & Partial<GroupRecord>;

export function groupTile({ groupId, uid, name, sort = 0, transitionTime, rhythmEffective = false }: GroupSource): GroupTile {
  return {
    uid: uid ?? String(groupId), isGroup: true, controlId: groupId, index: 0, apperanceType: '', name, sort, transitionTime,
    isRhythm: rhythmEffective, isLine: 1, isHard: false, members: [], memberCount: 0,
    isHsl: false, isCtl: false, isLevel: false, pid: 0, cid: 0, appId: 0, version: '',
  };
}

/** Gives each group the abilities of its members. Also returns the tiles that no group stands for. */
function joinGroups(units: UnitTile[], groups: GroupTile[]): { shown: UnitTile[]; groups: GroupTile[] } {
  const order = new Map(groups.map((group, i) => [group.controlId, i]));
  const joined = groups.map(group => ({ ...group, members: [] as UnitTile[], memberCount: 0, isLine: 1 }));
  const shown: UnitTile[] = [];
  for (const unit of units) {
    const places = unit.group.flatMap(id => order.get(id) ?? []);
    const group = places.length ? joined[Math.min(...places)] : undefined;
    if (!unit.isLine) {
      // An offline member shows by itself, so that it can be found.
      if (group) group.isLine = 0;
      shown.push(group ? { ...unit, groupName: group.name } : unit);
    } else if (group) {
      group.memberCount = group.members.push(unit);
      group.isHsl ||= unit.isHsl;
      group.isCtl ||= unit.isCtl;
      group.isLevel ||= unit.isLevel;
    } else {
      shown.push(unit);
    }
  }
  return { shown, groups: joined.filter(({ memberCount }) => memberCount > 0) };
}

/** The units of one desk lamp are one tile that addresses them all. */
function joinDeskLamps(tiles: LightTile[]): LightTile[] {
  const lamps = new Map<string, UnitTile[]>();
  return tiles.flatMap(tile => {
    if (tile.isGroup || !DeviceFunctionByPidCidUtil.isLumenoRuveriz159(tile.pid, tile.cid)) return tile;
    const known = lamps.get(tile.controlId);
    const members = known ?? [];
    members.push(tile);
    lamps.set(tile.controlId, members);
    return known ? [] : { ...tile, name: tile.name.split('(')[0], index: AppGlobals.UNIT_MASK_ALL, members };
  });
}

function markFaults(tiles: LightTile[], faults: readonly Faulty[]): void {
  for (const { btAddr, group } of faults) {
    const at = tiles.findIndex(tile => (tile.isGroup ? group.includes(tile.controlId) : tile.controlId === btAddr));
    if (at >= 0) tiles[at] = { ...tiles[at], isHard: true };
  }
}

const withPanel = (tile: LightTile): LightTile =>
  tile.isGroup || tile.apperanceType !== AppGlobals.SWITCH_TYPE ? tile : {
    ...tile,
    buttonIndexs: SwitchLayoutConst.getSwitchButtons(tile.pid, tile.cid),
    layout: SwitchLayoutConst.getSwitchLayout(tile.pid, tile.cid),
  };

/** The tiles of a room, where a group stands for its members. */
export function roomTiles(units: UnitTile[], allGroups: GroupTile[], faults: readonly Faulty[]): LightTile[] {
  const { shown, groups } = joinGroups(units, allGroups);
  const tiles = joinDeskLamps([...shown, ...groups]).map(withPanel);
  markFaults(tiles, faults);
  return tiles.sort((a, b) => a.sort - b.sort);
}

/** The page of a room shows each device by itself, with the name of the group that it belongs to. */
export function deviceTiles(units: UnitTile[], groups: GroupTile[]): LightTile[] {
  const named = units.map(unit => {
    const group = groups.find(({ controlId }) => unit.group.includes(controlId));
    return group ? { ...unit, groupName: group.name } : unit;
  });
  return joinDeskLamps(named).map(withPanel).sort((a, b) => a.sort - b.sort);
}

/** True for a unit in no room, or in one that was deleted. Groups that hold all devices of a kind don't count as rooms. */
export function isRoomless({ group }: Pick<UnitTile, 'group'>, rooms?: ReadonlySet<number>): boolean {
  const places = group.filter(id => id < AppGlobals.GROUP_START_ID && !wholeHome.includes(id));
  return !places.length || places.some(id => rooms?.has(id) === false);
}

/** Rows of the all-devices room: first the devices in no room, then each room that holds a device of this kind. */
export function roomRows(units: UnitTile[], rooms: { groupId: number; name: string }[], noRoomName: string, apperanceType: RoomRow['apperanceType'] = 'light'): RoomRow[] {
  const ids = new Set(rooms.map(({ groupId }) => groupId));
  const used = new Set<number>();
  let hasRoomless = false;
  for (const unit of units) {
    unit.group.forEach(id => used.add(id));
    hasRoomless ||= isRoomless(unit, ids);
  }
  const rows = rooms.filter(({ groupId }) => !wholeHome.includes(groupId) && used.has(groupId)).map(({ groupId, name }): RoomRow => ({ roomId: groupId, name, apperanceType }));
  return hasRoomless ? [{ roomId: -1, name: noRoomName, apperanceType }, ...rows] : rows;
}
