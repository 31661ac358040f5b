/** The home document under the store key `data`: the demo home, which every control edits. Types only. */
import type { DeviceKind } from '../deviceKinds';
import type { SceneRecord } from './cloud';
import type { ButtonSetting } from './vendor';

export interface LocalRhythmNode {
  key: number;
  /** Percent, as is `temp`. */
  level: number;
  temp: number;
  time: string;
  flag: boolean;
}

/** One controllable unit. */
export interface LocalDevice {
  btAddr: string;
  index: number;
  name: string;
  group: number[];
  apperanceType: DeviceKind;
  appId: number;
  pid: number;
  cid: number;
  deviceFunction: string[];
  isGroup: boolean;
  /** A switch unit that drives a load. */
  isLoad: boolean;
  unitCount: number;
  type: number;

  // state, which sensors lack
  onOff?: boolean;
  /** Percent. */
  level?: number;
  /** Raw mesh values, as are `hue` and `saturation`. */
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
  /** The function that was used last, either colour or white. */
  functionId?: number;
  isHsl?: boolean;
  isCtl?: boolean;
  isLevel?: boolean;
  isSensor?: boolean;
  isChecked?: boolean;
  isSetting?: number;
  sort?: number;
  /** Milliseconds. */
  transitionTime?: number;
  /** Percent. */
  maxBrightness?: number;
  isRhythmOpen?: boolean;
  rhythmData?: LocalRhythmNode[];

  // panels: their buttons, and the backlight with the hours in which it is on
  buttonNames?: string[];
  /** Settings of each button; for one that was never set only its number, from 1. */
  buttonSettings?: (string | ButtonSetting)[];
  bgLevel?: number;
  startHour?: number;
  startMinute?: number;
  endHour?: number;
  endMinute?: number;

  /** What a sensor drives. */
  controlIds?: unknown[];
  [other: string]: unknown;
}

export interface LocalRoom {
  roomId: number;
  name: string;
  groups: unknown[];
  sort: number;
  isUpdateName?: boolean;
}

export interface LocalGroup {
  groupId: number;
  name: string;
  onOff?: boolean;
  level?: number;
  sort: number;
  isRhythmOpen?: boolean;
  rhythmData?: LocalRhythmNode[];
  [other: string]: unknown;
}

export interface LocalScene extends Omit<SceneRecord, 'items'> {
  /** The fixed scenes have none. */
  item?: { controlId: number | string; index: number; isGroup: boolean; [state: string]: unknown }[];
}

/** A pinned room, group or unit. */
export interface LocalQuick {
  controlId: number | string;
  index: number;
  /** "group" for a room or group, else the unit's kind. */
  type: string;
  name: string;
}

export interface LocalAirSystem {
  name: string;
  gatewayIp: string;
  port?: string;
  systemType?: string;
}

export interface LocalMesh {
  netId: string;
  name: string;
  password: string;
  /** A room is there three times: for its lights, its curtains and its sensors. */
  rooms: LocalRoom[];
  groups: LocalGroup[];
  scene: LocalScene[];
  quick: LocalQuick[];
  devices: LocalDevice[];
  /** Settings that were sent to devices, by their address and the frame that requests them. */
  settings?: Record<string, object>;
  airSystem?: LocalAirSystem[];
}

export interface LocalHome {
  uuid: string;
  name: string;
  location: string;
  authority: string;
  netData: LocalMesh[];
  /** One for each group id from 0 to 255; only homes made by the app have them. */
  groupsVersion?: number[];
}

export interface LocalHomeRecord {
  data: LocalHome[];
}
