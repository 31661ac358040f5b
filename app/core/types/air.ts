/** Air units as the climate pages show and set them. Types only. */

interface AirState {
  onOff: boolean;
  /** 8 while it is off. */
  mode: number;
  /** To which it returns when it is switched on. */
  initMode?: number;
  windSpeed: number;
  /** It chooses its speed by itself. */
  isAuto?: boolean;
  /** Degrees. */
  settingTemperature: number;
  environmentTemperature: number;
}

/** One unit, whatever it stands behind: a panel on the mesh, or an air gateway that the home gateway reaches. */
export interface AirUnit extends AirState {
  /** The panel's address text; behind an air gateway, the unit's number there. */
  id: string | number;
  /** The server's record of a first-generation unit, once it is known: the server takes commands by it. */
  uid?: string;
  /** Its number on the panel; 255 stands for all indoor units. 0 behind an air gateway. */
  airIndex: number;
  name: string;
  /** 1 air conditioner, 2 floor heating, 3 fresh air. */
  airType: number;
  /** Those that its panel has switched on. */
  airTypeData: readonly number[];
  isChangeWorkMode?: boolean;
  systemType: 'HVAC' | 'air' | 'orvane' | 'newAir';
  type: 'HVAC' | 'iracc' | 'ovd8';
  versionType: 'HVAC' | 'system1' | 'system2';
  /** The air gateway's, which has one from the second generation on. */
  airSystemName: string;
  /** 0 and 64 are the whole home. */
  roomId: number;
  roomName: string;
  isLine: boolean;
  /** A panel on the wall drives it. */
  bind: boolean;
  visible: boolean;
  /** Of its panel. */
  pid: number;
  cid: number;
}
