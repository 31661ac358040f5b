import { AppGlobals } from '../../core/AppGlobals';
import { controlledKinds, type DeviceKind } from '../../core/deviceKinds';
import { unitKey } from '../../core/homeDocuments';
import type { DeviceUnit, DeviceUnitGroup } from '../../core/types/cloud';
import { productAbilities } from '../../mesh/devices/unitRules';
import { baseRoom, roomKinds } from '../lists/roomLists';

/** The unit that a unit of the project is copied to. */
export interface CloneTarget {
  cloneControlId: string;
  cloneIndex: number;
  cloneName: string;
  /** The light room of a light, a curtain or a switch, and the sensor room of a sensor. */
  cloneRoomId: number;
  /** The product, as panels of different products may have the same number of keys. */
  clonePid: number;
  cloneCid: number;
}

/** A unit in a room of the project, and its target once one is chosen. */
export interface CloneSourceRow extends Partial<CloneTarget> {
  controlId: string;
  unitIndex: number;
  name: string;
  apperanceType: DeviceKind;
  pid: number;
  cid: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
}

export type ChosenRow = CloneSourceRow & CloneTarget;

const { SWITCH_TYPE, SENSOR_TYPE } = AppGlobals;

const isOf = (...kinds: DeviceKind[]) => ({ apperanceType }: Pick<CloneSourceRow, 'apperanceType'>): boolean => kinds.includes(apperanceType);

/** Lights and curtains, followed by the switches and sensors. `roomId` is the id of the light room. */
export function sourceRows(roomId: number, units: readonly DeviceUnit[], links: readonly DeviceUnitGroup[]): CloneSourceRow[] {
  const roomIds = roomKinds.map(kind => baseRoom(kind) + roomId);
  const inRoom = new Set(links.filter(({ groupId }) => roomIds.includes(Number(groupId))).map(unitKey));
  const rows = units.filter(unit => inRoom.has(unitKey(unit))).map(({ bdAddr, unit, name, appearanceType, pid, cid }): CloneSourceRow => {
    const { isHsl, isCtl, isLevel } = productAbilities(pid, cid);
    return { controlId: bdAddr, unitIndex: Number(unit), name, apperanceType: appearanceType, pid, cid, isHsl, isCtl, isLevel };
  });
  return [...rows.filter(isOf(...controlledKinds)), ...rows.filter(isOf(SWITCH_TYPE, SENSOR_TYPE))];
}

export interface Chosen {
  /** And curtains. */
  lights: ChosenRow[];
  switches: ChosenRow[];
  sensors: ChosenRow[];
  /** Where the scenes go: the room of the first light; 0 without any. */
  roomId: number;
}

export function chosenAmong(rows: readonly CloneSourceRow[]): Chosen {
  const chosen = rows.filter((row): row is ChosenRow => !!row.cloneControlId);
  const lights = chosen.filter(isOf(...controlledKinds));
  return { lights, switches: chosen.filter(isOf(SWITCH_TYPE)), sensors: chosen.filter(isOf(SENSOR_TYPE)), roomId: lights[0]?.cloneRoomId ?? 0 };
}
