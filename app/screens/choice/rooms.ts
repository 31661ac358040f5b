import { deviceIcon } from '../../components/deviceIcons';
import type { IconName } from '../../components/Icon';
import type { TickItem, TickRoom } from '../../components/RoomTicks';
import { AppGlobals } from '../../core/AppGlobals';
import { choiceKindOf } from '../../core/deviceKinds';
import type { UnitView } from '../../core/types/mesh';
import { membersByGroup } from '../../home/lists/QuickSceneUtil/tiles';
import { groupTarget, isBase, keyOf, type RoomOrGroup, type Target } from './targets';

/** The kinds of target. Each has its own tab. */
export type Kind = 'light' | 'curtain' | 'sensor' | 'air' | 'scene' | 'switch';

/** A row to tick, and what it stands for. */
export interface Choice<Chosen = Target> extends TickItem {
  kind: Kind;
  /** The rooms that it is in, among other groups. */
  group: readonly number[];
  /** Position among the devices and groups of its room, as sorted by the users. */
  sort?: number;
  target: Chosen;
}

/** `Own` is what a feature offers besides targets of the mesh. */
export interface ChoiceRoom<Own = never> extends TickRoom<Choice<Target | Own>> {
  kind: Kind;
  /** Stands for all other rooms of its kind. */
  isWhole: boolean;
  /** The room itself, if one command can reach it. */
  target?: Target;
}

/** The room, and all that can be ticked in it. */
export const rowsIn = <Own>(room: ChoiceRoom<Own>): (ChoiceRoom<Own> | Choice<Target | Own>)[] =>
  [room, ...room.items.flatMap(item => [item, ...(item.members ?? [])])];

/** In the user's order, but first the whole home and then the room `near`, which may be any of the room's three ids. */
export function nearFirst(rooms: readonly RoomOrGroup[], near = 0): RoomOrGroup[] {
  const { LIGHT_GROUP_NUM } = AppGlobals;
  const isNear = ({ groupId }: RoomOrGroup) => groupId % LIGHT_GROUP_NUM === near % LIGHT_GROUP_NUM;
  const place = (room: RoomOrGroup) => (isBase(room) ? -2 : isNear(room) ? -1 : room.sort);
  return [...rooms].sort((a, b) => place(a) - place(b));
}

export const choiceOf = (target: Target & Pick<UnitView, 'sort'>): Choice => ({
  key: keyOf(target), name: target.name, icon: deviceIcon(target), isOffline: target.isLine === 0,
  kind: choiceKindOf(target.apperanceType) as Kind, group: target.group, sort: target.sort, target,
});

/** User groups, each with its members to open. */
export function groupChoices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice[] {
  const members = membersByGroup(groups.map(({ groupId }) => groupId), units);
  return groups.flatMap(place => {
    const own = members.get(place.groupId)!;
    return own.length ? [{ ...choiceOf(groupTarget(place, own)), sort: place.sort, members: own.map(choiceOf) }] : [];
  });
}

/** The units that are in none of the groups. */
export function ungroupedChoices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice[] {
  const ids = new Set(groups.map(({ groupId }) => groupId));
  return units.filter(({ group }) => !group.some(id => ids.has(id))).map(choiceOf);
}

/** A group that is chosen whole or not at all. */
export const withoutMembers = (group: Choice): Choice => ({ ...group, members: undefined });

/** A room has three groups, each with its own id: for lights, curtains and sensors. Everything else in it belongs to the first. */
const kindsOfRoomGroups: readonly (readonly Kind[])[] = [['light', 'scene', 'air', 'switch'], ['curtain'], ['sensor']];

/** Id of a place for everything that is in no room. */
export const NO_ROOM = -1;

const wholeIcons: { [Of in Kind]?: IconName } = { light: 'LAMP_ICON_ON_NOR', air: 'SHEBEI_ICON_KT' };

/**
 * The rooms that hold something of these kinds, and before them the one that stands for the whole home.
 * Each choice is in the first of its rooms. Without a room, only air units can be chosen, unless there is a `NO_ROOM`.
 */
export function roomsWithChoices<Own>(
  places: readonly RoomOrGroup[], kinds: readonly Kind[], choices: readonly Choice<Target | Own>[], hasOneScene = true,
): ChoiceRoom<Own>[] {
  const rooms = places.flatMap(place => (
    (place.groupId === NO_ROOM ? kinds : kindsOfRoomGroups[Math.trunc(place.groupId / AppGlobals.LIGHT_GROUP_NUM)].filter(kind => kinds.includes(kind)))
      .map(kind => ({ place, kind, isWhole: isBase(place) && kind !== 'scene' }))
  ));
  const roomOf = ({ kind, group }: Choice<unknown>) =>
    rooms.find(room => room.kind === kind && group.includes(room.place.groupId) && (!room.isWhole || kind === 'air'))
    ?? rooms.find(room => room.kind === kind && room.place.groupId === NO_ROOM);
  const homes = choices.map(roomOf);
  return rooms.flatMap(room => {
    const { place, kind, isWhole } = room;
    const items = choices.filter((_, i) => homes[i] === room);
    const all = isWhole ? choices.filter(choice => choice.kind === kind) : items;
    if (!all.length) return [];
    const isReached = kind === 'light' || kind === 'curtain';
    return [{
      key: isReached ? keyOf({ controlId: place.groupId, index: 0 }) : `${kind} ${place.groupId}`,
      name: isWhole && kind === 'air' ? `${place.name}(${all.length})` : place.name,
      icon: isWhole ? wholeIcons[kind] : undefined,
      kind, isWhole, isSingle: hasOneScene && kind === 'scene', items,
      target: isReached ? groupTarget(place, all.map(({ target }) => target as Target)) : undefined,
    }];
  });
}
