import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { clearReusedGroupIds } from '../deletions/cleanUp';
import { otherIdsOfRoom } from '../lists/groupsAndRooms';
import { groupTypes, kindOfRoom, type RoomKind } from '../lists/roomLists';
import { updateGroupName } from './configurationGroups';
import { addDemoRoom } from './demoRooms';

/** Sort position after all rooms that the user has put in order. */
const LAST = 256;

type CreatedRoom = { groupId: number; error?: undefined } | { error: string };

/** By group id. Rooms are shown before all their groups exist. */
const underWay = new Map<number, Promise<void>>();

/** Call this before renaming or deleting a room, as the change would miss groups that are still being created. */
export const roomCompleted = async (roomId: number): Promise<void> => underWay.get(roomId);

/** Creates a room, whose id the server assigns. Each room has three groups: for lights, for curtains and for sensors. */
export async function createRoom(name: string, { kind = 'light', sort = LAST }: { kind?: RoomKind; sort?: number } = {}): Promise<CreatedRoom> {
  if (isDemo()) {
    const groupId = addDemoRoom(name);
    return groupId === undefined ? { error: MessageCatalog.t('toast14') } : { groupId };
  }
  const isSameMesh = sameMeshCheck();
  const { error, groupId } = await GroupService.createGroup({ name, sort, groupType: groupTypes[kind] });
  if (error || groupId === undefined) return { error: error || MessageCatalog.t('toast29') };

  // If all ids for this kind of room are taken, the server assigns one of another kind, whose other ids belong to other rooms.
  const ids = [groupId, ...(kindOfRoom(groupId) === kind ? otherIdsOfRoom(groupId) : [])];
  const completed = completeRoom(ids, name, sort, kind, isSameMesh);
  for (const id of ids) underWay.set(id, completed);
  await completed.finally(() => ids.forEach(id => underWay.delete(id)));
  return { groupId };
}

/** `ids`: those of its groups, of which the server has created the first one. */
async function completeRoom(ids: readonly number[], name: string, sort: number, kind: RoomKind, isSameMesh: () => boolean): Promise<void> {
  const [groupId] = ids;
  const createdIds: number[] = [];
  const settings = { name, sort, transitionTime: AppGlobals.SAVE_TRANSITION_TIME, rhythmEffective: false, quick: false };
  if (isSameMesh()) clearReusedGroupIds(...ids);
  for (const id of ids) {
    const groupType = groupTypes[id === groupId ? kind : kindOfRoom(id)];
    if (!isSameMesh()) break;
    // If the server refuses a face, it is created at the next start of the home.
    if (id !== groupId && (await GroupService.createGroup({ groupId: id, name, sort, groupType })).error) continue;
    if (!isSameMesh()) break;
    await GroupService.updateGroup(id, settings);
    if (!isSameMesh()) break;
    SaveLocalUtil.saveRoom({ ...settings, groupId: id, uid: '', groupType });
    createdIds.push(id);
    // Shows the room before its other groups are created: over a slow network, the user would otherwise add it again.
    events.emit('create', HomeChange.GROUPS);
  }
  if (isSameMesh()) {
    // Must come last: for a room that the mesh names, the app itself adds missing groups, and sorts them after all other rooms.
    for (const id of createdIds) void updateGroupName(id, name, true);
  }
}
