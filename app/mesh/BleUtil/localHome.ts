import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';

/** Index of the current home in the local home document, -1 if missing. Some documents hold its id as a number. */
export function getNetIndex(): number {
  const homes = readJson('data')?.data;
  return Array.isArray(homes) ? homes.findIndex(home => String(home?.uuid) === AppGlobals.UUID) : -1;
}
