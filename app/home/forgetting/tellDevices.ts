import { AppGlobals } from '../../core/AppGlobals';
import { pause } from '../../core/pause';
import type { Forgetting, NumberOfHome } from '../../core/types/home';
import { deleteDeviceGroup } from '../../mesh/control/groups';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { tellMembership } from '../../mesh/control/tellMembership';
import { deleteDeviceScene, deleteScene, deleteSceneGroup } from '../scenes/sceneStoring';
import { hasJoined } from './numbers';

/** Telling devices that a scene or a group which they may know is gone. */

/** Pauses between devices, so that people can go on switching their lamps. */
const PAUSE_MS = 50;
/** The other units of a device answer a little later, and don't say for which scene. */
const LATE_MS = 500;
/** More are told by one word to all, or to a room. */
const MANY = 10;

interface Present {
  /** Who belongs to what has the number now. */
  members: ReadonlySet<string>;
  membersOf(groupId: number): readonly string[];
}

const joinedSince = (number: NumberOfHome, btAddr: string): boolean => hasJoined(AppGlobals.UUID, btAddr, number);

const addressesOf = (parts: readonly Forgetting[]): Set<string> => new Set(parts.map(({ bdAddr }) => bdAddr));

/** By what the devices themselves have told last: the home's own lists leave such a group out. */
const unitsIn = (groupId: number, addresses: ReadonlySet<string>) => AppGlobals.ALL_DEVICES
  .filter(({ btAddrStr }) => addresses.has(btAddrStr) && !joinedSince({ groupId }, btAddrStr))
  .flatMap(({ btAddrStr: controlId, unitInfoList }) => unitInfoList.flatMap(({ groupList }, index) => (groupList.includes(groupId) ? { controlId, index } : [])));

/** Devices tell their groups by themselves, but not their scenes. */
export function whoMayKnow({ sceneId, groupId }: NumberOfHome, parts: readonly Forgetting[]): ReadonlySet<string> {
  const addresses = addressesOf(parts);
  if (groupId !== undefined) return new Set(unitsIn(groupId, addresses).map(({ controlId }) => controlId));
  return new Set([...addresses].filter(btAddr => !joinedSince({ sceneId }, btAddr)));
}

/** Answers who has not taken it. */
export async function tellParts(number: NumberOfHome, parts: readonly Forgetting[], goesOn: () => boolean, present: Present): Promise<ReadonlySet<string>> {
  const { sceneId, groupId } = number;
  const failed = groupId === undefined ? await tellScene(sceneId!, parts, goesOn, present) : await tellGroup(groupId, parts, goesOn);
  return new Set(failed.map(({ controlId }) => controlId));
}

async function tellScene(sceneId: number, parts: readonly Forgetting[], goesOn: () => boolean, present: Present): Promise<{ controlId: string }[]> {
  const others = parts.length > MANY && goesOn() ? await tellTogether(sceneId, addressesOf(parts), goesOn, present) : addressesOf(parts);
  // Each unit of a device answers for itself, and the first one for all.
  const failed = await sendToAll([...others].map(controlId => ({ controlId, index: 0 })), {
    send: ({ controlId }) => void (joinedSince({ sceneId }, controlId) || deleteDeviceScene(controlId, sceneId, AppGlobals.UNIT_MASK_ALL)),
    listen: take => answers('onSceneRegDeleteStatus')((btAddr, isAccepted) => take(btAddr, isAccepted)),
    pauseMs: PAUSE_MS, goesOn,
  });
  if (others.size) await pause(LATE_MS);
  return failed;
}

/** Rooms have their numbers below the groups'; three of them hold all devices of a kind. */
const isRoom = (id: number): boolean => id < AppGlobals.SENSOR_GROUP_NUM && id % AppGlobals.LIGHT_GROUP_NUM !== 0;

/**
 * One word to all when nobody belongs to the scene that has the number now, also nobody who is not on the phone's list yet: he
 * would hear it, too. Else one to each room without such a device. Answers who is left.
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
    // Nobody knows whom it has reached.
    if (!goesOn()) return new Set(addresses);
    deleteSceneGroup(sceneId, room);
    await pause(PAUSE_MS);
  }
  return left;
}

const tellGroup = (groupId: number, parts: readonly Forgetting[], goesOn: () => boolean): Promise<{ controlId: string }[]> => tellMembership(unitsIn(groupId, addressesOf(parts)), {
  send: ({ controlId, index }) => void (joinedSince({ groupId }, controlId) || deleteDeviceGroup(groupId, controlId, index)),
  isTaken: groups => !groups.includes(groupId),
  pauseMs: PAUSE_MS, goesOn,
});
