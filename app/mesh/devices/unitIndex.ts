import { unitKey } from '../../core/homeDocuments';
import type { DeviceUnitRecord } from '../../core/types/mesh';

type Indexed = Pick<DeviceUnitRecord, 'controlId' | 'index' | 'group'>;

/** Finds units by address, unit number or group without searching the whole list each time. */
export interface UnitIndex<Unit = DeviceUnitRecord> {
  unit(btAddr: string, unit: number): Unit | undefined;
  /** `key` comes from `keyOfUnit`. */
  at(key: string): Unit | undefined;
  /** The first unit of the device. */
  device(btAddr: string): Unit | undefined;
  group(groupId: number): readonly Unit[];
}

export const keyOfUnit = ({ controlId, index }: Pick<Indexed, 'controlId' | 'index'>): string => unitKey({ bdAddr: controlId, unit: index });

/** The index stays valid when a unit's record is replaced in the list, as long as its groups don't change. */
export function indexUnits<Unit extends Indexed>(units: readonly Unit[]): UnitIndex<Unit> {
  const byUnit = new Map<string, number>();
  const byDevice = new Map<string, number>();
  const byGroup = new Map<number, number[]>();
  units.forEach((unit, index) => {
    const key = keyOfUnit(unit);
    if (!byUnit.has(key)) byUnit.set(key, index);
    if (!byDevice.has(unit.controlId)) byDevice.set(unit.controlId, index);
    for (const group of new Set(unit.group)) {
      const members = byGroup.get(group);
      if (members) members.push(index);
      else byGroup.set(group, [index]);
    }
  });
  const at = (place: number | undefined) => (place === undefined ? undefined : units[place]);
  return {
    unit: (btAddr, unit) => at(byUnit.get(unitKey({ bdAddr: btAddr, unit }))),
    at: key => at(byUnit.get(key)),
    device: btAddr => at(byDevice.get(btAddr)),
    group: groupId => (byGroup.get(groupId) ?? []).map(index => units[index]),
  };
}
