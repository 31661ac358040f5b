import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { bytes, type Field, type Frame, frame, list, restBytes, u8, u16, u32 } from '../../core/frame';
import { MeshProfileConst as Profile } from '../profile';
import { readWhole } from './fields';
import { FREQ_GET, FREQ_RET, FREQ_SET, PIN_GET, PIN_SET, PIN_STATUS } from './lampOperations';
import { statusSetting } from './setting';

/** Settings that a lamp or its driver keeps for itself. */

/** Of the PWM, in Hz. */
export const lightFrequency = statusSetting([FREQ_GET, FREQ_SET, FREQ_RET], { frequency: u32 });

/** The product that a convertible driver runs as. */
export const driverProduct = statusSetting([Vendor.PWM5_PID_GET, Vendor.PWM5_PID_SET, Vendor.PWM5_PID_RET], { pid: u16 });
/** A driver's output current in mA. */
export const outputCurrent = statusSetting([Vendor.POWER_LEVEL_GET, Vendor.POWER_LEVEL_SET, Vendor.POWER_LEVEL_RET], { current: u16 });

// built-in colour loops

export const colourLoop = frame([Profile.QX_PROFILE_CORE_OP_LOOP], { start: u8, mode: u8, timeMs: u16 });
/** Loops of the second RGB lamp kind travel on an operation of their own. */
export const ROMANTIC_OPERATION = 0;
export const romanticLoop = (): number[] => [127, 180, 1, 8];

// energy management

const MAX_UNITS = 16;

const powerSetting = frame([], { mode: u8, constant: bytes(3), watts: list(u16) });

/** The power of each unit in watts. A driver without any sends a zero in front. */
export const lightPower = {
  get: (): number[] => [],
  /** A unit beyond the sixteenth has no place in the frame. */
  set(unit: number, watts: number): number[] {
    const all = Array.from({ length: MAX_UNITS }, (_, i) => (i === unit ? watts : 0));
    return powerSetting.make({ mode: watts ? 2 : 0, constant: [3, 0, 1], watts: all });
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

/** One channel code for each output, in the factory's order and then in the present one. */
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

// what a unit does when its power returns

const functionFrame = (functionId: number) => [functionId, 0];

export const powerUpFrames = {
  previous: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_INVALID), { unused: u8 }),
  onOff: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_ONOFF), { onOff: u8 }),
  level: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_LEVEL), { level: u16 }),
  ctl: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_CTL), { level: u16, temperature: u16, deltaUv: u16 }),
  hsl: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_HSL), { level: u16, hue: u16, saturation: u16 }),
};

export const PowerUpType = { PREVIOUS: 1, OFF: 2, ON: 3, CUSTOM: 4 } as const;

/** Mesh values; only those that the unit was given. */
interface PowerUpState {
  type: number;
  level?: number;
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
}

/** How every state begins, whatever its function: with a switch in three bytes, or with a level and what belongs to it. */
const anySwitch = frame([], { functionId: u16, onOff: u8 });
const anyLevel = frame([], { functionId: u16, level: u16, others: list(u16) });

/** Undefined for what is no power-up state. */
export function readPowerUpState(data: readonly number[]): PowerUpState | undefined {
  const whole = <Value>(declared: Frame<Value>) => readWhole(declared, data);
  if (whole(powerUpFrames.previous)) return { type: PowerUpType.PREVIOUS };
  const switched = whole(anySwitch);
  if (switched) return { type: switched.onOff === 1 ? PowerUpType.ON : PowerUpType.OFF };
  const level = anyLevel.read(data)?.level;
  if (level === undefined) return undefined;
  // Groups are switched off by a level of 0.
  if (level === 0) return { type: PowerUpType.OFF };
  return { type: PowerUpType.CUSTOM, level, ...(whole(powerUpFrames.ctl) ?? whole(powerUpFrames.hsl)) };
}

/** Lights up a lamp that is not in the mesh yet. */
export const discoverableLevel = frame([], { level: u16 });
