/** Records that the cloud keeps and the phone caches. Types only. */
import type { DeviceKind } from '../deviceKinds';

/** An entry of the account's home list. */
export interface HomeSummary {
  uuid: string;
  name: string;
  homes: HomeNetwork[];
}

export interface HomeNetwork {
  meshId: string;
  password: string;
  name: string;
}

export interface HomeRecord {
  uid: string;
  name: string;
  description?: string;
  location?: string;
}

/** One mesh (area) of a home. */
export interface MeshRecord {
  homeUid: string;
  meshId: string;
  pwd: string;
  name: string;
  /** The server's own id of the mesh, `MESH_UID` while it is the current one. */
  uid: string;
  sort?: number;
}

/** One node of the mesh. */
export interface DeviceRecord {
  /** Unique within the home. */
  bdAddr: string;
  name: string;
  /** Firmware application id. */
  appId: number;
  pid: number;
  cid: number;
  /** How many units the node has. */
  units: number;
  /** "appId major.minor", all decimal; empty while unknown. */
  version: string;
  /** The mesh that the node was added under. */
  meshId: string;
  /** Server uid of the area that the node belongs to; empty when none. */
  homeMeshUid: string;
  /** After a replacement, the hardware that now stands in for this node. */
  physicalBdAddr?: string;
}

export interface UnitAttrLightImpl {
  /** Percent. */
  maxBrightness?: number;
  /** Percent. */
  minBrightness?: number;
  /** Milliseconds. */
  transitionTime?: number;
  /** Driver output current; 0 while not set. */
  current?: number;
  /** Rated power; 0 while not set. */
  maxPower?: number;
  /** The unit follows its own daylight rhythm. */
  rhythmEffective?: boolean;
}

export interface UnitAttrPanelImpl {
  /** Backlight level and the daily window in which it applies. */
  bgLevel?: number;
  bgStartHour?: number;
  bgStartMinute?: number;
  bgEndHour?: number;
  bgEndMinute?: number;
}

export interface SensorDest {
  destType: 'unit' | 'group' | 'scene';
  bdAddr?: string;
  unit?: number;
  groupId?: number;
  sceneId?: number;
}

export interface UnitAttrSensorImpl {
  /** 6550 low, 32750 medium, 65535 high. */
  sensitivity?: number;
  /** Older configurations keep here what the sensor does, with the values below for all its targets. */
  dests?: SensorDest[];
  /** A number, as the sensor itself counts its modes. */
  sensorMode?: number;
  function?: number;
  step1Time?: number;
  step1Level?: number;
  step1Para1?: number;
  step1Para2?: number;
  offDuration?: number;
  luxLimit?: number;
  timeType?: number;
  startHour?: number;
  startMin?: number;
  endHour?: number;
  endMin?: number;
}

export interface UnitAttrGateWayImpl {
  /** The gateway's key exchange has completed. */
  publicKey?: boolean;
}

/** Settings by kind; normally only the member of the unit's own kind is there. Replaced whole by an update. */
export interface DeviceUnitAttrImpl {
  light?: UnitAttrLightImpl;
  panel?: UnitAttrPanelImpl;
  sensor?: UnitAttrSensorImpl;
  gateWay?: UnitAttrGateWayImpl;
}

/** One controllable unit, known by `bdAddr` and `unit`. */
export interface DeviceUnit {
  bdAddr: string;
  /** From 0. */
  unit: number;
  name: string;
  /** "light", "curtain", "switch", "sensor", "gateway", "module485" or "HVAC". */
  appearanceType: DeviceKind;
  attr: DeviceUnitAttrImpl;
  sort: number;
  visible: boolean;
  /** Shown among the home tab's quick operations. */
  quick: boolean;
  pid: number;
  cid: number;
  appId: number;
  /** How many units the device has. */
  units?: number;
  /** Ids of the unit's rooms and groups; only in the cached `homeDeviceUnitGroups`. */
  group?: number[];
}

export interface DeviceUnitGroup {
  bdAddr: string;
  unit: number;
  /** Some servers send decimal text. */
  groupId: number | string;
}

export interface HomeGateway {
  bdAddr: string;
}

export type GroupType = 'lightGroupType' | 'curtainGroupType' | 'sensorGroupType' | 'groupGroupType';

/** A room's group for its lights, curtains or sensors, or a user group inside a room. */
export interface GroupRecord {
  groupId: number;
  uid: string;
  name: string;
  groupType: GroupType;
  /** The room of a user group. */
  parentGroupId?: number;
  /** User groups only: "lightRoomType", "curtainRoomType"; any other value is a sensor room. */
  roomType?: string;
  sort: number;
  icon?: number;
  /** Milliseconds. */
  transitionTime: number;
  rhythmEffective: boolean;
  quick: boolean;
}

/** Version of a group's name; a home has one for each group id from 0 to 255. */
export interface GroupVersion {
  ver: number;
  groupId?: number;
}

/** One unit or group in a scene. */
export interface SceneItem {
  destType: 'unit' | 'group';
  bdAddr?: string;
  unit?: number;
  groupId?: number;
  name: string;
  appearanceType: DeviceKind;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  onOff: boolean;
  /** Percent; an HVAC item's mode. */
  level: number;
  /** 16-bit mesh level, -1 when `hue` counts; an HVAC item's temperature times 10. */
  temperature: number;
  /** 16-bit hue, -1 when `temperature` counts; an HVAC item's wind speed. */
  hue: number;
  saturation: number;
  /** Milliseconds; 0 is the device's default, 1 an explicit zero. `delayTime` likewise. */
  transitionTime: number;
  delayTime: number;
  deltaUV?: number;
  /** Empty or absent for a fixed state. */
  rhythmType?: string;
  /** "airConditioner", "floorHeating", "ventilationSystem"; empty for other kinds. */
  airType?: string;
}

export interface SceneRecord {
  /** 256 and 257 are the fixed all-on and all-off scenes. */
  sceneId: number;
  name: string;
  icon: number;
  sort: number;
  /** Shown among the home tab's scene tiles. */
  quick: boolean;
  /** The scene's room; 0 for the whole home. */
  groupId: number;
  items: SceneItem[];
}

/** One of the six points of a unit's or a group's daylight rhythm. */
export interface RhythmPoint {
  uid: string;
  destType: 'unit' | 'group';
  bdAddr?: string;
  unit?: number;
  groupId?: number;
  sceneId?: number;
  /** Place in the day, 0 to 5. */
  key: number;
  /** Percent, as is `temp`. */
  level: number;
  temp: number;
  /** "H:MM"; empty when the sun decides. */
  time: string;
  flag: boolean;
}

/** What a button command acts on. */
export interface ButtonCmdDest {
  destType: 'scene' | 'group' | 'unit';
  sceneId?: number;
  groupId?: number;
  bdAddr?: string;
  unit?: number;
  percent: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  level: number;
  temperature: number;
  hue: number;
  /** Commands in the older frame format carry neither this nor `notAuto`. */
  saturation?: number;
  deltaUV?: number;
  onOff: boolean;
  /** The opposite of `sceneAuto`: the scene is recalled without its automatic mode. */
  notAuto?: boolean;
}

export interface DeviceButtonCMDImpl {
  /** `BTN_FUNC_…`, 1 to 18. */
  function: number;
  dests: ButtonCmdDest[];
}

/** One button of a panel, or one learnt event of an RS-485 module. */
export interface DeviceButtonRecord {
  bdAddr: string;
  index: number;
  name: string;
  action: string;
  actionTime?: number;
  cmds: DeviceButtonCMDImpl[];
}

/** Sensor mode as the server names it; "normal" and "constantIllumination" are swapped compared with the names in the app. */
export type SensorModeText = 'exists' | 'nobody' | 'normal' | 'constantIllumination';

/** What one sensor unit does to one target. */
export interface DeviceSensor {
  uid: string;
  bdAddr: string;
  /** The sensor's own unit. */
  unit: number;
  sensorMode: SensorModeText;
  destType: 'unit' | 'group' | 'scene';
  destBdAddr?: string;
  destUnit?: number;
  destGroup?: number;
  destScene?: number;
  function: number;
  step1Time: number;
  step1Level: number;
  step1Para1: number;
  step1Para2: number;
  offDuration: number;
  /** Motion above this light level is ignored; 0 is no limit. The "normal" mode holds its target illuminance here. */
  luxLimit: number;
  /** 0 all day, 1 the window from start to end, 2 daytime, 3 night. */
  timeType: number;
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  level: number;
  temperature: number;
  hue: number;
  saturation: number;
  deltaUV: number;
  onOff: boolean;
}

/** The new place of a group, unit or scene in its list. */
export type SortItem =
  | { resourceType: 'group'; groupId: number; sort: number }
  | { resourceType: 'unit'; bdAddr: string; unit: number; sort: number }
  | { resourceType: 'scene'; sceneId: number; sort: number };

/** An air gateway (`index` -1) or one of its units, first generation. */
export interface AirSystemRecord {
  uid: string;
  index: number;
  /** "air", "orvane" or "newAir". */
  systemType: string;
  name: string;
  /** LAN address and port, gateways only. */
  gatewayIp?: string;
  port?: string;
  /** The room, units only. */
  groupId?: number;
  onOff?: boolean;
  windSpeed?: number;
  mode?: number;
  /** Whole degrees, as is `environmentTemperature`. */
  settingTemperature?: number;
  environmentTemperature?: number;
}

/** An air gateway of the second generation, known by its name. */
export interface AirSystem2Record {
  uid: string;
  name: string;
  ip: string;
  port: string;
  systemType: string;
}

/** A unit of a second-generation air gateway. */
export interface AirSystem2DeviceView {
  uid?: string;
  /** The unit's id on its gateway. */
  index: number;
  airSystemName: string;
  name: string;
  systemType: string;
  groupId: number;
  onOff: boolean;
  windSpeed: number;
  mode: number;
  settingTemperature: number;
  environmentTemperature: number;
}

/** A mesh panel that drives a second-generation air unit. */
export interface AirSystem2PanelView {
  uid?: string;
  bda?: string;
  airSystemName: string;
  airSystemDeviceIndex: number;
}

/** The service provider of a home. */
export interface HomeCustomer {
  company?: string;
  addr?: string;
  contact?: string;
  phone?: string;
  email?: string;
}

export interface ProductLight {
  /** Built-in colour loops: "RGB", "RGB2", "ColorTemperature", "RGBAndColorTemperature". */
  loops: string[];
  notFadeDuration?: boolean;
  /** Empty, "ctlUseXY1", or "unitsFuncs=" and one bracketed list of function ids for each unit. */
  layout: string;
  /** Output power steps, each with the level percent that yields it. */
  powers: { power: number; percent: number }[] | null;
  /** Hertz. */
  pwmFreqs: number[] | null;
  /** A light-mode program in groups of six: function, three values, transition time, wait time. */
  autoColorTemperatureDemo: number[] | null;
  /** Minimum, maximum and step in kelvin. */
  colorTemperatureMode: number[] | null;
}

/** One product of one company in the catalogue. */
export interface ProductInfo {
  companyId: number;
  productId: number;
  /** Appearance number as decimal text. */
  deviceType: string;
  /** Profile function ids. */
  functions: number[];
  attributes: {
    lowPower?: boolean;
    /** Buttons of a panel. */
    switches?: number;
    timeSet?: boolean;
    backgroundBrightness?: boolean;
    gatewayType?: string;
    curtainType?: string;
    /** Load units; 0 is the reader's default. */
    units?: number;
    /** Products of the same company that this device can be turned into, itself included. */
    convertibleProductIds?: number[];
    sensor?: { notConfig?: boolean };
    maxPower?: number;
    /** A second controller whose version can be read. */
    MCU?: boolean;
    panel?: { layout?: string };
    light?: Partial<ProductLight>;
  };
}

/** Any text but the empty one. */
export type ErrorText = `${any}${string}`; // eslint-disable-line @typescript-eslint/no-explicit-any

/**
 * Every response of the newer cloud service. `error` is a message for the user, and is also set if no response arrived.
 * Only a reply without it holds the requested data.
 */
export type CloudReply<Answer = object> =
  | (Answer & { error?: '' })
  | (Partial<Answer> & {
    error: ErrorText;
    /** Why no answer came; absent when the server itself refused. */
    failure?: string;
  });
