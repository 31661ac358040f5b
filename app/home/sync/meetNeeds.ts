import { isAddingAll } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { keyOfUnit } from '../../mesh/devices/unitIndex';
import type { CloudUnits } from '../data/cloudUnits';
import type { HubPage } from '../hub/HubPage';
import { deviceLocation } from '../lists/QuickSceneUtil/deviceLocation';
import { changeKind, registerDevice, registerUnit, saveGroups, type Registered } from './registerUnit';
import type { UnitNeed } from './unitNeeds';

export interface Met {
  /** Every request was answered. */
  isWhole: boolean;
  /** Units that the server did not take, by their `unitKey`. */
  refused: string[];
}

type Place = Pick<HubPage['state'], 'province' | 'city' | 'country'>;

/** One unit after another. `stepped` hears when each is done. */
export async function meetNeeds(
  needs: readonly UnitNeed[], { ofDevice }: CloudUnits, { province, city, country }: Place, isHere: () => boolean, stepped: () => void,
): Promise<Met> {
  const sort = [...ofDevice.values()].reduce((count, records) => count + records.length, 0);
  /** Whether the cloud has the device: several units may need it. */
  const devices = new Map<string, boolean>();

  const hasDevice = async (unit: DeviceUnitRecord): Promise<boolean> => {
    const { controlId } = unit;
    if (!devices.has(controlId)) {
      if (isAddingAll()) deviceLocation(controlId, province, city, country);
      devices.set(controlId, ofDevice.has(controlId) || (await registerDevice(unit)));
    }
    return devices.get(controlId)!;
  };
  const meet = async (need: UnitNeed): Promise<Registered> => {
    const { unit } = need;
    if (need.what === 'groups') return saveGroups(unit, need.groups, isHere);
    if (need.what === 'kind') return changeKind(unit);
    return (await hasDevice(unit)) && isHere() ? registerUnit(unit, { sort }, isHere) : 'silent';
  };

  const met: Met = { isWhole: true, refused: [] };
  for (const need of needs) {
    const outcome = await meet(need);
    if (!isHere()) return { ...met, isWhole: false };
    if (outcome === 'silent') met.isWhole = false;
    if (outcome === 'refused') met.refused.push(keyOfUnit(need.unit));
    stepped();
  }
  return met;
}
