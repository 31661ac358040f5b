import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { atEndOf } from '../../core/lifetimes';
import { observable } from '../../core/observable';
import type { DeviceUnitRecord, UnitState } from '../../core/types/mesh';
import { indexUnits, type UnitIndex } from './unitIndex';

/**
 * The only list of units, `ALL_DEVICES_UNITS`, as the mesh reports them. Records are never modified: when a unit
 * changes, a new record replaces the old one.
 */

let demoUnits: readonly UnitState[] = [];
let known: { units: readonly UnitState[]; index: UnitIndex<UnitState> } | undefined;
/** Incremented whenever a unit changes. */
const changes = observable(0);

export const watchUnits = changes.watch;
export const tellUnits = (): void => changes.set(changes.get() + 1);
export const unitChanges = changes.get;

const allUnits = (): readonly UnitState[] => (isDemo() ? demoUnits : AppGlobals.ALL_DEVICES_UNITS);

/** Always up to date. In the virtual experience, these are the units of the demo home. */
export function unitsNow(): UnitIndex<UnitState> {
  const units = allUnits();
  if (known?.units !== units) known = { units, index: indexUnits(units) };
  return known.index;
}

/** The unit, or with `UNIT_MASK_ALL` all units of the device. */
export function unitsAt(btAddr: string, index: number): readonly UnitState[] {
  if (index === AppGlobals.UNIT_MASK_ALL) return allUnits().filter(({ controlId }) => controlId === btAddr);
  const unit = unitsNow().unit(btAddr, index);
  return unit ? [unit] : [];
}

export function putUnits(units: DeviceUnitRecord[]): void {
  AppGlobals.ALL_DEVICES_UNITS = units;
  tellUnits();
}

/** For devices that have left the mesh or the home. */
export const removeUnits = (...btAddrs: string[]): void => {
  const gone = new Set(btAddrs);
  putUnits(AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => !gone.has(controlId)));
};

/** `change` returns the same record if the unit stays as it is. */
export function changeUnits(change: (unit: DeviceUnitRecord) => DeviceUnitRecord): void {
  const units = AppGlobals.ALL_DEVICES_UNITS;
  let isNews = false;
  units.forEach((unit, index) => {
    const changed = change(unit);
    if (changed === unit) return;
    units[index] = changed;
    isNews = true;
    if (changed.group !== unit.group) known = undefined;
  });
  if (isNews) tellUnits();
}

export function putDemoUnits(units: readonly UnitState[]): void {
  demoUnits = units;
  tellUnits();
}
atEndOf('mesh', () => putDemoUnits([]));
