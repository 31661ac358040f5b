import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { traitsOf } from '../../core/deviceKinds';
import { atEndOf } from '../../core/lifetimes';
import type { DeviceUnitRecord, StatusMap, UnitState } from '../../core/types/mesh';
import { QxBleApi } from '../QxBleApi';
import { keyOfUnit } from './unitIndex';
import { afterReport } from './unitReport';
import { changeUnits, putUnits, tellUnits, unitsAt, unitsNow } from './units';

/**
 * How units stand, for whoever shows them: as the mesh says, and above that as a person has just asked,
 * until the unit has answered or was silent for too long.
 */

export interface Standing {
  onOff: boolean;
  /** Percent. 0 while it is off, and of what has no level. */
  level: number;
}

export interface Wish {
  onOff: boolean;
  /** Without it a lamp returns to its last level, and a curtain opens fully. */
  level?: number;
}

/** What a command to this level leads to. Curtains may be told to open fully with a mesh level. */
export const atLevel = (percent: number): Required<Wish> => ({ level: Math.min(percent, 100), onOff: percent > 0 });

interface Ask {
  /** Not answered yet, the oldest first. */
  wishes: readonly Wish[];
  /** The latest command has the highest. */
  number: number;
  /** The mesh's next word counts, whatever it is. */
  isLate: boolean;
}

/** The key of a unit, or the id of a group. */
type Name = string | number;
type Told = Pick<UnitState, 'onOff' | 'level' | 'isLevel'>;

const ANSWER_MS = 5000;
/** Curtains say nothing on their way. */
const ARRIVAL_MS = 60_000;
const FULLY_OPEN = 100;
const unheard: Told = { onOff: false, level: 0, isLevel: true };

const asks = new Map<Name, Ask>();
const waits = new Set<ReturnType<typeof setTimeout>>();
let lastNumber = 0;
/** The latest command that a broker has taken. */
let lastDelivered = 0;
atEndOf('mesh', () => {
  waits.forEach(clearTimeout);
  waits.clear();
  asks.clear();
  tellUnits();
});

function lastWish(...names: Name[]): Wish | undefined {
  let last: Ask | undefined;
  for (const name of names) {
    const ask = asks.get(name);
    if (ask && (!last || ask.number > last.number)) last = ask;
  }
  return last?.wishes.at(-1);
}

function standing({ onOff, level, isLevel }: Told, wish?: Wish): Standing {
  const isOn = wish?.onOff ?? onOff;
  return { onOff: isOn, level: isOn && isLevel ? (wish?.level ?? level) : 0 };
}

const isSame = (one: Standing, other: Standing): boolean => one.onOff === other.onOff && one.level === other.level;
const isCurtain = (unit?: Partial<UnitState>): boolean => unit?.apperanceType === AppGlobals.CURTAIN_TYPE;
const isControlled = (unit: UnitState): boolean => !!traitsOf(unit.apperanceType).isControlled;

/** A curtain's second unit, which no list shows. */
export const SLATS = 1;
const slatsKey = ({ controlId }: Pick<UnitState, 'controlId'>) => keyOfUnit({ controlId, index: SLATS });
const slatsOf = (motor: UnitState): UnitState => ({ ...motor, onOff: true, isLevel: true, level: motor.angle ?? 0 });

function toldOf(name: Name): UnitState | undefined {
  if (typeof name !== 'string') return undefined;
  const units = unitsNow();
  const unit = units.at(name);
  if (unit) return unit;
  const motor = units.device(name.split(' ')[0]);
  return motor && isCurtain(motor) && slatsKey(motor) === name ? slatsOf(motor) : undefined;
}

/** A unit that the mesh has not reported yet stands as its groups were told. */
export function unitNow(unit: Pick<UnitState, 'controlId' | 'index' | 'group'>): Standing {
  const told = unitsNow().unit(unit.controlId, unit.index);
  return standing(told ?? unheard, lastWish(keyOfUnit(unit), ...(told ? [] : unit.group)));
}

/** How far a curtain's slats are turned, in percent. */
export const slatsNow = (motor: UnitState): number => standing(slatsOf(motor), lastWish(slatsKey(motor))).level;

/** Several as one. */
export const together = (units: readonly Standing[]): Standing => ({
  onOff: units.some(({ onOff }) => onOff),
  level: units.reduce((most, { level }) => Math.max(most, level), 0),
});

/** As its lamps and curtains, or as it was told while the mesh has reported none of them. */
export function groupNow(groupId: number): Standing {
  const members = unitsNow().group(groupId).filter(isControlled);
  return members.length ? together(members.map(unitNow)) : standing(unheard, lastWish(groupId));
}

/** To be called with the command that goes to the unit, or to all of its device. */
export function askUnit(btAddr: string, index: number, wish: Wish): void {
  const units = unitsAt(btAddr, index);
  ask(units.length ? units.map(keyOfUnit) : [keyOfUnit({ controlId: btAddr, index: index === AppGlobals.UNIT_MASK_ALL ? 0 : index })], wish);
}

export function askGroup(groupId: number, wish: Wish): void {
  // Who is on already has nothing to answer. A level is asked of all: after a drag a lamp may still be on its way.
  const isDone = (unit: UnitState) => wish.level === undefined && unit.onOff === wish.onOff && !asks.has(keyOfUnit(unit));
  const members = unitsNow().group(groupId).filter(unit => isControlled(unit) && !isDone(unit));
  ask([groupId, ...members.map(keyOfUnit)], wish);
}

/** Something later than the command has changed the unit: the mesh's next word counts, whatever it is. */
export function heedMesh(btAddr: string, index: number): void {
  const ask = asks.get(keyOfUnit({ controlId: btAddr, index }));
  if (ask) ask.isLate = true;
}

/**
 * To be called when a frame is handed over. What was asked up to then goes out with it or with one before;
 * the answer takes the result. Lost, what no other frame has taken along shows no longer: true when there was any.
 */
export function followWishes(): (isDelivered: boolean) => boolean {
  const number = lastNumber;
  return isDelivered => {
    const lost = isDelivered ? [] : [...asks].filter(([, ask]) => ask.number > lastDelivered && ask.number <= number);
    if (isDelivered) lastDelivered = Math.max(lastDelivered, number);
    for (const [name] of lost) asks.delete(name);
    if (lost.length) tellUnits();
    return lost.length > 0;
  };
}

function ask(names: readonly Name[], wish: Wish): void {
  if (isDemo()) return;
  const number = ++lastNumber;
  const curtains = new Set(names.filter(name => isCurtain(toldOf(name))));
  for (const name of names) {
    const wishes = asks.get(name)?.wishes ?? [];
    // The last level may be one that the lamp has not answered yet.
    const level = wish.level || (curtains.has(name) ? FULLY_OPEN : wishes.at(-1)?.level);
    asks.set(name, { wishes: [...wishes, { ...wish, level }], number, isLate: false });
  }
  tellUnits();
  awaitAnswers(names.filter(name => !curtains.has(name)), number, ANSWER_MS);
  awaitAnswers([...curtains], number, ARRIVAL_MS);
}

function awaitAnswers(names: readonly Name[], number: number, ms: number): void {
  if (!names.length) return;
  const wait = setTimeout(() => {
    waits.delete(wait);
    const silent = names.filter(name => asks.get(name)?.number === number);
    for (const name of silent) asks.get(name)!.isLate = true;
    // Members of a group may have obeyed without a word, and the bridge know of it.
    if (silent.some(name => typeof name === 'string')) QxBleApi.allDevicesStatus();
  }, ms);
  waits.add(wait);
}

export const reportUnits = (report: StatusMap): void => hear(() => changeUnits(unit => afterReport(unit, report[unit.controlId])));

/** The mesh's list, made anew. */
export const replaceUnits = (units: DeviceUnitRecord[]): void => hear(() => putUnits(units));

function hear(take: () => void): void {
  const before = [...asks.keys()].map(name => [name, toldOf(name)] as const);
  take();
  for (const [name, told] of before) answer(name, told, toldOf(name));
  if (before.length) tellUnits();
}

/**
 * A word that says the same as the one before may be older than the touch. A new one answers the first
 * wish that it fulfils; one that fulfils none tells of the way there, as of a lamp that fades. A curtain has
 * arrived, if only beside the mark.
 */
function answer(name: Name, before?: UnitState, now?: UnitState): void {
  const ask = asks.get(name)!;
  const hasLeft = before && !now;
  if (ask.isLate || hasLeft) return void asks.delete(name);
  if (!now || (before && isSame(standing(before), standing(now)))) return;
  if (isCurtain(now)) return void asks.delete(name);
  ask.wishes = ask.wishes.slice(1 + ask.wishes.findIndex(wish => isSame(standing(now), standing(now, wish))));
  if (!ask.wishes.length) asks.delete(name);
}
