import { AppGlobals } from '../../../core/AppGlobals';
import type { RoomRef } from '../../../core/events';
import type { GroupRecord } from '../../../core/types/cloud';
import { idsOfRoom } from '../../../home/lists/groupsAndRooms';
import { isRoomless } from '../../lights/tiles/room';

/** The home's rooms that contain units of the area. A room counts once, with all its group ids. `outside` holds units without a room. */
export function areaRooms(units: readonly { group?: readonly number[] }[], groups: readonly GroupRecord[], outside: RoomRef): RoomRef[] {
  const rooms = groups
    .filter(({ groupType, groupId }) => groupType === AppGlobals.GROUP_TYPE_LIGHT && Number(groupId) !== 0)
    .map(({ groupId, name }) => ({ groupId: Number(groupId), name }));
  const known = new Set(rooms.flatMap(({ groupId }) => idsOfRoom(groupId)));
  const used = new Set(units.flatMap(({ group = [] }) => group));
  const shown = rooms.filter(({ groupId }) => idsOfRoom(groupId).some(id => used.has(id)));
  return units.some(({ group = [] }) => isRoomless({ group: [...group] }, known)) ? [outside, ...shown] : shown;
}
