import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';

/** Place of the current home in the local home document; -1 when it is not there. Some documents hold its id as a number. */
export function getNetIndex(): number {
  const homes = readJson('data')?.data;
  return Array.isArray(homes) ? homes.findIndex(home => String(home?.uuid) === AppGlobals.UUID) : -1;
}
