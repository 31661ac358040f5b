/** Air units as the climate pages show and set them. Types only. */

interface AirState {
  onOff: boolean;
  /** 8 while it is off. */
  mode: number;
  /** The mode to which the unit returns when it is switched on. */
  initMode?: number;
  windSpeed: number;
  /** The fan speed is set automatically. */
  isAuto?: boolean;
  /** Degrees. */
  settingTemperature: number;
  environmentTemperature: number;
}

/** A unit behind a panel on the mesh, or behind an air gateway that the home gateway reaches. */
export interface AirUnit extends AirState {
  /** The panel's address text; behind an air gateway, the unit's number there. */
  id: string | number;
  /** Uid of the server's record of a first-generation unit, once it is known. Commands through the server need it. */
  uid?: string;
  /** Its number on the panel; 255 stands for all indoor units. 0 behind an air gateway. */
  airIndex: number;
  name: string;
  /** 1 air conditioner, 2 floor heating, 3 fresh air. */
  airType: number;
  /** The unit types that are enabled on its panel. */
  airTypeData: readonly number[];
  isChangeWorkMode?: boolean;
  systemType: 'HVAC' | 'air' | 'orvane' | 'newAir';
  type: 'HVAC' | 'iracc' | 'ovd8';
  versionType: 'HVAC' | 'system1' | 'system2';
  /** Name of the air gateway; only those of the second generation have one. */
  airSystemName: string;
  /** 0 and 64 are the whole home. */
  roomId: number;
  roomName: string;
  isLine: boolean;
  /** A wall panel controls the unit. */
  bind: boolean;
  visible: boolean;
  /** Product and company id of its panel. */
  pid: number;
  cid: number;
}
