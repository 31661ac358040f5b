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
 * The state of units as screens show it: what the mesh reports, overridden by what the user has just requested
 * until the unit answers or the request times out.
 */

export interface OnOffLevel {
  onOff: boolean;
  /** In percent; 0 while off, and for units without a level. */
  level: number;
}

export interface RequestedState {
  onOff: boolean;
  /** If missing, a lamp returns to its last level and a curtain opens fully. */
  level?: number;
}

/** The state that a command to this level leads to. For curtains, a mesh level above 100 means fully open. */
export const atLevel = (percent: number): Required<RequestedState> => ({ level: Math.min(percent, 100), onOff: percent > 0 });

interface PendingRequests {
  /** Unanswered requests, oldest first. */
  requests: readonly RequestedState[];
  /** Increases with every command. */
  number: number;
  /** Accept the next report of the mesh, whatever it says. */
  isLate: boolean;
}

/** Key of a unit, or id of a group. */
type Name = string | number;
type ReportedState = Pick<UnitState, 'onOff' | 'level' | 'isLevel'>;

const ANSWER_MS = 5000;
/** Longer, as curtains don't report while they move. */
const ARRIVAL_MS = 60_000;
const FULLY_OPEN = 100;
const unreported: ReportedState = { onOff: false, level: 0, isLevel: true };

const pending = new Map<Name, PendingRequests>();
const waits = new Set<ReturnType<typeof setTimeout>>();
let lastNumber = 0;
/** Number of the latest command that a broker has accepted. */
let lastDelivered = 0;
atEndOf('mesh', () => {
  waits.forEach(clearTimeout);
  waits.clear();
  pending.clear();
  tellUnits();
});

function lastRequest(...names: Name[]): RequestedState | undefined {
  let last: PendingRequests | undefined;
  for (const name of names) {
    const ask = pending.get(name);
    if (ask && (!last || ask.number > last.number)) last = ask;
  }
  return last?.requests.at(-1);
}

function shownState({ onOff, level, isLevel }: ReportedState, requested?: RequestedState): OnOffLevel {
  const isOn = requested?.onOff ?? onOff;
  return { onOff: isOn, level: isOn && isLevel ? (requested?.level ?? level) : 0 };
}

const isSame = (one: OnOffLevel, other: OnOffLevel): boolean => one.onOff === other.onOff && one.level === other.level;
const isCurtain = (unit?: Partial<UnitState>): boolean => unit?.apperanceType === AppGlobals.CURTAIN_TYPE;
const isControlled = (unit: UnitState): boolean => !!traitsOf(unit.apperanceType).isControlled;

/** A curtain's second unit, which appears in no list. */
export const SLATS = 1;
const slatsKey = ({ controlId }: Pick<UnitState, 'controlId'>) => keyOfUnit({ controlId, index: SLATS });
const slatsOf = (motor: UnitState): UnitState => ({ ...motor, onOff: true, isLevel: true, level: motor.angle ?? 0 });

function reportedState(name: Name): UnitState | undefined {
  if (typeof name !== 'string') return undefined;
  const units = unitsNow();
  const unit = units.at(name);
  if (unit) return unit;
  const motor = units.device(name.split(' ')[0]);
  return motor && isCurtain(motor) && slatsKey(motor) === name ? slatsOf(motor) : undefined;
}

/** Current state of a unit. If the mesh hasn't reported the unit yet, the last request to its groups counts. */
export function unitNow(unit: Pick<UnitState, 'controlId' | 'index' | 'group'>): OnOffLevel {
  const reported = unitsNow().unit(unit.controlId, unit.index);
  return shownState(reported ?? unreported, lastRequest(keyOfUnit(unit), ...(reported ? [] : unit.group)));
}

/** How far a curtain's slats are turned, in percent. */
export const slatsNow = (motor: UnitState): number => shownState(slatsOf(motor), lastRequest(slatsKey(motor))).level;

/** Combined state of several units. */
export const combinedState = (units: readonly OnOffLevel[]): OnOffLevel => ({
  onOff: units.some(({ onOff }) => onOff),
  level: units.reduce((most, { level }) => Math.max(most, level), 0),
});

/** Combined state of the group's lamps and curtains. If the mesh has reported none of them yet, the last request to the group counts. */
export function groupNow(groupId: number): OnOffLevel {
  const members = unitsNow().group(groupId).filter(isControlled);
  return members.length ? combinedState(members.map(unitNow)) : shownState(unreported, lastRequest(groupId));
}

/** Call this when sending a command to a unit, or to all units of a device. */
export function askUnit(btAddr: string, index: number, requested: RequestedState): void {
  const units = unitsAt(btAddr, index);
  ask(units.length ? units.map(keyOfUnit) : [keyOfUnit({ controlId: btAddr, index: index === AppGlobals.UNIT_MASK_ALL ? 0 : index })], requested);
}

export function askGroup(groupId: number, requested: RequestedState): void {
  // Members that are already in the requested on/off state don't answer. A level is expected from all, as a lamp may still be fading after a drag.
  const isDone = (unit: UnitState) => requested.level === undefined && unit.onOff === requested.onOff && !pending.has(keyOfUnit(unit));
  const members = unitsNow().group(groupId).filter(unit => isControlled(unit) && !isDone(unit));
  ask([groupId, ...members.map(keyOfUnit)], requested);
}

/** Call this when something later than the command has changed the unit: the next report of the mesh is then accepted, whatever it says. */
export function acceptNextReport(btAddr: string, index: number): void {
  const ask = pending.get(keyOfUnit({ controlId: btAddr, index }));
  if (ask) ask.isLate = true;
}

/**
 * Call this when a frame is handed over for delivery, and the returned function with the result. If delivery failed, requests
 * that no other frame has carried are dropped; returns true if there were any.
 */
export function followRequests(): (isDelivered: boolean) => boolean {
  const number = lastNumber;
  return isDelivered => {
    const lost = isDelivered ? [] : [...pending].filter(([, ask]) => ask.number > lastDelivered && ask.number <= number);
    if (isDelivered) lastDelivered = Math.max(lastDelivered, number);
    for (const [name] of lost) pending.delete(name);
    if (lost.length) tellUnits();
    return lost.length > 0;
  };
}

function ask(names: readonly Name[], requested: RequestedState): void {
  if (isDemo()) return;
  const number = ++lastNumber;
  const curtains = new Set(names.filter(name => isCurtain(reportedState(name))));
  for (const name of names) {
    const requests = pending.get(name)?.requests ?? [];
    // The last level may belong to a request that the lamp has not answered yet.
    const level = requested.level || (curtains.has(name) ? FULLY_OPEN : requests.at(-1)?.level);
    pending.set(name, { requests: [...requests, { ...requested, level }], number, isLate: false });
  }
  tellUnits();
  awaitAnswers(names.filter(name => !curtains.has(name)), number, ANSWER_MS);
  awaitAnswers([...curtains], number, ARRIVAL_MS);
}

function awaitAnswers(names: readonly Name[], number: number, ms: number): void {
  if (!names.length) return;
  const wait = setTimeout(() => {
    waits.delete(wait);
    const silent = names.filter(name => pending.get(name)?.number === number);
    for (const name of silent) pending.get(name)!.isLate = true;
    // Group members may have obeyed without answering, and the bridge may know their state.
    if (silent.some(name => typeof name === 'string')) QxBleApi.allDevicesStatus();
  }, ms);
  waits.add(wait);
}

export const reportUnits = (report: StatusMap): void => hear(() => changeUnits(unit => afterReport(unit, report[unit.controlId])));

/** Replaces all units with a new list from the mesh. */
export const replaceUnits = (units: DeviceUnitRecord[]): void => hear(() => putUnits(units));

function hear(take: () => void): void {
  const before = [...pending.keys()].map(name => [name, reportedState(name)] as const);
  take();
  for (const [name, reported] of before) answer(name, reported, reportedState(name));
  if (before.length) tellUnits();
}

/**
 * Decides whether a report answers a request. One that repeats the previous state may be older than the request and is
 * ignored. A new state answers the first request that it matches; if it matches none, it is an intermediate state, as of a
 * lamp that fades. A curtain has arrived even if it stopped slightly off.
 */
function answer(name: Name, before?: UnitState, now?: UnitState): void {
  const ask = pending.get(name)!;
  const hasLeft = before && !now;
  if (ask.isLate || hasLeft) return void pending.delete(name);
  if (!now || (before && isSame(shownState(before), shownState(now)))) return;
  if (isCurtain(now)) return void pending.delete(name);
  ask.requests = ask.requests.slice(1 + ask.requests.findIndex(requested => isSame(shownState(now), shownState(now, requested))));
  if (!ask.requests.length) pending.delete(name);
}
