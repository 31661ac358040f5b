import { AppGlobals } from '../../core/AppGlobals';
import type { UnitState } from '../../core/types/mesh';
import { editMesh } from '../../mesh/demo/demoControl';


const LAST_ID = 255;

/** Returns the new group's id, the lowest free one; undefined if every id is taken. */
export function addDemoGroup(name: string): number | undefined {
  let groupId: number | undefined = AppGlobals.GROUP_START_ID;
  editMesh(({ groups }) => {
    const taken = new Set(groups.map(group => group.groupId));
    while (taken.has(groupId!)) groupId!++;
    if (groupId! > LAST_ID) return void (groupId = undefined);
    const { SAVE_RHYTHM_DATA: rhythmData, SAVE_RHYTHM_OPEN: isRhythmOpen, SAVE_TRANSITION_TIME: transitionTime } = AppGlobals;
    groups.push({ groupId: groupId!, name, sort: groups.length, rhythmData, isRhythmOpen, transitionTime });
  }, false);
  return groupId;
}

export function changeDemoGroup(groupId: number, { joined, left = [] }: { joined: readonly UnitState[]; left?: readonly UnitState[] }): void {
  editMesh(({ devices }) => {
    for (const device of devices) {
      const isIt = ({ controlId, index }: UnitState) => controlId === device.btAddr && index === device.index;
      const others = device.group.filter(id => id !== groupId);
      if (joined.some(isIt)) device.group = [...others, groupId];
      else if (left.some(isIt)) device.group = others;
    }
  }, false);
}

/** Also removes the group from its units, the home tab and the scenes, as the next group may get the same id. */
export function deleteDemoGroup(groupId: number): void {
  editMesh(mesh => {
    const isOther = ({ controlId }: { controlId: number | string }) => Number(controlId) !== groupId;
    mesh.groups = mesh.groups.filter(group => group.groupId !== groupId);
    mesh.quick = mesh.quick.filter(isOther);
    for (const device of mesh.devices) device.group = device.group.filter(id => id !== groupId);
    for (const scene of mesh.scene) scene.item = scene.item?.filter(isOther);
  }, false);
}
