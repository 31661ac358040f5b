import { AppGlobals } from '../../../core/AppGlobals';
import { hasTile, traitsOf, type DeviceKind } from '../../../core/deviceKinds';
import type { DeviceUnit } from '../../../core/types/cloud';
import type { UnitView } from '../../../core/types/mesh';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { UnitTile } from './types';

/** Behind every light that the user has sorted. */
const LAST = Number.MAX_SAFE_INTEGER;

/** Which units a list is made of. */
export interface UnitFilter {
  kinds: readonly DeviceKind[];
  /** The rooms of the units; undefined for the whole home. */
  rooms?: readonly number[];
}

export const isIn = ({ kinds, rooms }: UnitFilter, kind: DeviceKind, group: readonly number[] = []): boolean =>
  kinds.includes(kind) && (!rooms || rooms.some(id => group.includes(id)));

/** True for panels and sensors, which stay behind the tiles that users can sort. */
export const isLast = (kind: string): boolean => hasTile(kind) && !traitsOf(kind).isControlled;

const keyOf = (address: string, unit: number) => `${address}${unit}`;

/** A unit as the mesh reports it. */
export function liveTile(unit: UnitView): UnitTile {
  const { controlId, index, name, apperanceType, group, isHsl, isCtl, isLevel, pid, cid, appId, version, unitCount } = unit;
  return {
    uid: keyOf(controlId, index), isGroup: false, controlId, index, name, apperanceType, group,
    isHsl: !!isHsl, isCtl: !!isCtl, isLevel: !!isLevel, isRhythm: !!unit.isRhythm, isLine: 1, isHard: false,
    sort: unit.sort ?? 0, pid, cid, appId, version: version ?? '', unitCount: unitCount ?? -1, groupName: '',
  };
}

/** A unit that the server knows and the mesh has not reported. */
function cachedTile(record: DeviceUnit, isLine: number): UnitTile {
  const { bdAddr, unit, name, appearanceType, sort, pid, cid, appId, group = [] } = record;
  return {
    uid: keyOf(bdAddr, unit), isGroup: false, controlId: bdAddr, index: unit, name, apperanceType: appearanceType, group,
    isHsl: false, isCtl: false, isLevel: false, isRhythm: false, isLine, isHard: false,
    sort: isLast(appearanceType) ? LAST : sort, pid, cid, appId, version: '',
    unitCount: DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid) ? (record.units ?? -1) : -1,
    groupName: '',
  };
}

function pendingTile(record: DeviceUnit): UnitTile {
  const { isHsl, isCtl, isLevel } = MeshUtil.productAbilities(record.pid, record.cid);
  return { ...cachedTile(record, 1), isHsl, isCtl, isLevel };
}

/** The units of a place. The server's records take precedence over the mesh; while devices are awaited, all count as online. */
export function roomUnits(live: UnitView[], cached: readonly DeviceUnit[], place: UnitFilter, awaitsDevices: boolean): UnitTile[] {
  const known = new Map(
    cached
      .filter(({ appearanceType, group }) => isIn(place, appearanceType, group))
      .map(record => [keyOf(record.bdAddr, record.unit), record]),
  );
  // The mesh may still report the room that a hidden load or a battery sensor has left.
  const mayHaveLeft = new Set(cached.flatMap(({ visible, bdAddr, unit, pid, cid }) => (
    visible && !DeviceFunctionByPidCidUtil.isPowerSensor(pid, cid) ? [] : keyOf(bdAddr, unit)
  )));
  const tiles: UnitTile[] = [];
  for (const unit of live) {
    const tile = liveTile(unit);
    const record = known.get(tile.uid);
    known.delete(tile.uid);
    if (!record?.visible && mayHaveLeft.has(tile.uid)) continue;
    if (record) {
      tile.name = record.name;
      tile.group = record.group ?? [];
      tile.sort = isLast(tile.apperanceType) ? LAST : record.sort;
      tile.isRhythm = record.appearanceType === AppGlobals.LIGHT_TYPE && !!record.attr?.light?.rhythmEffective;
    } else {
      tile.sort = 0;
    }
    if (isIn(place, tile.apperanceType, tile.group)) tiles.push(tile);
  }
  for (const record of known.values()) {
    if (!record.visible) continue;
    if (awaitsDevices) tiles.push(pendingTile(record));
    else tiles.push(cachedTile(record, DeviceFunctionByPidCidUtil.isPowerSwitch(record.pid, record.cid) ? 1 : 0));
  }
  return tiles;
}
