import type { Screen } from '../../core/Screen';
import type { AirUnit } from '../../core/types/air';
import { isRecorded } from '../../home/climate/gatewayUnits';

/** Calls `leave` when someone else deletes the unit's panel or its air gateway. */
export function onUnitDeleted(page: Pick<Screen<object>, 'on'>, unit: AirUnit, leave: () => void): void {
  if (unit.type === 'HVAC') return page.on('delete_device', address => address === unit.id && leave());
  // A unit that only the gateway knows so far has no record that could be deleted.
  let wasRecorded = isRecorded(unit);
  page.on('home_air_system_devices', () => {
    const isKnown = isRecorded(unit);
    if (wasRecorded && !isKnown) leave();
    wasRecorded = isKnown;
  });
}
