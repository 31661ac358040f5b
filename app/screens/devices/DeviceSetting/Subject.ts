import { AppGlobals } from '../../../core/AppGlobals';
import type { UnitState } from '../../../core/types/mesh';
import { readVersion } from '../../../home/data/newerFirmware';
import { baseRoom, roomKindOf, type RoomKind } from '../../../home/lists/roomLists';
import { unitsAt, unitsNow } from '../../../mesh/devices/units';
import { combinedState, groupNow, unitNow } from '../../../mesh/devices/unitStates';

export interface DeviceSettingParams {
  /** A unit's address, or a group's id. */
  updateControlId: string | number;
  updateIndex: number;
  updateName: string;
  isUpdateGroup: boolean;
  /** The page that opened this one. */
  tag: string;
  updateMemberCount: number;
  /** App id and version, as in "61904 2.4". */
  version: string;
  /** "light" or "curtain". */
  updateApperanceType: string;
  pid: number;
  cid: number;
  /** Called when the page has closed. */
  callback?: () => void;
}

/** A unit by its address, or a group by its id. */
export type Target = { isGroup: false; controlId: string; index: number } | { isGroup: true; controlId: number; index: number };

/** The lamp, curtain or group that is set, as the mesh knows it. */
export class Subject {
  readonly target: Target;
  readonly kind: RoomKind;

  constructor(readonly opened: DeviceSettingParams) {
    const { isUpdateGroup, updateControlId, updateIndex, updateApperanceType } = opened;
    this.target = isUpdateGroup
      ? { isGroup: true, controlId: Number(updateControlId), index: 0 }
      : { isGroup: false, controlId: String(updateControlId), index: updateIndex };
    this.kind = roomKindOf(updateApperanceType);
  }

  /** The unit itself, all units of a desk lamp, or those of the group. */
  private get units(): readonly UnitState[] {
    const { isGroup, controlId, index } = this.target;
    return isGroup ? unitsNow().group(controlId) : unitsAt(controlId, index);
  }

  /** For a desk lamp, its first unit. */
  get unit(): UnitState | undefined {
    return this.target.isGroup ? undefined : this.units[0];
  }

  get appId(): number {
    return readVersion(this.opened.version)?.appId ?? this.unit?.appId ?? 0;
  }

  /** The current room; undefined for none. */
  get roomId(): number | undefined {
    const base = baseRoom(this.kind);
    return this.units[0]?.group.find(id => id > base && id < base + AppGlobals.LIGHT_GROUP_NUM);
  }

  /** What depends on the state of the units, for `useUnits`. */
  readonly currentState = () => {
    const { units, unit, target } = this;
    const { onOff } = target.isGroup ? groupNow(target.controlId) : combinedState(units.map(unitNow));
    const isLevel = this.kind !== AppGlobals.CURTAIN_TYPE && units.some(one => one.isLevel);
    return { onOff, isLevel, isCtl: units.some(({ isCtl }) => isCtl), pid: unit?.pid, roomId: this.roomId };
  };
}
