import { AppGlobals } from '../../core/AppGlobals';
import { refuse } from '../../core/guards';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { knowPosition } from '../data/findPosition';

/** By which sensors and lamps tell day from night. Undefined when nobody knows where the home is: then the person has read what to do. */
export async function readSunTimes(): Promise<SunTimesOfYear | undefined> {
  const homeUid = AppGlobals.UUID;
  if (await knowPosition()) return sunTimesOfYear();
  if (AppGlobals.UUID === homeUid) refuse('rhythm_toast1');
  return undefined;
}
