import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import type { DeviceUnit } from '../../core/types/cloud';
import { cachedCloudUnits } from './cloudUnits';
import { SaveLocalUtil } from './SaveLocalUtil';

/** The tracks of a music controller are named by hidden units, behind unit 0, which is the controller itself. */
const unitOf = (track: number): number => track + 1;
const trackOf = (unit: number): number => unit - 1;

/** Sort position after everything that the user has put in order. */
const LAST = Number.MAX_SAFE_INTEGER;

/** By the number of the track. */
export const trackNames = (btAddr: string): Readonly<Record<number, string>> =>
  Object.fromEntries((cachedCloudUnits()?.ofDevice.get(btAddr) ?? []).map(({ unit, name }) => [trackOf(unit), name]));

/** Resolves with the server's error message, if any. */
export async function nameTrack({ bdAddr, pid, cid }: Pick<DeviceUnit, 'bdAddr' | 'pid' | 'cid'>, track: number, name: string): Promise<string | undefined> {
  const isSameMesh = sameMeshCheck();
  const record = { unit: unitOf(track), name, visible: false, sort: LAST, appearanceType: AppGlobals.LIGHT_TYPE };
  let { error } = await DeviceUnitService.createDeviceUnit(bdAddr, record);
  // It may have a name already.
  if (error && isSameMesh()) ({ error } = await DeviceUnitService.updateDeviceUnit(bdAddr, record.unit, { name }));
  if (error) return error;
  if (!isSameMesh()) return undefined;
  SaveLocalUtil.saveDevice(bdAddr, record.unit, { ...record, bdAddr, attr: {}, pid, cid } as DeviceUnit);
  // The user may already be back on the list of tracks.
  events.emit('home_device_unit_group', { action: 'update' });
  return undefined;
}
