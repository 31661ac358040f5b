import { homeKey, readJson, writeJson } from '../../core/ConfigStore';
import type { HomeDocuments } from '../../core/homeDocuments';

type Lists = Pick<HomeDocuments, 'unfinishedRemovals' | 'unfinishedRecords' | 'newSleepers' | 'forgettings' | 'forgottenRules'>;

/**
 * What is still to be done in a home. It is noted before it begins, and stays until it is settled. `DeviceList` has it
 * done whenever the mesh tells its devices; what somebody has changed or added again since then is left alone.
 * `nameOf`: those with one name are the same.
 */
export function openWork<Name extends keyof Lists>(list: Name, nameOf: (item: Lists[Name][number]) => string) {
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
 * New battery devices. The mesh never reports them: without a record they would be in it and in no list. They are
 * noted as soon as they are there, and until the server has them.
 */
export const newSleepers = openWork('newSleepers', ({ unit }) => unit.controlId);
