import { AppGlobals } from '../../core/AppGlobals';
import { refuse } from '../../core/guards';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { findPosition } from '../data/findPosition';

const isKnown = () => AppGlobals.LONGITUDE !== 0 && AppGlobals.LATITUDE !== 0;

/** By which sensors and lamps tell day from night. Undefined when nobody knows where the home is: then the person has read what to do. */
export async function readSunTimes(): Promise<SunTimesOfYear | undefined> {
  const homeUid = AppGlobals.UUID;
  const found = isKnown() ? undefined : await findPosition();
  if (AppGlobals.UUID !== homeUid) return undefined;
  if (found) Object.assign(AppGlobals, { LONGITUDE: found.longitude, LATITUDE: found.latitude });
  if (isKnown()) return sunTimesOfYear();
  refuse('rhythm_toast1');
  return undefined;
}
