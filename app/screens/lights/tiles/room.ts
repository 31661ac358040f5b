import { AppGlobals } from '../../../core/AppGlobals';
import type { GroupRecord } from '../../../core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import type { FaultRecord, GroupTile, LightTile, RoomRow, UnitTile, WholeRoom } from './types';

const FAULT_SHOWN_SECONDS = 10;

type GroupSource = Pick<GroupRecord, 'groupId' | 'name'> & Partial<GroupRecord>;

export function groupTile({ groupId, uid, name, sort = 0, transitionTime, rhythmEffective = false }: GroupSource): GroupTile {
  return {
    uid: uid ?? String(groupId), isGroup: true, controlId: groupId, index: 0, apperanceType: '', name, sort, transitionTime,
    isRhythm: rhythmEffective, isLine: 1, isHard: false, memberCount: 0, onOff: false, level: 0,
    isHsl: false, isCtl: false, isLevel: false, temperature: 0, hue: 0, saturation: 0, pid: 0, cid: 0, appId: 0, version: '',
  };
}

export function wholeRoom(tiles: LightTile[]): WholeRoom {
  const whole: WholeRoom = { allValue: 0, allOnOff: false, allHsl: false, allCtl: false, allLevel: false };
  for (const tile of tiles) {
    if (tile.apperanceType === AppGlobals.SWITCH_TYPE || !tile.isLine) continue;
    whole.allOnOff ||= tile.onOff;
    whole.allHsl ||= tile.isHsl;
    whole.allCtl ||= tile.isCtl;
    whole.allLevel ||= tile.isLevel;
    if (tile.isLevel) whole.allValue = Math.max(whole.allValue, tile.level);
  }
  return whole;
}

/** Each group takes its state from its members; answers which tiles a group stands for. */
function joinGroups(units: UnitTile[], groups: GroupTile[]): { shown: UnitTile[]; groups: GroupTile[] } {
  const order = new Map(groups.map((group, i) => [group.controlId, i]));
  const joined = groups.map(group => ({ ...group, onOff: false, level: 0, memberCount: 0, isLine: 1 }));
  const shown: UnitTile[] = [];
  for (const unit of units) {
    const places = unit.group.flatMap(id => order.get(id) ?? []);
    const group = places.length ? joined[Math.min(...places)] : undefined;
    if (!unit.isLine) {
      // An offline member shows by itself, so that it can be found.
      if (group) group.isLine = 0;
      shown.push(group ? { ...unit, groupName: group.name } : unit);
    } else if (group) {
      group.memberCount++;
      group.level = Math.max(group.level, unit.level);
      group.onOff ||= unit.onOff;
      group.isHsl ||= unit.isHsl;
      group.isCtl ||= unit.isCtl;
      group.isLevel ||= unit.isLevel;
    } else {
      shown.push(unit);
    }
  }
  return { shown, groups: joined.filter(group => group.memberCount > 0) };
}

/** The units of one desk lamp are one tile that addresses them all. */
function joinDeskLamps(tiles: LightTile[]): LightTile[] {
  const lamps = new Map<string, UnitTile>();
  return tiles.flatMap(tile => {
    if (tile.isGroup || !DeviceFunctionByPidCidUtil.isLumenoRuveriz159(tile.pid, tile.cid)) return tile;
    const first = lamps.get(tile.controlId);
    if (first) {
      first.onOff ||= tile.onOff;
      if (tile.onOff) first.level = Math.max(first.level, tile.level);
      return [];
    }
    const lamp = { ...tile, name: tile.name.split('(')[0], index: AppGlobals.UNIT_MASK_ALL };
    lamps.set(tile.controlId, lamp);
    return lamp;
  });
}

function markFaults(tiles: LightTile[], faults: FaultRecord[], nowSeconds: number): void {
  for (const { btAddr, group, timeStamp } of faults) {
    if (nowSeconds - timeStamp > FAULT_SHOWN_SECONDS) continue;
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

/** What a room shows, and the values of its full-control row. */
export function roomTiles(units: UnitTile[], allGroups: GroupTile[], faults: FaultRecord[], nowSeconds: number): { tiles: LightTile[]; whole: WholeRoom } {
  const { shown, groups } = joinGroups(units, allGroups);
  const tiles = joinDeskLamps([...shown, ...groups]).map(withPanel);
  markFaults(tiles, faults, nowSeconds);
  tiles.sort((a, b) => a.sort - b.sort);
  return { tiles, whole: wholeRoom([...units, ...groups]) };
}

/** The all-devices room lists the rooms that hold a light, first of all the lights in no room. */
export function roomRows(units: UnitTile[], rooms: { groupId: number; name: string }[], noRoomName: string): RoomRow[] {
  const ids = new Set(rooms.map(({ groupId }) => groupId));
  const used = new Set<number>();
  let hasRoomless = false;
  for (const unit of units) {
    const places = unit.group.filter(id => id < AppGlobals.GROUP_START_ID);
    places.forEach(id => used.add(id));
    hasRoomless ||= places.every(id => id === 0) || places.some(id => !ids.has(id));
  }
  const rows = rooms.filter(({ groupId }) => groupId !== 0 && used.has(groupId)).map(({ groupId, name }): RoomRow => ({ roomId: groupId, name, apperanceType: 'light' }));
  return hasRoomless ? [{ roomId: -1, name: noRoomName, apperanceType: 'light' }, ...rows] : rows;
}

/** Keeps the tile of before wherever nothing about it changed, so that only changed tiles are drawn again. */
export function keepUnchanged<Tile extends object>(before: Tile[], after: Tile[], key: (tile: Tile) => unknown): Tile[] {
  const old = new Map(before.map(tile => [key(tile), tile]));
  const kept = after.map(tile => keepSame(old.get(key(tile)), tile));
  return kept.length === before.length && kept.every((tile, i) => tile === before[i]) ? before : kept;
}

/** The object of before when the new one holds the same. */
export const keepSame = <Value extends object>(before: Value | undefined, after: Value): Value => (before && isSame(before, after) ? before : after);

function isSame(a: object, b: object): boolean {
  const [left, right] = [a as Record<string, unknown>, b as Record<string, unknown>];
  const keys = Object.keys(left);
  return keys.length === Object.keys(right).length && keys.every(key => {
    const [x, y] = [left[key], right[key]];
    return x === y || (Array.isArray(x) && Array.isArray(y) && x.length === y.length && x.every((value, i) => value === y[i]));
  });
}
