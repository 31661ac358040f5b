import { readHome, unitKey } from '../../core/homeDocuments';
import type { DeviceUnit, RhythmPoint } from '../../core/types/cloud';
import { setDevice } from '../../mesh/control/shownState';
import { syncRhythm } from '../../mesh/day/rhythm';

type UnitRef = Pick<DeviceUnit, 'bdAddr' | 'unit'>;

/** The daylight rhythms of single units, by unit. */
function rhythmsByUnit(): Map<string, RhythmPoint[]> {
  const rhythms = new Map<string, RhythmPoint[]>();
  for (const point of readHome('homeRhythm')?.rhythms ?? []) {
    if (point.bdAddr === undefined || point.unit === undefined) continue;
    const key = unitKey({ bdAddr: point.bdAddr, unit: point.unit });
    const points = rhythms.get(key);
    if (points) points.push(point);
    else rhythms.set(key, [point]);
  }
  return rhythms;
}

/** Updates the bridge's cache with the state that the unit's rhythm has now. */
export function showRhythm({ bdAddr, unit }: UnitRef, longitude: number, latitude: number, rhythms = rhythmsByUnit()): void {
  const points = rhythms.get(unitKey({ bdAddr, unit }));
  if (points) syncRhythm(longitude, latitude, bdAddr, unit, points);
}

/** Units that a sensor or switch turned on: those with a rhythm of their own follow it, the others are just on. */
export function showUnitsOn(units: UnitRef[], longitude: number, latitude: number): void {
  const records = new Map(readHome('homeDeviceUnit')?.deviceUnits.map(record => [unitKey(record), record]));
  const rhythms = rhythmsByUnit();
  for (const unit of units) {
    const record = records.get(unitKey(unit));
    if (!record) continue;
    if (record.attr?.light?.rhythmEffective) showRhythm(unit, longitude, latitude, rhythms);
    else setDevice(false, false, false, unit.bdAddr, unit.unit, 0, 0, 0, 0, 1, 0);
  }
}
