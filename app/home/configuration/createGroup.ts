import type { GroupUpdateReqImpl } from '../../cloud/operations';
import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { refuse } from '../../core/guards';
import type { CloudReply, GroupRecord } from '../../core/types/cloud';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { loadHomeGroups } from '../data/ServerUtil/lists';
import { clearReusedGroupIds } from '../deletions/cleanUp';
import { updateGroupName } from './configurationGroups';

/** Sort position after all groups that the user has put in order. */
const SORT = 256;

/** Creates a user group in a room. The server assigns its id; its name is still being saved when this resolves. */
export async function createGroup(name: string, roomId: number): Promise<CloudReply<GroupRecord>> {
  const isSameMesh = sameMeshCheck();
  const reply = await GroupService.createParentGroup({ parentGroupId: roomId });
  if (!reply.error && isSameMesh()) {
    clearReusedGroupIds(reply.groupId);
    const settings = { quick: false, rhythmEffective: false, transitionTime: AppGlobals.SAVE_TRANSITION_TIME, name, sort: SORT };
    // Otherwise the group is shown only after the server's next two responses. `reply` may contain nothing but the id.
    SaveLocalUtil.saveGroup({ ...reply, ...settings, groupType: AppGlobals.GROUP_TYPE_GROUP, parentGroupId: roomId });
    void updateGroupName(reply.groupId, name, false);
    void keepSettings(reply.groupId, settings);
  }
  return reply;
}

async function keepSettings(groupId: number, settings: GroupUpdateReqImpl): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const { error } = await GroupService.updateGroup(groupId, settings);
  if (!isSameMesh()) return;
  if (error) refuse('toast29');
  else await loadHomeGroups();
}
