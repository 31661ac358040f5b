import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { traitsOf } from '../../core/deviceKinds';
import { readHome } from '../../core/homeDocuments';
import type { Screen } from '../../core/Screen';
import type { GroupType } from '../../core/types/cloud';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { loadHome } from '../data/loadHome';

/** A room is there for its lights, its curtains and its sensors, each with an id of its own. */
export const roomKinds = ['light', 'curtain', 'sensor'] as const;
export type RoomKind = (typeof roomKinds)[number];

export interface Room {
  roomId: number;
  name: string;
  sort: number;
}

export const groupTypes: Record<RoomKind, GroupType> = {
  light: AppGlobals.GROUP_TYPE_LIGHT, curtain: AppGlobals.GROUP_TYPE_CURTAIN, sensor: AppGlobals.GROUP_TYPE_SENSOR,
};

/** The room that holds all devices of the kind. */
export const baseRoom = (kind: RoomKind): number => roomKinds.indexOf(kind) * AppGlobals.LIGHT_GROUP_NUM;

/** Only for the ids of rooms, not of user groups. */
export const kindOfRoom = (roomId: number): RoomKind => roomKinds[Math.trunc(roomId / AppGlobals.LIGHT_GROUP_NUM)];

/** The kind of room that a device belongs to, by its `apperanceType`. Devices that no tab shows belong to sensor rooms. */
export const roomKindOf = (device: string): RoomKind => traitsOf(device).tab ?? 'sensor';

/** The home's rooms of one kind, as they are stored; undefined when they cannot be read. */
export async function readRooms(kind: RoomKind): Promise<Room[] | undefined> {
  const isOwn = ({ roomId }: Pick<Room, 'roomId'>) => roomId !== baseRoom(kind);
  if (isDemo()) return openLocalMesh()?.mesh.rooms.filter(room => kindOfRoom(room.roomId) === kind && isOwn(room));
  if (isVisitor()) return AppGlobals.VISITER_ROOMS.filter(room => kindOfRoom(room.roomId) === kind && isOwn(room)).map((room, sort) => ({ ...room, sort }));
  const document = readHome('homeGroup') ?? (await loadHome('homeGroup'));
  return document?.groups
    .filter(({ groupType }) => groupType === groupTypes[kind])
    .map(({ groupId, name, sort }) => ({ roomId: Number(groupId), name, sort }))
    .filter(isOwn);
}

/** Returns the id of the chosen room, or undefined if another phone has deleted it, as the next room gets its id. 0 stands for no room. */
export const unlessDeleted = (rooms: readonly Room[], chosen?: number): number | undefined =>
  (chosen === 0 || rooms.some(({ roomId }) => roomId === chosen) ? chosen : undefined);

/** Passes the rooms to a page, and again whenever another phone has changed them. */
export function followRooms(page: Pick<Screen<object>, 'on'>, kind: RoomKind, take: (rooms: Room[]) => void): void {
  const read = () => void readRooms(kind).then(rooms => rooms && take(rooms));
  page.on('home_group', read);
  read();
}
