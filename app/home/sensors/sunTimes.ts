import { AppGlobals } from '../../core/AppGlobals';
import { refuse } from '../../core/guards';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { knowPosition } from '../data/findPosition';

/**
 * The times by which sensors and lamps distinguish day and night. Undefined if the home's position is unknown, after the user
 * was told what to do.
 */
export async function readSunTimes(): Promise<SunTimesOfYear | undefined> {
  const homeUid = AppGlobals.UUID;
  if (await knowPosition()) return sunTimesOfYear();
  if (AppGlobals.UUID === homeUid) refuse('rhythm_toast1');
  return undefined;
}
