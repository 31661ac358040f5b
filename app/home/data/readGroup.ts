import { GroupService } from '../../cloud/services/GroupService';
import { readHome } from '../../core/homeDocuments';
import type { GroupRecord } from '../../core/types/cloud';
import { withTimeout } from '../../core/withTimeout';

/** If the server takes longer, the phone's own copy counts. */
const CLOUD_MS = 2000;

export const answerOrCopy = async <Answer>(asked: Promise<Answer | undefined>, copy: () => Answer | undefined): Promise<Answer | undefined> =>
  (await withTimeout(CLOUD_MS, asked)) ?? copy() ?? asked;

/** Undefined if neither the server nor the phone has the group. */
export function readGroup(groupId: number): Promise<Partial<GroupRecord> | undefined> {
  const asked = GroupService.getGroup(groupId).then(group => (group.error ? undefined : group));
  return answerOrCopy<Partial<GroupRecord>>(asked, () => readHome('homeGroup')?.groups.find(known => Number(known.groupId) === groupId));
}
