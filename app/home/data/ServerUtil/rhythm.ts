import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { RhythmService } from '../../../cloud/services/RhythmService';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { syncRhythm as meshSyncRhythm } from '../../../mesh/day/rhythm';
import { reportUnits } from '../../../mesh/devices/unitStates';

/** Shows a unit that was switched on in the state that its rhythm has now. The rhythm is loaded from the server. */
export async function syncRhythm(address: string, unit: number, longitude: number, latitude: number): Promise<void> {
  const homeUid = AppGlobals.UUID;
  const record = await DeviceUnitService.getDeviceUnit(address, unit);
  if (!record.error && record.attr?.light?.rhythmEffective && AppGlobals.UUID === homeUid) {
    const { error, rhythms } = await RhythmService.getRhythmList({ homeUid, bdAddr: address, unit, destType: 'unit' });
    if (!error && rhythms?.length && AppGlobals.UUID === homeUid) meshSyncRhythm(longitude, latitude, address, unit, rhythms);
  }
  const live = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId, index }) => controlId === address && index === unit);
  if (!live || AppGlobals.UUID !== homeUid) return;
  const { bright: level, temperature, hue, saturation, functionId } = live;
  const report = { [address]: [{ unit, onoff: 1, level, temperature, hue, saturation, functionId }] };
  reportUnits(report);
  events.emit('devices_change', report);
}
