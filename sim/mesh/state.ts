import { hexStringToBytes } from '../../app/mesh/BleUtil/addresses';
import { FIRMWARE, modelOf, PROFILE_VERSION, type SimDevice, type SimUnit } from '../data/homes';
import { COMPANY, type Model } from '../data/models';

/** A device's saved state: plain data, so that a home survives a restart. */
export interface DeviceState {
  btAddr: string;
  vAddr: number[];
  name: string;
  kind: Model['kind'];
  hasLoad: boolean;
  lowPower: boolean;
  special?: Model['special'];
  pid: number;
  cid: number;
  appId: number;
  version: { major: number; minor: number };
  /** Version of the mesh profile; newer ones support more. */
  profileVersion: number;
  buttonCount: number;
  /** Configuration of each button, as it was written. */
  buttons: Record<string, number[]>;
  settings: Record<string, unknown>;
  units: UnitState[];
}

export interface UnitState {
  /** The highest function that the unit supports: 2 on/off, 3 level, 4 colour temperature, 5 colour. */
  ability: number;
  /** The current function, with the same numbers. */
  functionId: number;
  level: number;
  /** The level to which the unit returns when it is switched on. */
  restoreLevel: number;
  temperature: number;
  deltaUv: number;
  hue: number;
  saturation: number;
  groups: number[];
  scenes: Record<string, StoredScene>;
  /** The scene that a toggle has started. */
  shownScene: number;
  settings: Record<string, unknown>;
}

export interface StoredScene {
  functionId: number;
  parameter: number[];
  /** How long the unit waits after a recall. */
  delayTenths?: number;
}

const NO_SCENE = -1;
const FULL = 65535;

/** A new device, or with `units` one that already belongs to a home. */
export function newDevice(device: SimDevice, units: SimUnit[] = []): DeviceState {
  const model: Model = modelOf(device);
  return {
    btAddr: device.btAddr,
    vAddr: hexStringToBytes(device.btAddr)!.slice(2),
    name: units.length ? device.name : '',
    kind: model.kind,
    hasLoad: model.hasLoad ?? false,
    lowPower: model.lowPower ?? false,
    special: model.special,
    pid: model.pid,
    cid: model.cid ?? COMPANY,
    appId: model.appId,
    version: { ...FIRMWARE },
    profileVersion: PROFILE_VERSION,
    buttonCount: model.buttons ?? 0,
    buttons: {},
    settings: {},
    units: Array.from({ length: model.units }, (_, unit): UnitState => ({
      ability: model.functionId,
      functionId: model.functionId,
      level: 0,
      restoreLevel: FULL,
      temperature: FULL >> 1,
      deltaUv: 0,
      hue: 0,
      saturation: 0,
      groups: [...(units[unit]?.groupIds ?? [])],
      scenes: {},
      shownScene: NO_SCENE,
      settings: {},
    })),
  };
}
