import type { DeviceKind } from '../../../core/deviceKinds';

/** The part of a tile that changes with the home's records. Its on/off state and level come from `tileState`. */
interface Listed {
  /** List key. */
  uid: string;
  name: string;
  /** 1 online, 0 offline. */
  isLine: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  isRhythm: boolean;
  /** A short circuit or too much power was reported within the last seconds. */
  isHard: boolean;
  sort: number;
  pid: number;
  cid: number;
  appId: number;
  version: string;
}

export interface UnitTile extends Listed {
  isGroup: false;
  /** Address text. */
  controlId: string;
  /** Unit within the device; all of them for a desk lamp that is shown as one. */
  index: number;
  apperanceType: DeviceKind;
  group: number[];
  /** Name of the unit's user group, if the group has no tile for the unit. */
  groupName: string;
  unitCount: number;
  /** The units of a desk lamp that is shown as one. */
  members?: readonly UnitTile[];
  /** Switches only. */
  buttonIndexs?: number;
  layout?: string;
}

export interface GroupTile extends Listed {
  isGroup: true;
  /** Group id. */
  controlId: number;
  index: 0;
  apperanceType: '';
  /** The members that the group's tile stands for. */
  members: readonly UnitTile[];
  memberCount: number;
  transitionTime?: number;
}

/** One row of a list: a unit, or a user group that stands for its members. */
export type LightTile = UnitTile | GroupTile;

/** One row of the all-devices room. */
export interface RoomRow {
  /** -1 for the devices in no room. */
  roomId: number;
  name: string;
  apperanceType: 'light' | 'curtain' | 'sensor';
}

/** What a list shows. */
export interface RoomContent {
  tiles: LightTile[];
  /** In place of tiles in the all-devices room. */
  rows: RoomRow[];
  /** All that "Full control" acts on. */
  units: UnitTile[];
}

/** What the full-control row acts on and shows. */
export interface WholeRoom {
  allValue: number;
  allOnOff: boolean;
  /** Of the lamps that are on. */
  colours: readonly string[];
  allHsl: boolean;
  allCtl: boolean;
  allLevel: boolean;
}
