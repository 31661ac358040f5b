import { MessageCatalog } from '../../../core/MessageCatalog';
import type { Room, RoomKind } from '../../../home/lists/roomLists';
import type { Choice, ChoiceRoom } from '../../choice/rooms';

/** First what is in no room, then the room itself, then the others; each only with something in it. */
export function sectionsOf(rooms: readonly Room[], kind: RoomKind, own: number, choices: readonly Choice[]): ChoiceRoom[] {
  const known = new Set(rooms.map(({ roomId }) => roomId));
  const section = (roomId: number, name: string, items: Choice[]): ChoiceRoom => ({ key: `room ${roomId}`, name, kind, isWhole: false, items });
  const ownFirst = [...rooms].sort((a, b) => Number(b.roomId === own) - Number(a.roomId === own));
  return [
    section(-1, MessageCatalog.t('devices_no_rooms'), choices.filter(({ group }) => !group.some(id => known.has(id)))),
    ...ownFirst.map(({ roomId, name }) => section(roomId, name, choices.filter(({ group }) => group.includes(roomId)))),
  ].filter(({ items }) => items.length);
}
