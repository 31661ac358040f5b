import { isAddingAll } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { unitsNow } from '../../mesh/devices/units';
import { recordOfUnit, type CloudUnits } from '../data/cloudUnits';
import { deviceLocation } from '../lists/QuickSceneUtil/deviceLocation';
import { changeKind, registerDevice, registerUnit, saveGroups, type Registered } from './registerUnit';
import { addressesAtWork, presentGroups, type UnitNeed } from './unitNeeds';

interface Met {
  /** The server has answered for every unit. */
  isWhole: boolean;
  /** What the server has refused. */
  refused: UnitNeed[];
}

/** After this many devices in a row without an answer, the server counts as unreachable. */
const MOST_SILENT = 3;

/** The unit's present state. Many units take minutes, in which one may have been renamed, moved, deleted or replaced. */
function asItIsNow({ what, unit }: UnitNeed): DeviceUnitRecord | undefined {
  const now = unitsNow().unit(unit.controlId, unit.index);
  const isKnown = now && (what !== 'groups' || now.group.length > 0);
  return isKnown && !addressesAtWork().has(unit.controlId) ? { ...unit, ...now } : undefined;
}

/** Deals with one unit after another. `stepped` is called when the server has answered for a unit. */
export async function meetNeeds(
  needs: readonly UnitNeed[], { ofDevice }: CloudUnits, place: string, isHere: () => boolean, stepped: () => void,
): Promise<Met> {
  let sort = [...ofDevice.values()].reduce((count, records) => count + records.length, 0);
  const registered = new Set<string>();

  const hasDevice = async (unit: DeviceUnitRecord): Promise<boolean> => {
    const { controlId } = unit;
    if (ofDevice.has(controlId) || registered.has(controlId)) return true;
    if (isAddingAll()) deviceLocation(controlId, place, place, place);
    const isRegistered = await registerDevice(unit);
    if (isRegistered) registered.add(controlId);
    return isRegistered;
  };
  const meet = async (need: UnitNeed, unit: DeviceUnitRecord): Promise<Registered> => {
    if (need.what === 'kind') return changeKind(unit);
    if (need.what === 'record') {
      const made = (await hasDevice(unit)) && isHere() ? await registerUnit(unit, { sort: sort++ }, isHere) : 'silent';
      if (made !== 'done' || !need.groups || !isHere()) return made;
    }
    return saveGroups(unit, need.groups ?? presentGroups(unit, recordOfUnit(ofDevice.get(unit.controlId), unit.index)?.group), isHere);
  };

  const refused: UnitNeed[] = [];
  let left = needs.length;
  const silent = new Set<string>();
  for (const need of needs) {
    const unit = asItIsNow(need);
    if (!unit || silent.has(unit.controlId)) continue;
    const outcome = await meet(need, unit);
    if (!isHere()) break;
    if (outcome === 'silent') {
      silent.add(unit.controlId);
      if (silent.size === MOST_SILENT) break;
      continue;
    }
    silent.clear();
    left--;
    if (outcome === 'refused') refused.push(need);
    stepped();
  }
  return { isWhole: !left, refused };
}
