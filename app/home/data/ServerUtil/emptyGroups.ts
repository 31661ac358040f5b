import { DeviceUnitService } from '../../../cloud/services/DeviceUnitService';
import { GroupService } from '../../../cloud/services/GroupService';
import { AppGlobals } from '../../../core/AppGlobals';

/** A mesh has ids for 96 user groups; clearing up begins before they run out. */
const MAX_GROUPS = 90;

/** Deletes the user groups that no unit belongs to, once there are many. */
export async function deleteGroupNoDevice(): Promise<void> {
  const homeUid = AppGlobals.UUID;
  const list = await GroupService.getGroupList({ homeUid, groupType: AppGlobals.GROUP_TYPE_GROUP });
  if (list.error || !list.groups || list.groups.length <= MAX_GROUPS) return;
  // Most groups have members: one request for all finds them, instead of one per group.
  const all = await DeviceUnitService.getDeviceUnitGroupList({ homeUid });
  if (all.error || !all.deviceUnitGroups) return;
  const joined = new Set(all.deviceUnitGroups.map(({ groupId }) => Number(groupId)));
  for (const { groupId } of list.groups.filter(group => !joined.has(Number(group.groupId)))) {
    if (AppGlobals.UUID !== homeUid) return;
    // A unit may have joined the group since.
    const links = await DeviceUnitService.getDeviceUnitGroupList({ homeUid, groupId });
    if (links.error && links.failure) return;
    if (links.error || links.deviceUnitGroups?.length !== 0 || AppGlobals.UUID !== homeUid) continue;
    const deleted = await GroupService.deleteGroup(groupId);
    if (deleted.error && deleted.failure) return;
  }
}
