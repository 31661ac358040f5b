import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import { isRoomless } from '../lights/tiles/room';
import type { LightTile } from '../lights/tiles/types';

export interface RoomSection {
  key: string;
  title: string;
  data: LightTile[];
}

/** Devices in no room, or in one that was deleted, come first; then each room with all its devices. */
export function roomSections(tiles: readonly LightTile[], rooms: readonly RoomRef[]): RoomSection[] {
  const ids = new Set(rooms.map(({ groupId }) => groupId));
  const groupOf = (tile: LightTile) => (tile.isGroup ? [] : tile.group);
  const sections = [
    { key: 'none', title: MessageCatalog.t('room0'), data: tiles.filter(tile => isRoomless({ group: groupOf(tile) }, ids)) },
    ...rooms.map(({ groupId, name }) => ({ key: String(groupId), title: name, data: tiles.filter(tile => groupOf(tile).includes(groupId)) })),
  ];
  return sections.filter(({ data }) => data.length > 0);
}
