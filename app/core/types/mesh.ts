/** What the mesh bridge reports and what the app makes of it. Types only. */
import type { DeviceKind } from '../deviceKinds';

/** Raw mesh values, 0 to 65535. */
interface ColourState {
  hue: number;
  saturation: number;
  lightness: number;
}

/** Raw mesh values, as `ColourState`. */
interface WhiteState {
  temperature: number;
  lightness: number;
}

/** One unit of a node. It returns to the `restore` values when it is switched on again. */
export interface UnitInfo {
  onoff: boolean | number;
  /** Rooms and groups that the unit belongs to. */
  groupList: number[];
  /** The function that the unit last ran, such as colour or colour temperature. */
  functionId: number;
  level: number;
  restoreLevel: number;
  hsl: ColourState;
  restoreHsl: ColourState;
  ctl: WhiteState & { deltaUv: number };
  restoreCtl: WhiteState;
  levelToggleUP: unknown;
  temperatureToggleUP: unknown;
}

/** One node of the mesh, as the bridge reports it. */
export interface BridgeDevice {
  btAddrStr: string;
  /** Four bytes. */
  vAddr: number[];
  /** Empty, absent or "null" when the node holds no name. */
  deviceName?: string | null;
  /** Ids and versions may carry more bits than they have: 16 for ids, 8 for versions. */
  appId: number;
  productId: number;
  companyId: number;
  versionMajor: number;
  versionMinor: number;
  /** The version as text, which is only shown. */
  ver: string;
  profileVer: number;
  rssi: number;
  /** Signal strength of the node's neighbours. */
  child_rssi_list?: unknown[];
  /** The first entry holds the node's mesh id. */
  vendorList: { data: string }[];
  unitInfoList: UnitInfo[];
}

/** Identity, features and state of a unit, in every list of units. */
export interface UnitState {
  /** The device's address text. With `index` it names the unit. */
  controlId: string;
  index: number;
  name: string;
  apperanceType: DeviceKind;
  /** Rooms and groups. */
  group: number[];
  appId: number;
  pid: number;
  cid: number;
  version: string;
  /** Features that the firmware supports. */
  deviceFunction: string[];
  onOff: boolean;
  /** Percent. */
  level: number;
  /** Raw mesh values, as are `hue`, `saturation` and `deltaUv`. */
  temperature: number;
  hue: number;
  saturation: number;
  deltaUv?: number;
  /** The function that the unit last ran. */
  functionId?: number;
  /** Slats, in percent. */
  angle?: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  isSensor: boolean;
}

/** One controllable unit of the joined mesh, or the buttons of a panel that also drives loads. */
export interface DeviceUnitRecord extends UnitState {
  /** Raw mesh level that `level` was computed from. */
  bright: number;
  deltaUv: number;
  angle: number;
  isOnOff: boolean;
  /** Units of the device; twice as many where a switch can become a sensor. */
  unitCount: number;
  groupName: string;
  isLine: number;
  sort: number;
  levelToggleUP: unknown;
  temperatureToggleUP: unknown;
  functionId: number;
  rssi: number;
  profileVer: number;
  meshId: string;
  versionMajor: number;
  versionMinor: number;
  /** State of the sensor's own load where a device has several. */
  motionOnOff: boolean;
}

/** A unit as screens list it: with the name that the user gave it and, while it is off, level 0. */
export interface UnitView extends UnitState {
  isGroup: false;
  type?: 0;
  isChecked?: boolean;
  isSetting?: number;
  isLine?: number;
  sort?: number;
  airType?: number;
  bright?: number;
  motionOnOff?: boolean;
  isOnOff?: boolean;
  unitCount?: number;
  groupName?: string;
  rssi?: number;
  profileVer?: number;

  // in the list of devices
  airIndex?: number;
  visible?: boolean;

  // in the demo home
  isLoad?: boolean;
  isRhythm?: boolean;
  /** Milliseconds. */
  transitionTime?: number;
  /** Percent. */
  maxBrightness?: number;
}

/** One air system behind an air panel. */
export interface AirUnitView {
  /** The panel's address text, as `id`. */
  controlId: string;
  id: string;
  index: number;
  airIndex?: number;
  name: string;
  apperanceType: 'HVAC';
  systemType: 'HVAC';
  type: 'HVAC';
  /** 1 air conditioner, 2 floor heating, 3 fresh air. */
  airType: number;
  airTypeData: number[];
  onOff: boolean;
  windSpeed: number;
  /** The fan speed is set automatically. */
  isAuto?: boolean;
  /** 8 while it is off. */
  mode: number;
  /** The mode to which the unit returns when it is switched on. */
  initMode?: number;
  /** Degrees. */
  settingTemperature: number;
  environmentTemperature: number;
  roomId: number;
  group: number[];
  isGroup: false;
  isLine: true;
  isChecked: boolean;
  version: string;
  appId: number;
  pid: number;
  cid: number;
  bright: number;
  motionOnOff: boolean;
  sort?: number;
  visible?: boolean;
  unitCount?: number;
}

export type ListedUnit = UnitView | AirUnitView;

/** A room or group as screens list it. */
export interface GroupView {
  /** The group's id. */
  controlId: number;
  name: string;
  /** At least one member is on. */
  onOff: boolean;
  group: number[];
  isGroup: true;
  index: 0;
  apperanceType: '';
  type: 1;
  isChecked: boolean;
  isSetting: number;
  level: number;
  temperature: number;
  hue: number;
  saturation: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  isLine?: number;
  sort?: number;
  isRhythm?: boolean;
}

/** State of a group id that at least one unit belongs to. */
export interface GroupState {
  groupId: number;
  onOff: boolean;
}

/** A name that the mesh keeps for a room or group. */
export interface MeshGroupName {
  groupId: number | string;
  name?: string | null;
}

/** State of one unit in a status report of the mesh. */
export interface UnitReport {
  unit: number;
  /** 1 on, 0 off. */
  onoff: number;
  /** Raw mesh values. */
  level: number;
  temperature: number;
  hue: number;
  saturation: number;
  functionId: number;
  deltaUv?: number;
}

/** Reports by address text. */
export type StatusMap = Record<string, UnitReport[]>;
