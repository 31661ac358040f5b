import { AppGlobals } from '../../core/AppGlobals';
import type { SunTimesOfYear } from '../QxBleApi';
import { hasPosition, zoneHours } from './rhythmNow';
import { VendorLumeno } from './sunAndRhythm';

/** From six to six, where nobody knows where the home is. */
const usual: SunTimesOfYear = [360, 1080, 360, 1080, 360, 1080];

/** The sun's times at the home on the three days that devices are given; they work out the days between. */
export function sunTimesOfYear(): SunTimesOfYear {
  if (!hasPosition()) return usual;
  const { LONGITUDE, LATITUDE } = AppGlobals;
  return [[1, 1], [6, 21], [12, 21]].flatMap(([month, day]) => {
    const { sunRiseTime, sunSetTime } = VendorLumeno.sunRiseSetTime(LONGITUDE, LATITUDE, zoneHours(), month, day);
    return [sunRiseTime, sunSetTime];
  }) as SunTimesOfYear;
}
