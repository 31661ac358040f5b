import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, sameMeshCheck } from '../../core/conditions';
import { editHome, readHome } from '../../core/homeDocuments';
import type { UnitView } from '../../core/types/mesh';
import { editMesh } from '../../mesh/demo/demoControl';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { FreshUIUtil } from '../data/FreshUIUtil';
import { baseRoom, type Room, type RoomKind } from '../lists/roomLists';
import { changeMembership } from './changeMembership';
import { addDeviceGroups, updateGroupName } from './configurationGroups';
import { roomCompleted } from './createRoom';

type Moved = Pick<UnitView, 'controlId' | 'index' | 'group' | 'pid' | 'cid'>;

interface Move<Unit> {
  room: Pick<Room, 'roomId' | 'name'>;
  kind: RoomKind;
  units: readonly Unit[];
  /** Asked before each unit. */
  goesOn?(): boolean;
}

/** All units of such a device are in the same groups. */
const isWhole = ({ pid, cid }: Moved): boolean => DeviceFunctionByPidCidUtil.isWelmora(pid, cid);

/** Moves units to a room; they stay in their user groups. Resolves with the units that have not confirmed it. */
export async function moveIntoRoom<Unit extends Moved>({ room, kind, units, goesOn }: Move<Unit>): Promise<Unit[]> {
  const groupsOf = ({ group }: Moved) => [baseRoom(kind), room.roomId, ...group.filter(id => id >= AppGlobals.GROUP_START_ID)];
  if (isDemo()) {
    const groups = new Map(units.map(unit => [`${unit.controlId} ${unit.index}`, groupsOf(unit)]));
    editMesh(({ devices }) => {
      for (const device of devices) device.group = groups.get(`${device.btAddr} ${device.index}`) ?? device.group;
    }, true);
    return [];
  }

  const isSameMesh = sameMeshCheck();
  const save = (unit: Unit) => {
    const { controlId, index } = unit;
    const moved = isWhole(unit) ? AppGlobals.ALL_DEVICES_UNITS.filter(other => other.controlId === controlId).map(other => other.index) : [index];
    FreshUIUtil.freshUIByGroupChange({ [controlId]: moved.map(place => ({ unit: place, groups: groupsOf(unit) })) });
  };
  const failed = await changeMembership(units.filter((unit, i) => !isWhole(unit) || units.findIndex(({ controlId }) => controlId === unit.controlId) === i), {
    send: unit => addDeviceGroups(unit.controlId, wholeUnit(unit), groupsOf(unit)),
    isTaken: groups => groups.includes(room.roomId),
    onAnswer: save,
    isOneByOne: true,
    goesOn,
  });
  void nameRoom(room, isSameMesh);
  return failed;
}

/** Sends the room's name to its new devices, which store it. */
async function nameRoom({ roomId, name }: Pick<Room, 'roomId' | 'name'>, isSameMesh: () => boolean): Promise<void> {
  // Sent earlier, the name of a new room would create its other groups too, and sort them after all other rooms.
  await roomCompleted(roomId);
  // Another user may have renamed the room since the page was opened.
  const known = readHome('homeGroup')?.groups.find(({ groupId }) => Number(groupId) === roomId);
  if (isSameMesh()) void updateGroupName(roomId, known?.name ?? name, false);
}

/** Moves user groups to the room that their members have moved to. Resolves with the server's error message, if any. */
export async function placeGroups(groupIds: readonly number[], parentGroupId: number): Promise<string | undefined> {
  const isSameMesh = sameMeshCheck();
  for (const groupId of isDemo() ? [] : groupIds) {
    const { error } = await GroupService.updateGroup(groupId, { parentGroupId });
    if (error || !isSameMesh()) return error;
    editHome('homeGroup', ({ groups }) => {
      for (const group of groups) if (Number(group.groupId) === groupId) group.parentGroupId = parentGroupId;
    });
  }
  return undefined;
}
