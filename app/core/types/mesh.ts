/** What the mesh bridge reports and what the app makes of it. Types only. */

export interface UnitInfo {
  onoff?: number;
  groups?: number[];
  level?: number;
  [state: string]: unknown;
}

/** One node of the mesh, as the bridge reports it. */
export interface BridgeDevice {
  btAddrStr: string;
  vAddr: number[] | string;
  appId: number;
  productId: number;
  companyId: number;
  versionMajor: number;
  versionMinor: number;
  profileVer: number;
  rssi: number;
  meshId?: string | number;
  unitInfoList: UnitInfo[];
  [other: string]: unknown;
}

/** One controllable unit: the device by `controlId` (its address text), the unit by `index`. */
export interface DeviceUnitRecord {
  controlId: string;
  index: number;
  name: string;
  apperanceType: string;
  onOff: boolean;
  /** Percent. */
  level: number;
  /** Raw mesh level. */
  bright: number;
  group: number[];
  pid: number;
  cid: number;
  [other: string]: unknown;
}
