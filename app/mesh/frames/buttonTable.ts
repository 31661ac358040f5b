import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { block, bytes, type Field, frame, i32, list, u8, u16 } from '../../core/frame';
import { btAddress, unitMask } from './fields';

/** Buttons of older panels: one function for one unit or for a list of groups. */

export const TARGET_UNIT = 0;
export const TARGET_GROUPS = 1;

/** These panels can't store a key without a function, so an unused key switches off a lamp that doesn't exist. */
export const NO_ADDRESS = '00:00:00:00:00:00';

/** Seven bytes: a unit's address and its unit byte. All zeros mean that the button is unset. */
const unitTarget = block({ btAddr: btAddress, unit: u8 });

export const NO_TARGET = [0, 0, 0, 0, 0, 0, 0];

/** Decodes the target bytes of one unit; undefined if they are all zero. */
export function readUnitTarget(target: readonly number[]): { btAddr: string; unit: number } | undefined {
  return target.some(byte => byte !== 0) ? frame([], { target: unitTarget }).read(target)?.target : undefined;
}

/** Devices store the unit as a bit mask. If several bits are set, the app shows the lowest unit. */
export const unitOfBit = (byte: number): number => Math.max(31 - Math.clz32(byte & -byte), 0);

export function makeUnitTarget(btAddr: string, unit: number): number[] {
  return frame([], { target: unitTarget }).make({ target: { btAddr, unit: unitMask(unit) } });
}

/** The seven target bytes have room for at most six groups. */
export function makeGroupsTarget(groupIds: readonly number[]): number[] | undefined {
  return groupIds.length > 6 ? undefined : [groupIds.length, ...groupIds, 0, 0, 0, 0, 0, 0].slice(0, 7);
}

const record = {
  func: u8,
  isAck: u8,
  targetType: u8,
  target: bytes(7),
  scene: u16,
};

/** The whole table of the oldest panels, which always have four buttons. */
export const oldButtonTable = frame([], { buttons: list(block({ ...record, level: u16, unused: u16 }), 4) });

const buttonRecord = block({ ...record, para: i32 });

/** All buttons of a panel; the byte before the records is unused. */
export const buttonRecords = {
  get: (): number[] => [Vendor.LUMENO_SUBOP_GET_BTNFUNC],
  answer: frame([Vendor.LUMENO_SUBOP_RET_BTNFUNC], { unused: u8, buttons: list(buttonRecord) }),
};

/** Writes one button. Where the value goes depends on the function: see `valuePlace`. */
export const buttonSet = frame([Vendor.LUMENO_SUBOP_SET_BTNFUNC], { button: u8, ...record, para: i32 });

type ValuePlace = (value: number, second: number) => { scene: number; para: number };

const secondInScene: ValuePlace = (_, second) => ({ scene: second, para: 0 });
const wide: ValuePlace = value => ({ scene: 0, para: value });
const narrow: ValuePlace = value => ({ scene: 0, para: value & 0xffff });
const both: ValuePlace = (value, second) => ({ scene: value, para: second });
const overThreeSeconds: ValuePlace = value => ({ scene: value, para: 3000 });

const places: [ValuePlace, number[]][] = [
  [secondInScene, [0, 1, 2, 3, 7, 8, 9, 10, 12, 14, 15, 16]],
  [wide, [4, 11, 17]],
  [narrow, [5, 13, 18, 23, 24]],
  [both, [6, 19, 20, 27, 28]],
  [overThreeSeconds, [21, 22]],
];

/** Where the panel expects a function's two numbers; undefined for an unknown function. */
export function valuePlace(func: number): ValuePlace | undefined {
  return places.find(([, funcs]) => funcs.includes(func))?.[0];
}

export type ButtonRecord = typeof buttonRecord extends Field<infer Value> ? Value : never;
