import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { events } from '../../core/events';
import { tellMembership } from '../../mesh/control/tellMembership';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import type { Steps } from '../data/Steps';
import { addDeviceGroups } from './configurationGroups';

interface Place {
  btAddr: string;
  /** Index in the unit's records. */
  unit: number;
  /** Index on the mesh; undefined for a unit that has no groups of its own there. */
  meshUnit?: number;
}

/** Replaces the unit's groups. They are recorded once the unit has confirmed them. */
export async function saveUnitGroups({ btAddr, unit, meshUnit }: Place, group: number[], steps: Steps): Promise<void> {
  const silent = meshUnit === undefined ? [] : await tellMembership([{ controlId: btAddr, index: meshUnit }], {
    send: () => addDeviceGroups(btAddr, meshUnit, group),
    isTaken: groups => groups.length === group.length && group.every(id => groups.includes(id)),
    goesOn: steps.isSameMesh,
  });
  await steps.accepted(!silent.length);
  await steps.needed(DeviceUnitService.updateDeviceUnitGroups(btAddr, unit, group));
  SaveLocalUtil.saveDeviceGroups(btAddr, unit, group);
  events.emit('home_device_unit_group', { action: 'update' });
}
