import { block, bytes, type Field, type Fields, frame, u16, u16be, u8, type Values } from '../../core/frame';
import { btAddress, wholeItems } from './fields';
import { VENDOROP_TC } from './operations';
import { ANSWER_VALUE, on, type Setting, statusSetting } from './setting';

/** Sent by an air panel when its state has changed, on the maker's own vendor operation. */
export const AIRCONDITION_CHANGE = 57;
/** Tells every device that scenes or rooms have changed. */
export const meshConfigChanged = (): number[] => [58];

/** Air panels, and gateways of air systems, report their state and what is connected to them on a vendor operation of their own. */

/** Items for air conditioning (AC), floor heating (FH), fresh air (FA) and the panel itself. */
export const airItemTypes = {
  TYPE_WORK_MODE: 0,
  TYPE_AC_ONOFF: 1, TYPE_AC_MODE: 2, TYPE_AC_SPEED: 3, TYPE_AC_TEMPERATURE: 4,
  TYPE_FH_ONOFF: 7, TYPE_FH_TEMPERATURE: 8,
  TYPE_FA_ONOFF: 12, TYPE_FA_SPEED: 13,
  TYPE_COMP_TEMP: 15, TYPE_ENV_TEMP: 16,
  TYPE_BG_DURATION: 19, TYPE_BG_LIGHTNESS: 20, TYPE_LOCK: 21, TYPE_MOTION: 22,
  TYPE_GROUPS: 253, TYPE_INDEX: 254,
} as const;

export interface AirItem {
  type: number;
  value: number;
}

/** Reads a 16-bit temperature, which may be negative. */
export const signed = (value: number): number => (value << 16) >> 16;

const item = { type: u8, value: u16be };
export const airItems: Field<AirItem[]> = wholeItems(block(item));

export const airStatusGet = (): number[] => [0];
export const airStatus = frame([1], { items: airItems });
const airStatusAsAnswer = frame([11], { items: airItems });
export const readAirStatus = (data: readonly number[]): AirItem[] | undefined => (airStatus.read(data) ?? airStatusAsAnswer.read(data))?.items;
export const airItemSet = frame([2], item);

// indoor units behind a gateway of an air system

export const indoorUnitsGet = (): number[] => [144];
/** Temperatures are in tenths of a degree. */
export const indoorUnits = frame([163], {
  units: wholeItems(block({ index: u8, onOff: u8, mode: u8, windSpeed: u8, settingTemperature: u16be, environmentTemperature: u16be })),
});
/** Sent when the indoor units behind the gateway have changed. */
export const areIndoorUnitsChanged = ([subOperation]: readonly number[]): boolean => subOperation === 166;

export const indoorUnitSet = frame([168], { index: u8, ...item });

/** `temperature`: whole degrees, with two bits for the power. `modeAndSpeed`: half a byte each. */
export const indoorSetting = { airIndex: u16, unused: u16, temperature: u8, modeAndSpeed: u8 };
export const EVERY_INDOOR_UNIT = 0xffff;
export const KEEPS_TEMPERATURE = 0x3f;
export const POWER_COUNTS = 0x40;
export const IS_ON = 0x80;
/** Instead of a mode or speed: leaves it unchanged. */
export const KEEPS_HALF = 4;
export const indoorUnitsSet = frame([167], indoorSetting);

/** The unit's groups may precede its items; they begin with their type and number. */
const itemsBehindGroups: Field<AirItem[]> = {
  write: airItems.write,
  read(input) {
    const start = input.position;
    if (input.left > 1 && input.byte() === airItemTypes.TYPE_GROUPS) bytes(input.byte()).read(input);
    else input.position = start;
    return airItems.read(input);
  },
};
/** One of the items identifies the unit. */
export const indoorUnitChanged = frame([160], { unused: bytes(6), items: itemsBehindGroups });

// what a panel controls

export const BOUND_TO_UNIT = 1;
interface PanelBinding {
  type: number;
  btAddr: string;
  index: number;
}
const bindingItems: Field<PanelBinding[]> = wholeItems(block({ type: u8, btAddr: btAddress, index: u8 }));
const NO_BINDING = [0, 0, 0, 0, 0, 0, 0, 0];
const bindingList: Field<PanelBinding[]> = {
  write(out, controlled) {
    if (controlled.length) bindingItems.write(out, controlled);
    else out.push(...NO_BINDING);
  },
  read: input => bindingItems.read(input).filter(({ type }) => type !== 0),
};
const bindings = on(VENDOROP_TC, statusSetting([149, 150, 151], { bindings: bindingList }));
/** Address and index are only valid for `BOUND_TO_UNIT`; other bindings are written back unchanged. */
export const panelBindings: typeof bindings = {
  ...bindings,
  // A panel that controls nothing may leave the list out.
  read: data => (data.length === 2 && data[0] === 151 && data[1] === ANSWER_VALUE ? { status: ANSWER_VALUE, value: { bindings: [] } } : bindings.read(data)),
};

// the panel's own settings: each is an item, reported together with all others

const { TYPE_BG_DURATION, TYPE_BG_LIGHTNESS, TYPE_COMP_TEMP, TYPE_LOCK, TYPE_MOTION, TYPE_WORK_MODE } = airItemTypes;

function panelSetting<Kept extends Fields>(type: number, kept: Kept): Setting<Values<Kept>> {
  const set = frame([2, type], kept);
  const valueIn = (data: readonly number[]) => {
    const reported = readAirStatus(data)?.find(known => known.type === type);
    return reported && set.read([2, type, reported.value >> 8, reported.value]);
  };
  return {
    operation: VENDOROP_TC,
    unset: set.read([2, type, 0, 0])!,
    get: airStatusGet,
    set: set.make,
    isSilent: true,
    read(data) {
      const value = valueIn(data);
      return value && { status: ANSWER_VALUE, value };
    },
    verdict(data, written) {
      const value = valueIn(data);
      return (value && String(set.make(value)) === String(set.make(written))) || undefined;
    },
  };
}

const highByte: Field<number> = { write: (out, value) => out.push(value, 0), read: input => u16be.read(input) >> 8 };
const wholeDegrees: Field<number> = {
  write: (out, degrees) => u16be.write(out, 10 * degrees),
  read: input => Math.trunc(signed(u16be.read(input)) / 10) + 0,
};

/** 1 air conditioner, 2 floor heating, 3 fresh air. */
const AIR_TYPES = [1, 2, 3];
export interface PanelAirTypes {
  airTypes: number[];
  /** False for panels with a fixed type. */
  isChangeWorkMode: boolean;
}
const workMode: Field<PanelAirTypes> = {
  write(out, { airTypes, isChangeWorkMode }) {
    u16be.write(out, isChangeWorkMode ? airTypes.reduce((mask, type) => mask | (0x80 << type), 0) : (airTypes[0] ?? 0));
  },
  read(input) {
    const value = u16be.read(input);
    const isChangeWorkMode = value > 0xff;
    return { isChangeWorkMode, airTypes: AIR_TYPES.filter(type => (isChangeWorkMode ? value & (0x80 << type) : value === type)) };
  },
};

export const panelAirTypes = panelSetting(TYPE_WORK_MODE, { workMode });
/** Correction in whole degrees, added to the temperature that the panel measures. */
export const panelCompensation = panelSetting(TYPE_COMP_TEMP, { compTemp: wholeDegrees });
/** In seconds; 65535 means always on. */
export const airPanelBacklightDuration = panelSetting(TYPE_BG_DURATION, { bgDuration: u16be });
/** In percent. */
export const airPanelBacklight = panelSetting(TYPE_BG_LIGHTNESS, { bgLevel: highByte });
export const airPanelLock = panelSetting(TYPE_LOCK, { lock: u16be });
/** Whether the panel wakes up when someone stands in front of it. */
export const airPanelMotion = panelSetting(TYPE_MOTION, { motion: u16be });
