import type { UnitState } from '../../app/core/types/mesh';
import { lakeside } from '../../sim/data/homes';
import type { Device } from '../../sim/mesh/Device';
import type { Day } from '../Day';
import type { Person } from '../Person';

export const homes = [lakeside];

/** As the server has it. */
export const homeOf = ({ app: { AppGlobals } }: Person, { running: { cloud } }: Day) => cloud.home(AppGlobals.UUID)!;

/** On the mesh. */
export const devicesOf = (who: Person, day: Day): Device[] =>
  homeOf(who, day).meshes.flatMap(({ meshId }) => [...day.running.world.meshes.get(meshId)!.devices.values()]);

/** As the phone has them. */
export const unitsOf = ({ app: { AppGlobals } }: Person): readonly UnitState[] => AppGlobals.ALL_DEVICES_UNITS;
