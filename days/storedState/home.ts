import type { UnitState } from '../../app/core/types/mesh';
import { hillcrest, lakeside, showroom } from '../../sim/data/homes';
import type { Device } from '../../sim/mesh/Device';
import type { Unit } from '../../sim/mesh/Unit';
import type { Day } from '../Day';
import type { Person } from '../Person';

export const homes = [lakeside, showroom, hillcrest];

/** The server's record of the home. */
export const homeOf = ({ app: { AppGlobals } }: Person, { running: { cloud } }: Day) => cloud.home(AppGlobals.UUID)!;

/** The devices on the mesh. */
export const devicesOf = (who: Person, day: Day): Device[] =>
  homeOf(who, day).meshes.flatMap(({ meshId }) => [...day.running.world.meshes.get(meshId)!.devices.values()]);

/** The units as the phone knows them. */
export const unitsOf = ({ app: { AppGlobals } }: Person): readonly UnitState[] => AppGlobals.ALL_DEVICES_UNITS;

/** The existing units, with their groups on the server. Slats, a sensor's light and a music lamp's second segment have no record. */
export function unitsWithRecords(who: Person, day: Day): { unit: Unit; name: string; isRecorded: boolean; groupIds: number[] }[] {
  const { units, unitGroups } = homeOf(who, day);
  return devicesOf(who, day).filter(({ isOffline }) => !isOffline).flatMap(device => device.units.map(unit => {
    const record = units.find(({ bdAddr, unit: index }) => bdAddr === device.btAddr && index === unit.index);
    const groupIds = unitGroups.filter(link => link.bdAddr === device.btAddr && link.unit === unit.index).map(({ groupId }) => groupId);
    return { unit, name: record?.name ?? `${device.state.name} ${unit.index}`, isRecorded: !!record, groupIds };
  }));
}
