import { isAddingAll } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { unitsNow } from '../../mesh/devices/units';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { recordOfUnit, type CloudUnits } from '../data/cloudUnits';
import { deviceLocation } from '../lists/QuickSceneUtil/deviceLocation';
import { addressesAtWork, presentGroups, type RecordGap } from './recordGaps';
import { changeKind, registerDevice, registerUnit, saveGroups, type Registered } from './registerUnit';

interface FillResult {
  /** The server has answered for every unit. */
  isWhole: boolean;
  /** What the server has refused. */
  refused: RecordGap[];
}

/** After this many devices in a row without an answer, the server counts as unreachable. */
const MOST_SILENT = 3;

/** The unit's present state. Many units take minutes, in which one may have been renamed, moved, deleted or replaced. */
function asItIsNow({ what, unit }: RecordGap): DeviceUnitRecord | undefined {
  const now = unitsNow().unit(unit.controlId, unit.index);
  const isKnown = now && (what !== 'groups' || now.group.length > 0);
  return isKnown && !addressesAtWork().has(unit.controlId) ? { ...unit, ...now } : undefined;
}

/** Deals with one unit after another. `stepped` is called when the server has answered for a unit. */
export async function fillRecordGaps(
  gaps: readonly RecordGap[], { ofDevice }: CloudUnits, place: string, isSameMesh: () => boolean, stepped: () => void,
): Promise<FillResult> {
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
  const fill = async (gap: RecordGap, unit: DeviceUnitRecord): Promise<Registered> => {
    if (gap.what === 'kind') return changeKind(unit);
    if (gap.what === 'record') {
      const made = (await hasDevice(unit)) && isSameMesh() ? await registerUnit(unit, { sort: sort++ }, isSameMesh) : 'silent';
      if (made !== 'done' || !gap.groups || !isSameMesh()) return made;
    }
    const record = recordOfUnit(ofDevice.get(unit.controlId), unit.index);
    if (record?.visible === false && !record.group?.length) {
      // The load was deleted while its switch had no power, so the switch still has its rooms.
      addDeviceGroups(unit.controlId, unit.index, []);
      return 'done';
    }
    return saveGroups(unit, gap.groups ?? presentGroups(unit, record?.group), isSameMesh);
  };

  const refused: RecordGap[] = [];
  let left = gaps.length;
  const silent = new Set<string>();
  for (const gap of gaps) {
    const unit = asItIsNow(gap);
    if (!unit || silent.has(unit.controlId)) continue;
    const outcome = await fill(gap, unit);
    if (!isSameMesh()) break;
    if (outcome === 'silent') {
      silent.add(unit.controlId);
      if (silent.size === MOST_SILENT) break;
      continue;
    }
    silent.clear();
    left--;
    if (outcome === 'refused') refused.push(gap);
    stepped();
  }
  return { isWhole: !left, refused };
}
