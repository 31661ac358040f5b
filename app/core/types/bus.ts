/** The wired installations that the phone knows: a document of its own, which belongs to no home. */
export interface BusDocument {
  system: BusSystemEntry[];
  rooms: BusRoomEntry[];
  devices: BusChannelRecord[];
}

/** -1 until it is set, then what the user has typed. */
export type BusId = number | string;

export interface BusSystemEntry {
  /** Unique among the systems. */
  name: string;
  gatewayName: string;
  gatewayIp: BusId;
  gatewayId: BusId;
  modules: BusModuleEntry[];
}

export interface BusModuleEntry {
  name: string;
  moduleId: BusId;
  /** `BUS_MODULE_RELAY` or `BUS_MODULE_DIMMING`. */
  type: number;
}

export interface BusRoomEntry {
  /** 0 holds every channel. */
  roomId: number;
  name: string;
  sort: number;
}

export interface BusChannelRecord {
  systemName: string;
  gatewayId: BusId;
  moduleId: BusId;
  name: string;
  /** Its place on the module, from 0. */
  deviceId: number;
  isOnOff: boolean;
  isLevel: boolean;
  /** Room 0, and at most one other. */
  groups: number[];
  /** Hidden on the page of devices. */
  isLoad: boolean;
  /** Its module's `type`. */
  apperanceType: number;
  sort: number;
}
