import { postGroupInfo } from '../../cloud/HttpUtil/home';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { GroupRecord } from '../../core/types/cloud';
import { loadHome } from '../data/loadHome';
import { loadHomeGroups } from '../data/ServerUtil/lists';
import { otherIdsOfRoom } from '../lists/groupsAndRooms';

type Room = Pick<GroupRecord, 'groupId' | 'name'>;

/** A room needs a face for its lights, one for its curtains and one for its sensors. */
export function missingRoomGroups(groups: readonly Room[]): Room[] {
  const rooms = groups.filter(({ groupId }) => groupId < AppGlobals.GROUP_START_ID).sort((a, b) => a.groupId - b.groupId);
  const known = new Set(rooms.map(({ groupId }) => groupId));
  const missing: Room[] = [];
  for (const { groupId, name } of rooms) {
    for (const id of otherIdsOfRoom(groupId)) {
      if (known.has(id)) continue;
      known.add(id);
      missing.push({ groupId: id, name });
    }
  }
  return missing;
}

/** Adds missing groups to the home's rooms. False if its groups can't be loaded, or the user's role is unknown. */
export async function completeRooms(isSameMesh: () => boolean): Promise<boolean> {
  if (AppGlobals.AUTHORITY === AppGlobals.OTHER) return false;
  if (AppGlobals.AUTHORITY === AppGlobals.USER) return true;
  const known = readHome('homeGroup') ?? (await loadHome('homeGroup'));
  if (!known || !missingRoomGroups(known.groups).length) return !!known;
  const latest = await loadHome('homeGroup');
  if (!latest || !isSameMesh()) return false;
  for (const { groupId, name } of missingRoomGroups(latest.groups)) {
    await postGroupInfo(groupId, name);
    if (!isSameMesh()) return false;
  }
  await loadHomeGroups();
  return true;
}
