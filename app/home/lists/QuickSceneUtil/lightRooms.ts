import { AppGlobals } from '../../../core/AppGlobals';
import { readHome } from '../../../core/homeDocuments';
import type { GroupRecord } from '../../../core/types/cloud';

/** The light rooms, by which a fault notice names a device's room. */
export function lightRooms(): GroupRecord[] {
  return readHome('homeGroup')?.groups.filter(({ groupType }) => groupType === AppGlobals.GROUP_TYPE_LIGHT) ?? [];
}
