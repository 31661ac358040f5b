/** The home document under the store key `data`: the demo home, which every control edits. Types only. */

export interface LocalDevice {
  btAddr: string;
  index: number;
  name: string;
  group: number[];
  apperanceType: string;
  appId: number;
  pid: number;
  cid: number;
  deviceFunction: string[];
  isGroup: boolean;
  isLoad: boolean;
  unitCount: number;
  type: number;

  // state, which sensors lack
  onOff?: boolean;
  /** Percent. */
  level?: number;
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
  isHsl?: boolean;
  isCtl?: boolean;
  isLevel?: boolean;
  isSensor?: boolean;
  sort?: number;
  transitionTime?: number;
  maxBrightness?: number;
  isRhythmOpen?: boolean;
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
  [other: string]: unknown;
}

export interface LocalMesh {
  netId: string;
  name: string;
  password: string;
  rooms: LocalRoom[];
  groups: LocalGroup[];
  scene: unknown[];
  quick: unknown[];
  devices: LocalDevice[];
}

export interface LocalHome {
  uuid: string;
  name: string;
  location: string;
  authority: string;
  netData: LocalMesh[];
}

export interface LocalHomeRecord {
  data: LocalHome[];
}
