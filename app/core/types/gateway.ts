/** What the home gateway keeps. It may send null for a list that is empty. Types only. */

/** One step of what the gateway runs. */
export interface AdvancedSceneAction {
  /** Milliseconds from the start of the pass. */
  time: number;
  /** "single", "group" or "all"; for a unit of an air gateway its family or that gateway's name. */
  type: string;
  target: string;
  action: string;
  parameter: number[];
  /** Milliseconds. */
  transitionTime: number;
}

/**
 * Anything that the gateway can run. Ids below 10000 belong to timers. From there on it is a dynamic or
 * fusion scene, a pause inside a fusion scene, or a wrapper: one action that starts a scene or music kept elsewhere.
 */
export interface AdvancedSceneEntry {
  id: number;
  name: string;
  icon?: number;
  /** Light room that lists it; absent or 0 for the whole home. */
  roomId?: number;
  /** How many times the actions run. */
  actionLoopCounter: number;
  /** Milliseconds of one pass. */
  actionRoundEndTime: number;
  actions?: AdvancedSceneAction[] | null;
  /** Members of a fusion scene, each followed by its pause. */
  advancedScenes?: number[] | null;
  /** Scenes that a fusion scene ends. */
  stop?: number[] | null;
  appMode?: number;
  appTime?: number;
  appTemperature?: number;
}

/** When a timer runs. What it does stands in the `AdvancedSceneEntry` with the same id. */
export interface ScheduleEntry {
  onoff: boolean;
  id: number;
  name: string;
  dateType: 'once' | 'week';
  /** The moment in seconds since 1970, or weekdays from Sunday, 0. */
  date: number[];
  hour: number;
  minute: number;
  sceneID: number;
}

/** A key that runs a scene of the gateway. */
export interface KeyRule {
  /** Address text without colons. */
  mac: string;
  key: number;
  func: 'toggle' | 'next';
  sceneID: number;
}

export interface SceneDocument {
  advancedScene: AdvancedSceneEntry[];
  schedule: ScheduleEntry[];
  devices: KeyRule[];
}

/** A scene system of another maker, which the gateway reaches. */
export interface CastrelSystem {
  uuid: string;
  scenes: { id: number; name: string }[] | null;
}

/** The document as the gateway sends it, with its run-time state. */
export interface GatewayScenes extends SceneDocument {
  running?: { id: number }[];
  castrel?: CastrelSystem[];
}

/** A background-music system behind the gateway. */
export interface MusicSystem {
  uuid: string;
  name: string;
  /** Address and port, joined by a colon. */
  ip: string;
  conn?: boolean;
  playList?: { id: number; name: string }[] | null;
}

/** One of the IRACC gateways that the home gateway reaches. */
export interface AirGateway {
  name: string;
  ip: string;
  port: string;
  /** It answers the home gateway. */
  conn?: boolean;
}

/** What one air-conditioning unit or panel is called, and its room. */
export interface AirUnitName {
  id: number;
  name: string;
  roomId: number;
}

/** Which units of the first-generation air gateway a panel drives. */
export type AirBinding =
  | { type: 'ovd8'; index: number; iraccIndex: number[] }
  | { type: 'tcMesh'; index: 0; mac: string; iraccIndex: number[] };

/** The same for the second generation, whose gateways have names. */
export interface AirBinding2 {
  type: 'tcMesh';
  /** Twelve lower-case digits. */
  mac: string;
  iraccs: { name: string; id: number[] }[];
}
