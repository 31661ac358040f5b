import { GroupService } from '../../cloud/services/GroupService';
import { isDemo, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import { saveOrder } from '../data/displayOrder';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { idsOfRoom } from '../lists/groupsAndRooms';
import { deleteGroup, isGone, updateGroupName } from './configurationGroups';
import { roomCompleted } from './createRoom';
import { deleteDemoRoom, renameDemoRoom, sortDemoRooms } from './demoRooms';

/** Rooms in the cloud, on the mesh and in the cache, or in the demo home. */

/** Resolves with the server's error message, if any. */
export const renameRoom = async (roomId: number, name: string): Promise<string | undefined> => (
  isDemo() ? void renameDemoRoom(roomId, name) : withProgress(renameEverywhere(roomId, name))
);

async function renameEverywhere(roomId: number, name: string): Promise<string | undefined> {
  const isSameMesh = sameMeshCheck();
  await roomCompleted(roomId);
  if (!isSameMesh()) return MessageCatalog.t('toast29');
  let refusal: string | undefined;
  for (const id of idsOfRoom(roomId)) {
    refusal = (await GroupService.updateGroup(id, { name })).error;
    if (!isSameMesh()) return refusal;
    if (!refusal) {
      SaveLocalUtil.saveGroupName(id, name);
      void updateGroupName(id, name, true);
    } else if (id !== roomId && (await isGone(id))) {
      // The room has no group of this kind, which is not an error.
      refusal = undefined;
    } else {
      break;
    }
  }
  if (isSameMesh()) events.emit('create', HomeChange.GROUPS);
  return refusal;
}

/** The event `delete_group` reports the result. The user is shown an error. */
export async function deleteRoom(roomId: number): Promise<void> {
  if (!isDemo()) {
    const isSameMesh = sameMeshCheck();
    await roomCompleted(roomId);
    return isSameMesh() ? deleteGroup(roomId) : undefined;
  }
  deleteDemoRoom(roomId);
  events.emit('delete_group', 1);
}

/** Resolves with the server's error message, if any. */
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
