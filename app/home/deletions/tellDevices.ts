import { AppGlobals } from '../../core/AppGlobals';
import { pause } from '../../core/pause';
import type { PendingDeletion, SceneOrGroupId } from '../../core/types/home';
import { deleteDeviceGroup } from '../../mesh/control/groups';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { tellMembership } from '../../mesh/control/tellMembership';
import { deleteDeviceScene, deleteScene, deleteSceneGroup } from '../scenes/sceneStoring';
import { hasJoined } from './numbers';

/** Deletes scenes and groups that no longer exist from the devices that may store them. */

/** Pauses between devices, so that people can go on switching their lamps. */
const PAUSE_MS = 50;
/** The other units of a device answer a little later, and don't say for which scene. */
const LATE_MS = 500;
/** If there are more devices, one message is sent to all or to a room. */
const MANY = 10;

interface Present {
  /** The devices in the scene or group that has this id now. */
  members: ReadonlySet<string>;
  membersOf(groupId: number): readonly string[];
}

const joinedSince = (number: SceneOrGroupId, btAddr: string): boolean => hasJoined(AppGlobals.UUID, btAddr, number);

const addressesOf = (parts: readonly PendingDeletion[]): Set<string> => new Set(parts.map(({ bdAddr }) => bdAddr));

/** Uses the groups that the devices have reported last, as the home's own lists no longer contain a deleted group. */
const unitsIn = (groupId: number, addresses: ReadonlySet<string>) => AppGlobals.ALL_DEVICES
  .filter(({ btAddrStr }) => addresses.has(btAddrStr) && !joinedSince({ groupId }, btAddrStr))
  .flatMap(({ btAddrStr: controlId, unitInfoList }) => unitInfoList.flatMap(({ groupList }, index) => (groupList.includes(groupId) ? { controlId, index } : [])));

/** The devices that may still store the scene or group. Devices report their groups, but not their scenes. */
export function whoMayKnow({ sceneId, groupId }: SceneOrGroupId, parts: readonly PendingDeletion[]): ReadonlySet<string> {
  const addresses = addressesOf(parts);
  if (groupId !== undefined) return new Set(unitsIn(groupId, addresses).map(({ controlId }) => controlId));
  return new Set([...addresses].filter(btAddr => !joinedSince({ sceneId }, btAddr)));
}

/** Resolves with the devices that have not confirmed the deletion. */
export async function tellParts(
  number: SceneOrGroupId, parts: readonly PendingDeletion[], goesOn: () => boolean, present: Present,
): Promise<ReadonlySet<string>> {
  const { sceneId, groupId } = number;
  const failed = groupId === undefined ? await tellScene(sceneId!, parts, goesOn, present) : await tellGroup(groupId, parts, goesOn);
  return new Set(failed.map(({ controlId }) => controlId));
}

async function tellScene(sceneId: number, parts: readonly PendingDeletion[], goesOn: () => boolean, present: Present): Promise<{ controlId: string }[]> {
  const others = parts.length > MANY && goesOn() ? await tellTogether(sceneId, addressesOf(parts), goesOn, present) : addressesOf(parts);
  // Each unit of a device sends its own reply. The first one counts for the whole device.
  const failed = await sendToAll([...others].map(controlId => ({ controlId, index: 0 })), {
    send: ({ controlId }) => void (joinedSince({ sceneId }, controlId) || deleteDeviceScene(controlId, sceneId, AppGlobals.UNIT_MASK_ALL)),
    listen: take => answers('onSceneRegDeleteStatus')((btAddr, isAccepted) => take(btAddr, isAccepted)),
    pauseMs: PAUSE_MS, goesOn,
  });
  if (others.size) await pause(LATE_MS);
  return failed;
}

/** Rooms have lower ids than groups. Three of these ids are no rooms, but hold all devices of a kind. */
const isRoom = (id: number): boolean => id < AppGlobals.SENSOR_GROUP_NUM && id % AppGlobals.LIGHT_GROUP_NUM !== 0;

/**
 * Sends one message to all devices if the scene that has this id now has no members, not even devices that the phone has not
 * listed yet, as these would receive it, too. Else sends one to each room without members. Resolves with the remaining devices.
 */
async function tellTogether(sceneId: number, addresses: ReadonlySet<string>, goesOn: () => boolean, { members, membersOf }: Present): Promise<Set<string>> {
  if (!members.size) {
    deleteScene(sceneId);
    return new Set();
  }
  const isMember = (btAddr: string) => members.has(btAddr) || joinedSince({ sceneId }, btAddr);
  const shared = new Set(AppGlobals.ALL_DEVICES.filter(({ btAddrStr }) => isMember(btAddrStr)).flatMap(({ unitInfoList }) => unitInfoList.flatMap(({ groupList }) => groupList)));
  const free = new Map<number, boolean>();
  const isFree = (id: number) => {
    if (!free.has(id)) free.set(id, isRoom(id) && !shared.has(id) && !membersOf(id).some(isMember));
    return free.get(id)!;
  };
  const left = new Set(addresses);
  const rooms = new Set<number>();
  for (const { btAddrStr, unitInfoList } of AppGlobals.ALL_DEVICES) {
    const own = unitInfoList.map(({ groupList }) => groupList.find(isFree));
    if (!left.has(btAddrStr) || own.includes(undefined)) continue;
    left.delete(btAddrStr);
    for (const room of own) rooms.add(room!);
  }
  for (const room of rooms) {
    // It is unknown which devices the messages have reached.
    if (!goesOn()) return new Set(addresses);
    deleteSceneGroup(sceneId, room);
    await pause(PAUSE_MS);
  }
  return left;
}

const tellGroup = (groupId: number, parts: readonly PendingDeletion[], goesOn: () => boolean): Promise<{ controlId: string }[]> => tellMembership(unitsIn(groupId, addressesOf(parts)), {
  send: ({ controlId, index }) => void (joinedSince({ groupId }, controlId) || deleteDeviceGroup(groupId, controlId, index)),
  isTaken: groups => !groups.includes(groupId),
  pauseMs: PAUSE_MS, goesOn,
});
