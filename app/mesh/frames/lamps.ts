import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { bytes, type Field, frame, list, restBytes, u8, u16, u32 } from '../../core/frame';
import { MeshProfileConst as Profile } from '../profile';
import { FREQ_GET, FREQ_RET, FREQ_SET, PIN_GET, PIN_SET, PIN_STATUS } from './lampOperations';
import { statusSetting } from './setting';

/** Settings stored in a lamp or its driver. */

/** PWM frequency in Hz. */
export const lightFrequency = statusSetting([FREQ_GET, FREQ_SET, FREQ_RET], { frequency: u32 });

/** The product that a convertible driver runs as. */
export const driverProduct = statusSetting([Vendor.PWM5_PID_GET, Vendor.PWM5_PID_SET, Vendor.PWM5_PID_RET], { pid: u16 });
/** A driver's output current in mA. */
export const outputCurrent = statusSetting([Vendor.POWER_LEVEL_GET, Vendor.POWER_LEVEL_SET, Vendor.POWER_LEVEL_RET], { current: u16 });

// built-in colour loops

export const colourLoop = frame([Profile.QX_PROFILE_CORE_OP_LOOP], { start: u8, mode: u8, timeMs: u16 });
/** Loops of the second kind of RGB lamp use a vendor operation of their own. */
export const ROMANTIC_OPERATION = 0;
export const romanticLoop = (): number[] => [127, 180, 1, 8];

// energy management

const MAX_UNITS = 16;

const powerSetting = frame([], { mode: u8, constant: bytes(3), watts: list(u16) });

/** The power of each unit in watts. A leading zero means that the driver has none. */
export const lightPower = {
  get: (): number[] => [],
  /** `known`: the power of all units, as the driver has reported it. The frame has no room for units beyond the sixteenth. */
  set(unit: number, watts: number, known: readonly number[] = []): number[] {
    const all = Array.from({ length: MAX_UNITS }, (_, i) => (i === unit ? watts : known[i] ?? 0));
    return powerSetting.make({ mode: watts || all.some(Boolean) ? 2 : 0, constant: [3, 0, 1], watts: all });
  },
  read(data: readonly number[]): number[] | undefined {
    return data[0] === 0 ? [] : powerSetting.read(data)?.watts;
  },
};

// which output channel drives which colour

interface Wiring {
  factory: number[];
  present: number[];
}

/** One channel code per output, first in the factory's order, then in the current one. */
const wiring: Field<Wiring> = {
  write: (out, { factory, present }) => void out.push(...factory, ...present),
  read(input) {
    const codes = restBytes.read(input);
    const half = codes.length / 2;
    if (!Number.isInteger(half)) input.isCut = true;
    return { factory: codes.slice(0, half), present: codes.slice(half) };
  },
};

export const pinAssignment = statusSetting([PIN_GET, PIN_SET, PIN_STATUS], { wiring }, { pins: list(u8) });

/** Lights up a lamp that is not in the mesh yet. */
export const discoverableLevel = frame([], { level: u16 });
