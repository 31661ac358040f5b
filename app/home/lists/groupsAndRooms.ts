import { postGroupInfo } from '../../cloud/HttpUtil/home';
import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import { fromJson, list, maybe, numberKey, record, text } from '../../core/shape';
import type { GroupRecord } from '../../core/types/cloud';
import type { DeviceUnitRecord, GroupState, GroupView, MeshGroupName } from '../../core/types/mesh';
import { getAllDevices } from '../../mesh/control/askLists';
import { loadHome } from '../data/loadHome';

/**
 * A room has three group ids: light room n, curtain room n + 32 and sensor room n + 64, with one name. The rooms
 * 0, 32 and 64 hold all devices of their kind.
 */

interface MeshRoom {
  roomId: number;
  name: string;
  groups: never[];
  sort: number;
}

interface MeshGroup {
  groupId: number;
  name: string;
  sort: number;
}

const isBaseRoom = (id: number): boolean => id === 0 || id === AppGlobals.LIGHT_GROUP_NUM || id === AppGlobals.CURTAIN_GROUP_NUM;

/** True if the room or group was deleted, after which its id is reused. While the list isn't loaded, groups count as existing. */
export function isGroupGone(id: number): boolean {
  const groups = isDemo() ? undefined : readHome('homeGroup')?.groups;
  return !!groups && id > 0 && !isBaseRoom(id) && !groups.some(({ groupId }) => Number(groupId) === id);
}

const nameOf = (id: number, name: string | null | undefined): string => {
  if (isBaseRoom(id)) return MessageCatalog.t('room0');
  return name && name !== 'null' ? name : `${MessageCatalog.t('group')}${id}`;
};

/** The other two ids of the room. */
export function otherIdsOfRoom(id: number): number[] {
  const { LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM, SENSOR_GROUP_NUM } = AppGlobals;
  if (id < LIGHT_GROUP_NUM) return [id + LIGHT_GROUP_NUM, id + CURTAIN_GROUP_NUM];
  if (id < CURTAIN_GROUP_NUM) return [id - LIGHT_GROUP_NUM, id + LIGHT_GROUP_NUM];
  return id < SENSOR_GROUP_NUM ? [id - LIGHT_GROUP_NUM, id - CURTAIN_GROUP_NUM] : [];
}

/** All ids of the room, this one first. A user group has only one. */
export const idsOfRoom = (id: number): number[] => [id, ...otherIdsOfRoom(id)];

/** Converts the mesh's names to rooms and groups. Missing ids of a room are added. */
function fromNames(names: readonly MeshGroupName[]): { rooms: MeshRoom[]; groups: MeshGroup[] } {
  const rooms: MeshRoom[] = [];
  const groups: MeshGroup[] = [];
  const known = new Set(names.map(({ groupId }) => Number(groupId)));
  let sort = 0;
  for (const entry of names.length ? names : [{ groupId: 0 }]) {
    const id = Number(entry.groupId);
    if (id >= AppGlobals.GROUP_START_ID) {
      groups.push({ groupId: id, name: entry.name ?? '', sort: groups.length });
      continue;
    }
    sort = isBaseRoom(id) ? 0 : sort + 1;
    const name = nameOf(id, entry.name);
    const roomIds = [id, ...otherIdsOfRoom(id).filter(otherId => !known.has(otherId))];
    for (const roomId of roomIds) {
      known.add(roomId);
      rooms.push({ roomId, name, groups: [], sort });
    }
  }
  return { rooms, groups };
}

const meshNames = record<{ groupList: MeshGroupName[] }>({ groupList: list(record({ groupId: numberKey, name: maybe(text) })) });

/** Takes over the names that are stored in the mesh. Rooms that the cloud lacks are created there. */
export async function groupNames(json: string | undefined, meshId?: string | number, meshName?: string): Promise<void> {
  log('MeshUtilgroupNames:', meshId, meshName);
  const names = fromJson(meshNames, json ?? '')?.groupList ?? [];
  const { rooms, groups } = fromNames(names);
  if (isVisitor()) {
    AppGlobals.VISITER_GROUPS = groups;
    AppGlobals.VISITER_ROOMS = rooms;
  } else {
    const homeUid = AppGlobals.UUID;
    const reply = await GroupService.getGroupList({ homeUid });
    if (reply.error || !reply.groups || AppGlobals.UUID !== homeUid) return;
    const inCloud = new Set(reply.groups.map(({ groupId }) => groupId));
    // Only rooms: user groups begin in the cloud.
    for (const { roomId, name } of rooms) if (!inCloud.has(roomId)) void postGroupInfo(roomId, name);
  }
  events.emit('group_names', names);
  getAllDevices('MeshUtil');
}

type Member = Pick<DeviceUnitRecord, 'onOff'> & { group?: readonly number[] };

/**
 * All ids that units belong to. An id is on if one of its units is. It is sorted by the position of its first
 * unit that is on, or of its last one if all are off.
 */
function groupStates(units: readonly Member[]): GroupState[] {
  const states = new Map<number, GroupState & { place: number }>();
  let index = 0;
  for (const { group = [], onOff } of units) {
    for (const groupId of group) {
      const state = states.get(groupId);
      index++;
      if (!state) {
        states.set(groupId, { groupId, onOff, place: index });
      } else if (!state.onOff) {
        state.onOff = onOff;
        state.place = index;
      }
    }
  }
  return [...states.values()].sort((a, b) => a.place - b.place).map(({ groupId, onOff }) => ({ groupId, onOff }));
}

const viewOf = ({ groupId, onOff }: GroupState, name: string): GroupView => ({
  controlId: groupId, name, onOff, group: [], isGroup: true, index: 0, apperanceType: '', type: 1, isChecked: false, isSetting: 0,
  level: 0, temperature: 0, hue: 0, saturation: 0, isHsl: false, isCtl: false, isLevel: false,
});

/** Views of the states whose id has a name, the first name given for it. */
function named(states: readonly GroupState[], names: readonly (readonly [id: number, name: string])[]): GroupView[] {
  const nameOfId = new Map([...names].reverse());
  return states.filter(({ groupId }) => nameOfId.has(groupId)).map(state => viewOf(state, nameOfId.get(state.groupId)!));
}

function publish(groups: GroupView[], rooms: GroupView[]): void {
  events.emit('groups_info', groups);
  events.emit('rooms_info', rooms);
}

/** Publishes the groups and rooms that have members, by their names in the cloud. */
export function publishNamedGroups(states: readonly GroupState[], { groups }: { groups: readonly Pick<GroupRecord, 'groupId' | 'name'>[] }): void {
  const views = named(states, groups.map(({ groupId, name }) => [groupId, name] as const));
  const isRoom = ({ controlId }: GroupView) => controlId < AppGlobals.GROUP_START_ID;
  publish(views.filter(view => !isRoom(view)), views.filter(isRoom));
}

async function loadAndPublish(states: readonly GroupState[]): Promise<void> {
  const document = await loadHome('homeGroup');
  if (document) publishNamedGroups(states, document);
}

/** Publishes which groups and rooms these units make up. */
export function groupsInfo(units: readonly Member[]): GroupState[] {
  const states = groupStates(units);
  if (isVisitor()) {
    publish(
      named(states, AppGlobals.VISITER_GROUPS.map(({ groupId, name }) => [groupId, name] as const)),
      named(states, AppGlobals.VISITER_ROOMS.map(({ roomId, name }) => [roomId, name] as const)),
    );
    return states;
  }
  const document = readHome('homeGroup');
  if (document) publishNamedGroups(states, document);
  else void loadAndPublish(states);
  return states;
}
