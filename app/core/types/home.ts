/** What the home tab shows, and the lists of a home that only the phone keeps. Types only. */
import type { DeviceKind } from '../deviceKinds';
import type { AirSystem2DeviceView, AirSystemRecord, ButtonCmdDest, DeviceButtonRecord, DeviceSensor, SceneRecord, SensorModeText } from './cloud';
import type { DeviceUnitRecord } from './mesh';

/** An air gateway of the home. One of the second generation has `ip` in place of `gatewayIp`. */
export interface HomeAirSystem {
  uid: string;
  index: number;
  /** "system1" or "system2". */
  type: string;
  versionType?: string;
  /** "air", "orvane", "HVAC" or "newAir". */
  systemType: string;
  name: string;
  gatewayIp?: string;
  ip?: string;
  port?: string;
}

/** Every record of the first generation, gateways included, or a unit of the second. */
export type HomeAirDevice = (AirSystemRecord | AirSystem2DeviceView) & { type?: string; versionType: string };

/** What a tap on a group or unit tile switches. */
interface ControlTile {
  /** The group's id or the device's address text. */
  quickId: number | string;
  name: string;
  onOff: boolean;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  isGroup: boolean;
  /** Unit number; 0 for a group. */
  index: number;
  /** The tile's icon and control. */
  apperanceType: DeviceKind;
  appId: number;
  /** The product whose icon a curtain tile shows. */
  pid?: number;
  cid?: number;
  /** Shown online. */
  isLine: boolean;
  sort?: number;
}

export interface QuickGroupTile extends ControlTile {
  isGroup: true;
  level: 0;
  rssi: 0;
}

export interface QuickUnitTile extends ControlTile {
  isGroup: false;
  isOnOff: boolean;
}

/** Opens the climate systems. */
export interface QuickAirTile {
  btAddr: -3;
  apperanceType: -3;
  gatewayIp: string | 0;
  port: string | 0;
  name: string;
  /** Empty while the home has no system. */
  systemType: string;
  sort?: number;
}

/** Opens the bus systems; virtual experience only. */
export interface QuickBusTile {
  btAddr: -2;
  apperanceType: -2;
}

/** Opens the editor of the quick operations; always the last tile. */
export interface QuickAddTile {
  btAddr: -1;
  apperanceType: -1;
}

export type QuickOperationItem = QuickGroupTile | QuickUnitTile | QuickAirTile | QuickBusTile | QuickAddTile;

/** A scene of the home tab; `flag` is the tile's pressed look. The list ends with the tile that adds one. */
export type SceneTile = (Partial<SceneRecord> & { sceneId: number; name: string; icon: number; flag?: boolean }) | { sceneId: -1 };

/** A pinned group or unit, as a share code carries it. */
export interface VisitorQuick {
  /** "group", or another value for a unit. */
  destType: string;
  groupId?: number;
  bdAddr?: string;
  unit?: number;
  name: string;
}

export type VisitorAirSystem = Pick<HomeAirSystem, 'name' | 'systemType' | 'gatewayIp' | 'port'>;

/** One row of the home and network picker. */
export interface HomeNetItem {
  /** Mesh id of the network. */
  netId: string;
  /** The home's name. */
  name: string;
  pwd: string;
  /** The home's uid. */
  uuid: string;
  netName: string;
  /** A home to switch to, or else a network of the current home. */
  isHome: boolean;
  status?: 1;
  sort?: number;
}

/** A mesh of one of the account's homes, as `homeMesh` keeps them. */
export interface AccountMesh {
  homeUid: string;
  meshId: string;
  password: string;
  name: string;
}

/** Settings of a key or a sensor unit that the server may not have yet. */
export type UnfinishedRecord = { bdAddr: string } & (
  | { index: number; button: Partial<Pick<DeviceButtonRecord, 'name' | 'cmds' | 'actionTime'>> }
  | { unit: number; sensorMode: SensorModeText; actions: readonly Omit<DeviceSensor, 'uid' | 'bdAddr' | 'unit' | 'sensorMode'>[] }
);

/** A battery device that has joined the mesh, but that the server may not know yet. */
export interface NewBatteryDevice {
  unit: DeviceUnitRecord;
  name: string;
  /** A room that is still to be made has a name only. */
  room: { groupId?: number; name: string };
}

/** A device, one of its units or a group that was removed, but that the server may still list. */
export interface Removal {
  bdAddr?: string;
  unit?: number;
  groupId?: number;
}

/** Number of a scene or of a group. */
export interface SceneOrGroupId {
  sceneId?: number;
  groupId?: number;
}

export interface MissedNumbers {
  /** In the order in which they were given out. */
  numbers: (SceneOrGroupId & { place: number })[];
  /** For each device that was offline, the `place` of the first number that it has missed. */
  since: Record<string, number>;
}

/**
 * A deleted scene or group that a device may still use, although its number will be assigned again. With `button` the device is
 * a panel whose key recalled the scene or switched the group. With `sensorMode` it is a sensor, and `button` is one of its slots.
 */
export interface PendingDeletion extends SceneOrGroupId {
  bdAddr: string;
  button?: number;
  /** Other targets of the key. */
  rest?: ButtonCmdDest[];
  /** The function of the key for them; without it each has its own command. */
  func?: number;
  sensorMode?: SensorModeText;
  /** `uid` of the records for other targets that the sensor controls with the same link. */
  others?: string[];
}

/** The mesh of a home that is run through Apple Home. */
export interface HomekitMesh {
  /** The home's id in Apple Home. */
  uuid: string;
  name: string;
  meshId: string;
  password: string;
}
