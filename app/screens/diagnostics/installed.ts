import { AppGlobals } from '../../core/AppGlobals';
import { isMember } from '../../core/conditions';
import { tileKinds, type DeviceKind } from '../../core/deviceKinds';
import type { UnitView } from '../../core/types/mesh';
import { cachedCloudUnits } from '../../home/data/cloudUnits';
import { ServerUtil } from '../../home/data/ServerUtil';
import { MeshUtil } from '../../home/MeshUtil';

export const installedKinds: readonly DeviceKind[] = [...tileKinds, AppGlobals.GATE_WAY];

/** Calls `step` at once if the phone has the home's records of its units, otherwise after requesting them. */
export function withRecords(step: () => void): void {
  if (cachedCloudUnits() || !isMember()) step();
  else void ServerUtil.loadHomeUnits().then(step);
}

/** The mesh's units, by the names and in the groups that people gave them. */
export function installedUnits(kinds: readonly DeviceKind[]): UnitView[] {
  const records = cachedCloudUnits();
  return MeshUtil.initAllDevicesByType(kinds).map(unit => {
    const record = records?.ofDevice.get(unit.controlId)?.find(({ unit: index }) => index === unit.index);
    return record ? { ...unit, name: record.name, group: record.group ?? [] } : unit;
  });
}
