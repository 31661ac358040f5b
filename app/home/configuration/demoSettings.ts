import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import type { UnitAttrLightImpl } from '../../core/types/cloud';
import type { LocalDevice, LocalGroup } from '../../core/types/localHome';
import type { UnitState } from '../../core/types/mesh';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';

/** Settings of lamps, curtains and groups in the document of the demo home. */

type Unit = Pick<UnitState, 'controlId' | 'index'>;
type Settings = UnitAttrLightImpl & { name?: string };

const isIt = ({ controlId, index }: Unit) => (device: LocalDevice): boolean => device.btAddr === controlId && device.index === index;

const known = (settings: object) => Object.fromEntries(Object.entries(settings).filter(([, value]) => value !== undefined));

export const demoUnit = (unit: Unit): Settings | undefined => openLocalMesh()?.mesh.devices.find(isIt(unit)) as Settings | undefined;

export const demoGroup = (groupId: number): LocalGroup | undefined => openLocalMesh()?.mesh.groups.find(group => group.groupId === groupId);

export async function saveDemoUnit(unit: Unit, settings: Settings): Promise<void> {
  editMesh(({ devices }) => void Object.assign(devices.find(isIt(unit)) ?? {}, known(settings)), true);
}

export function saveDemoGroup(groupId: number, settings: { name?: string; transitionTime?: number }): void {
  editMesh(({ groups }) => void Object.assign(groups.find(group => group.groupId === groupId) ?? {}, known(settings)), true);
  events.emit('create', HomeChange.GROUPS);
}
