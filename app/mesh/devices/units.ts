import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { atEndOf } from '../../core/lifetimes';
import { observable } from '../../core/observable';
import type { DeviceUnitRecord, UnitState } from '../../core/types/mesh';
import { indexUnits, type UnitIndex } from './unitIndex';

/**
 * The one list of units, `ALL_DEVICES_UNITS`, as the mesh has them. A record is never changed: when
 * anything about its unit does, another takes its place.
 */

let demoUnits: readonly UnitState[] = [];
let known: { units: readonly UnitState[]; index: UnitIndex<UnitState> } | undefined;
/** Counts on when something about a unit has changed. */
const changes = observable(0);

export const watchUnits = changes.watch;
export const tellUnits = (): void => changes.set(changes.get() + 1);
export const unitChanges = changes.get;

const allUnits = (): readonly UnitState[] => (isDemo() ? demoUnits : AppGlobals.ALL_DEVICES_UNITS);

/** Always as they are now. In the virtual experience they are those of its own home. */
export function unitsNow(): UnitIndex<UnitState> {
  const units = allUnits();
  if (known?.units !== units) known = { units, index: indexUnits(units) };
  return known.index;
}

/** The unit, or with `UNIT_MASK_ALL` all of its device. */
export function unitsAt(btAddr: string, index: number): readonly UnitState[] {
  if (index === AppGlobals.UNIT_MASK_ALL) return allUnits().filter(({ controlId }) => controlId === btAddr);
  const unit = unitsNow().unit(btAddr, index);
  return unit ? [unit] : [];
}

export function putUnits(units: DeviceUnitRecord[]): void {
  AppGlobals.ALL_DEVICES_UNITS = units;
  tellUnits();
}

/** The devices have left the mesh or the home. */
export const removeUnits = (...btAddrs: string[]): void => {
  const gone = new Set(btAddrs);
  putUnits(AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => !gone.has(controlId)));
};

/** `change` answers the same record for a unit that stays as it is. */
export function changeUnits(change: (unit: DeviceUnitRecord) => DeviceUnitRecord): void {
  const units = AppGlobals.ALL_DEVICES_UNITS;
  let isNews = false;
  units.forEach((unit, place) => {
    const changed = change(unit);
    if (changed === unit) return;
    units[place] = changed;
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
