import { loadMissing, readHome } from '../../cloud/sync/homeCache';
import { deviceIcon } from '../../components/deviceIcons';
import type { TickItem, TickRoom } from '../../components/RoomTicks';
import { AppGlobals } from '../../core/AppGlobals';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { GroupRecord } from '../../core/types/cloud';
import type { UnitView } from '../../core/types/mesh';
import { openLocalMesh } from '../../mesh/localMesh';

interface GroupTarget {
  isGroup: true;
  /** Id of the group or room; room 0 is the whole home. */
  controlId: number;
  index: 0;
}

export interface UnitTarget {
  isGroup: false;
  /** Address text. */
  controlId: string;
  index: number;
}

/** A unit, or a user group that stands for its members. */
export type Choice = TickItem & (UnitTarget | GroupTarget) & { group: readonly number[]; onOff: boolean };
/** A command reaches a whole room like a group. */
export type ChoiceRoom = TickRoom<Choice> & GroupTarget;

const keyOf = (controlId: string | number, index = 0): string => `${controlId} ${index}`;
export const WHOLE_HOME = keyOf(0);

export function unitChoice(unit: UnitView): Choice {
  const { controlId, index, name, group, onOff } = unit;
  return { isGroup: false, controlId, index, key: keyOf(controlId, index), name, group, onOff, icon: deviceIcon(unit) };
}

/** User groups in place of their members, behind the units that are in none. */
export function joinGroups(units: readonly UnitView[], groups: readonly RoomRef[]): Choice[] {
  const joined = groups.flatMap(({ groupId, name }): Choice[] => {
    const members = units.filter(({ group }) => group.includes(groupId));
    if (!members.length) return [];
    const onOff = members.some(unit => unit.onOff);
    return [{
      isGroup: true, controlId: groupId, index: 0, key: keyOf(groupId), name, group: members[0].group, onOff,
      icon: deviceIcon({ ...members[0], isGroup: true, onOff }),
    }];
  });
  const alone = units.filter(({ group }) => !groups.some(({ groupId }) => group.includes(groupId)));
  return [...alone.map(unitChoice), ...joined];
}

/** Each choice stands in the first of its rooms. What is in none of them cannot be chosen. */
export function furnish(rooms: readonly RoomRef[], choices: readonly Choice[]): ChoiceRoom[] {
  const places = choices.map(({ group }) => rooms.find(({ groupId }) => groupId !== 0 && group.includes(groupId)));
  return rooms.map((room): ChoiceRoom => {
    const items = choices.filter((_, i) => places[i] === room);
    const target = { isGroup: true, controlId: room.groupId, index: 0, key: keyOf(room.groupId), items } as const;
    if (target.key === WHOLE_HOME) return { ...target, name: MessageCatalog.t('room0'), icon: 'LAMP_ICON_ON_NOR' };
    return { ...target, name: room.name, disabled: !items.length };
  });
}

/** The home's rooms and its user groups; undefined when they cannot be read. The demo home shows the rooms of its lights. */
export async function roomsAndGroups(isListed: (group: GroupRecord) => boolean): Promise<{ rooms: RoomRef[]; groups: RoomRef[] } | undefined> {
  if (AppGlobals.MESH_DEMO === 1) {
    const home = openLocalMesh()?.mesh;
    const rooms = home?.rooms.map(({ roomId, name }) => ({ groupId: roomId, name })).filter(({ groupId }) => groupId < AppGlobals.LIGHT_GROUP_NUM);
    return home && rooms && { rooms: rooms.sort((a, b) => a.groupId - b.groupId), groups: home.groups };
  }
  const groups = (readHome('homeGroup') ?? (await loadMissing('homeGroup')))?.groups;
  return groups && { rooms: groups.filter(isListed), groups: groups.filter(({ groupType }) => groupType === AppGlobals.GROUP_TYPE_GROUP) };
}
