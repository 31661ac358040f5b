import { AppGlobals } from '../../core/AppGlobals';
import { zoneHours } from '../rhythmNow';
import { VendorLumeno } from '../VendorLumeno';

/** Sunrise and sunset of 1 January, 21 June and 21 December, in minutes after midnight. Devices work out the days between. */
export type SunTimesOfYear = [
  sunRise1: number, sunSet1: number, sunRise2: number, sunSet2: number, sunRise3: number, sunSet3: number,
];

export function sunTimesOfYear(): SunTimesOfYear {
  const { LONGITUDE, LATITUDE } = AppGlobals;
  const day = (month: number, date: number) => VendorLumeno.sunRiseSetTime(LONGITUDE, LATITUDE, zoneHours(), month, date);
  const [winter, midsummer, midwinter] = [day(1, 1), day(6, 21), day(12, 21)];
  return [
    winter.sunRiseTime, winter.sunSetTime, midsummer.sunRiseTime, midsummer.sunSetTime, midwinter.sunRiseTime, midwinter.sunSetTime,
  ];
}
