import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import type { LocalMesh } from '../../core/types/localHome';
import { BleUtil } from '../../mesh/BleUtil';
import { editMesh } from '../../mesh/demo/demoControl';
import { idsOfRoom } from '../lists/groupsAndRooms';

function editRooms(edit: (mesh: LocalMesh) => void): void {
  editMesh(edit, true);
  events.emit('create', HomeChange.GROUPS);
}

/** One above the highest, else the lowest that is free; undefined when every id is taken. */
function nextRoomId(rooms: LocalMesh['rooms']): number | undefined {
  const ids = new Set(rooms.map(({ roomId }) => roomId).filter(id => id < AppGlobals.LIGHT_GROUP_NUM));
  const next = Math.max(0, ...ids) + 1;
  if (next < AppGlobals.LIGHT_GROUP_NUM) return next;
  return Array.from({ length: AppGlobals.LIGHT_GROUP_NUM }, (_, id) => id).find(id => id > 0 && !ids.has(id));
}

/** Returns the new room's id; undefined if every id is taken. */
export function addDemoRoom(name: string): number | undefined {
  let groupId: number | undefined;
  editRooms(mesh => {
    groupId = nextRoomId(mesh.rooms);
    if (groupId === undefined) return;
    const sort = Math.max(0, ...mesh.rooms.map(room => room.sort)) + 1;
    const roomIds = idsOfRoom(groupId).map(roomId => ({ roomId, name, isUpdateName: false, groups: [], scene: [], sort }));
    mesh.rooms = [...[...mesh.rooms].sort(BleUtil.roomIdSort).sort(BleUtil.dataSort), ...roomIds];
  });
  return groupId;
}

export function renameDemoRoom(roomId: number, name: string): void {
  const roomIds = idsOfRoom(roomId);
  editRooms(({ rooms }) => {
    for (const room of rooms) if (roomIds.includes(room.roomId)) room.name = name;
  });
}

/** The room's devices are in no room afterwards, and its scenes belong to the whole home. */
export function deleteDemoRoom(roomId: number): void {
  const roomIds = idsOfRoom(roomId);
  editRooms(mesh => {
    mesh.rooms = mesh.rooms.filter(room => !roomIds.includes(room.roomId));
    mesh.quick = mesh.quick.filter(({ controlId }) => !roomIds.includes(Number(controlId)));
    for (const scene of mesh.scene) if (roomIds.includes(scene.groupId)) scene.groupId = 0;
    for (const device of mesh.devices) device.group = device.group.filter(id => !roomIds.includes(id));
  });
}

/** All three groups of a room follow the one that was moved. */
export function sortDemoRooms(roomIds: readonly number[]): void {
  const places = new Map(roomIds.flatMap((roomId, i) => idsOfRoom(roomId).map(face => [face, i + 1] as const)));
  editMesh(({ rooms }) => {
    for (const room of rooms) room.sort = places.get(room.roomId) ?? room.sort;
  }, true);
}
