import { AppGlobals } from '../../../core/AppGlobals';
import { kindsOn, tileKinds, traitsOf, type DeviceKind } from '../../../core/deviceKinds';
import { deviceTiles, isRoomless, roomTiles } from '../tiles/room';
import type { GroupTile, RoomContent, UnitTile } from '../tiles/types';
import type { UnitFilter } from '../tiles/units';

/** Stands for the devices that are in no room. */
export const NO_ROOM = -1;

export interface Shown {
  roomId: number;
  /** "light", "curtain" or "sensor"; a page that shows all kinds has none. */
  apperanceType?: DeviceKind;
  /** Of the area whose devices are shown; 0 or none for those of the whole home. */
  meshUid?: string | number;
}

const { SWITCH_TYPE, LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM } = AppGlobals;

/** An area shows all devices of a room, which has one group each for lights, curtains and sensors. */
export function placeOf({ roomId, apperanceType, meshUid }: Shown): UnitFilter {
  if (roomId !== NO_ROOM) {
    const isWhole = !!meshUid && roomId < LIGHT_GROUP_NUM;
    return { kinds: tileKinds, rooms: isWhole ? [roomId, roomId + LIGHT_GROUP_NUM, roomId + CURTAIN_GROUP_NUM] : [roomId] };
  }
  if (meshUid) return { kinds: tileKinds.filter(kind => kind !== SWITCH_TYPE) };
  return { kinds: kindsOn(traitsOf(apperanceType ?? '').tab ?? 'light') };
}

/** `units`: those of the place. `rooms`: all rooms of the home; if unknown, no device counts as being in a deleted room. */
export function contentOf({ roomId }: Shown, units: UnitTile[], groups: GroupTile[], rooms?: ReadonlySet<number>): RoomContent {
  if (roomId !== NO_ROOM) return { tiles: deviceTiles(units, groups), rows: [], units };
  const roomless = units.filter(unit => isRoomless(unit, rooms));
  return { tiles: roomTiles(roomless, groups, []), rows: [], units: roomless };
}
