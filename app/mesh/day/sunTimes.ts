import { AppGlobals } from '../../core/AppGlobals';
import type { SunTimesOfYear } from '../QxBleApi';
import { hasPosition, zoneHours } from './rhythmNow';
import { VendorLumeno } from './sunAndRhythm';

/** 6:00 to 18:00, used when the home's position is unknown. */
const usual: SunTimesOfYear = [360, 1080, 360, 1080, 360, 1080];

/** Sun times at the home on the three dates that devices receive; they interpolate between them. */
export function sunTimesOfYear(): SunTimesOfYear {
  if (!hasPosition()) return usual;
  const { LONGITUDE, LATITUDE } = AppGlobals;
  return [[1, 1], [6, 21], [12, 21]].flatMap(([month, day]) => {
    const { sunRiseTime, sunSetTime } = VendorLumeno.sunRiseSetTime(LONGITUDE, LATITUDE, zoneHours(), month, day);
    return [sunRiseTime, sunSetTime];
  }) as SunTimesOfYear;
}
