import { homeKey, readJson, writeJson } from '../../core/ConfigStore';
import type { HomeDocuments } from '../../core/homeDocuments';

type Lists = Pick<HomeDocuments, 'unfinishedRemovals' | 'unfinishedRecords' | 'newSleepers' | 'forgettings' | 'forgottenRules'>;

/**
 * Stored list of unfinished work in a home. Each item is noted before the work begins, and stays until it is settled.
 * `DeviceList` continues the work whenever the mesh reports its devices, except for what was changed or added again since.
 * `nameOf`: items with the same name count as one.
 */
export function pendingList<Name extends keyof Lists>(list: Name, nameOf: (item: Lists[Name][number]) => string) {
  type Item = Lists[Name][number];
  const read = (home: string): Item[] => {
    const stored: unknown = readJson(homeKey(home, list));
    return Array.isArray(stored) ? stored : [];
  };
  const write = (home: string, items: Item[]) => writeJson(homeKey(home, list), items as never);
  const without = (home: string, gone: readonly Item[]) => {
    const names = new Set(gone.map(nameOf));
    return read(home).filter(item => !names.has(nameOf(item)));
  };
  return {
    read,
    settle: (home: string, ...items: Item[]): void => void (items.length && write(home, without(home, items))),
    note: (home: string, ...items: Item[]): void => void (items.length && write(home, [...without(home, items), ...items])),
  };
}

/**
 * New battery devices. The mesh never reports them, so without a record they would be in no list. They are noted as soon
 * as they have joined the mesh, and until the server has their records.
 */
export const newBatteryDevices = pendingList('newSleepers', ({ unit }) => unit.controlId);
