import { isDemo } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { Room, RoomKind } from '../../../home/lists/roomLists';
import type { Choice, ChoiceRoom } from '../../choice/rooms';

/** Devices in no room come first, then the room itself, then the others. Empty sections are left out. */
export function sectionsOf(rooms: readonly Room[], kind: RoomKind, own: number, choices: readonly Choice[]): ChoiceRoom[] {
  const known = new Set(rooms.map(({ roomId }) => roomId));
  const section = (roomId: number, name: string, items: Choice[]): ChoiceRoom => ({ key: `room ${roomId}`, name, kind, isWhole: false, items });
  const ownFirst = [...rooms].sort((a, b) => Number(b.roomId === own) - Number(a.roomId === own));
  const roomless = choices.filter(({ group }) => !group.some(id => known.has(id)));
  // A panel's load that was hidden in the virtual experience is in no group at all.
  const isHidden = ({ group }: Choice) => isDemo() && !group.length;
  return [
    section(-1, MessageCatalog.t('devices_no_rooms'), roomless.filter(choice => !isHidden(choice))),
    section(-2, MessageCatalog.t('not_configured'), roomless.filter(isHidden)),
    ...ownFirst.map(({ roomId, name }) => section(roomId, name, choices.filter(({ group }) => group.includes(roomId)))),
  ].filter(({ items }) => items.length);
}
