import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnitRecord } from '../../core/types/mesh';

/** The units of the mesh by address, unit number and group, so that a pass over many items walks no list for each. */
export interface UnitIndex {
  unit(btAddr: string, unit: number): DeviceUnitRecord | undefined;
  /** The first unit of the device. */
  device(btAddr: string): DeviceUnitRecord | undefined;
  group(groupId: number): readonly DeviceUnitRecord[];
}

export function indexUnits(units: readonly DeviceUnitRecord[] = AppGlobals.ALL_DEVICES_UNITS): UnitIndex {
  const byUnit = new Map<string, DeviceUnitRecord>();
  const byDevice = new Map<string, DeviceUnitRecord>();
  const byGroup = new Map<number, DeviceUnitRecord[]>();
  for (const unit of units) {
    const key = `${unit.controlId} ${unit.index}`;
    if (!byUnit.has(key)) byUnit.set(key, unit);
    if (!byDevice.has(unit.controlId)) byDevice.set(unit.controlId, unit);
    for (const group of new Set(unit.group)) {
      const members = byGroup.get(group);
      if (members) members.push(unit);
      else byGroup.set(group, [unit]);
    }
  }
  return {
    unit: (btAddr, unit) => byUnit.get(`${btAddr} ${unit}`),
    device: btAddr => byDevice.get(btAddr),
    group: groupId => byGroup.get(groupId) ?? [],
  };
}
