import { postGroupInfo } from '../../cloud/HttpUtil/home';
import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { GroupRecord } from '../../core/types/cloud';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { twinsOf } from '../lists/groupsAndRooms';

/** Behind the rooms that have been put in order. */
const SORT = 256;

export type CreatedRoom = { groupId: number; error?: undefined } | { error: string };

/** The server gives the room its id. It has a face for its lights, one for its curtains and one for its sensors. */
export async function createRoom(name: string): Promise<CreatedRoom> {
  const { GROUP_TYPE_LIGHT, GROUP_TYPE_CURTAIN, GROUP_TYPE_SENSOR, SAVE_TRANSITION_TIME: transitionTime, LIGHT_GROUP_NUM } = AppGlobals;
  const isHere = stillHere();
  const { error, groupId } = await GroupService.createGroup({ name, sort: SORT, groupType: GROUP_TYPE_LIGHT });
  if (error || groupId === undefined) return { error: error || MessageCatalog.t('toast29') };

  const changes = { name, sort: SORT, transitionTime, rhythmEffective: false, quick: false };
  await GroupService.updateGroup(groupId, changes);
  const twins = groupId < LIGHT_GROUP_NUM ? twinsOf(groupId) : [];
  for (const twin of twins) if (isHere()) await postGroupInfo(twin, name);
  if (!isHere()) return { groupId };

  const types = [GROUP_TYPE_LIGHT, GROUP_TYPE_CURTAIN, GROUP_TYPE_SENSOR];
  [groupId, ...twins].forEach((id, face) => SaveLocalUtil.saveRoom({ ...changes, groupId: id, uid: '', groupType: types[face] } satisfies GroupRecord));
  events.emit('create', HomeChange.GROUPS);
  return { groupId };
}
