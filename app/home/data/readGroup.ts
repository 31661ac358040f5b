import { GroupService } from '../../cloud/services/GroupService';
import { readHome } from '../../core/homeDocuments';
import type { GroupRecord } from '../../core/types/cloud';
import { answerOrCopy } from '../../core/withTimeout';

/** Undefined if neither the server nor the phone has the group. */
export function readGroup(groupId: number): Promise<Partial<GroupRecord> | undefined> {
  const asked = GroupService.getGroup(groupId).then(group => (group.error ? undefined : group));
  return answerOrCopy<Partial<GroupRecord> | undefined>(asked, () => readHome('homeGroup')?.groups.find(known => Number(known.groupId) === groupId));
}
