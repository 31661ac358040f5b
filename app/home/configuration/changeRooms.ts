import { GroupService } from '../../cloud/services/GroupService';
import { isDemo, stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import { awaited } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { saveOrder } from '../data/displayOrder';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { twinsOf } from '../lists/groupsAndRooms';
import { deleteGroup, isGone, updateGroupName } from './configurationGroups';
import { deleteDemoRoom, renameDemoRoom, sortDemoRooms } from './demoRooms';

/** Rooms in the cloud, on the mesh and in the cache; in the virtual experience those of its home. */

/** Answers the server's refusal, if any. */
export const renameRoom = async (roomId: number, name: string): Promise<string | undefined> => (
  isDemo() ? void renameDemoRoom(roomId, name) : awaited(renameEverywhere(roomId, name))
);

async function renameEverywhere(roomId: number, name: string): Promise<string | undefined> {
  const isHere = stillHere();
  let refusal: string | undefined;
  for (const id of [roomId, ...twinsOf(roomId)]) {
    refusal = (await GroupService.updateGroup(id, { name })).error;
    if (!isHere()) return refusal;
    if (!refusal) {
      SaveLocalUtil.saveGroupName(id, name);
      void updateGroupName(id, name, true);
    } else if (id !== roomId && (await isGone(id))) {
      // The room lacks this face.
      refusal = undefined;
    } else {
      break;
    }
  }
  if (isHere()) events.emit('create', HomeChange.GROUPS);
  return refusal;
}

/** `delete_group` tells how it ended; a refusal is shown. */
export async function deleteRoom(roomId: number): Promise<void> {
  if (!isDemo()) return deleteGroup(roomId);
  deleteDemoRoom(roomId);
  events.emit('delete_group', 1);
}

/** Answers the server's refusal, if any. */
export async function saveRoomOrder(roomIds: readonly number[]): Promise<string | undefined> {
  if (isDemo()) {
    sortDemoRooms(roomIds);
  } else {
    const refusal = await saveOrder(roomIds.map(controlId => ({ isGroup: true, controlId, index: 0 })), 1);
    if (refusal) return refusal;
  }
  events.emit('sort', 1);
  return undefined;
}
