import type { LocalDevice } from '../../core/types/localHome';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import type { GroupTarget, UnitTarget } from './targets';

/** Applies the settings to the chosen devices of the demo home, and to all members of chosen groups. */
export function changeDemoHome(chosen: readonly (UnitTarget | GroupTarget)[], settings: Partial<LocalDevice>): void {
  const home = openLocalMesh();
  if (!home) return;
  const { devices, groups } = home.mesh;
  for (const { isGroup, controlId, index } of chosen) {
    const records = isGroup
      ? [...groups.filter(({ groupId }) => groupId === controlId), ...devices.filter(({ group }) => controlId === 0 || group.includes(controlId))]
      : devices.filter(device => device.btAddr === controlId && device.index === index);
    for (const record of records) Object.assign(record, settings);
  }
  home.save();
}
