import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { grouped } from '../../core/grouped';
import type { PendingDeletion, SceneOrGroupId } from '../../core/types/home';
import { listedDevices } from '../../mesh/devices/lookups';
import { inTurn } from '../data/inTurn';
import { devicesIn, idKey, unusedIdCheck } from './numbers';
import { EMPTY_MS, nameOf, pendingDeletions, postpone, SILENT_MS } from './pendingDeletions';
import { tellParts, whoMayKnow } from './tellDevices';
import { changedKeyCheck, isKey, readKeys, tellKey } from './tellKeys';

/** A new scene or group without members for this long is not expected to get any. */
const MADE_MS = 600_000;
/** Since when each new scene or group is known to have no members. */
const emptySince = new Map<string, number>();

interface PresentMembers {
  /** The devices in the scene or group that has this id now; undefined if there is none. */
  of(number: SceneOrGroupId): readonly string[] | undefined;
  membersOf(groupId: number): readonly string[];
}

async function readPresentMembers(): Promise<PresentMembers | undefined> {
  const homeUid = AppGlobals.UUID;
  const [{ scenes }, { groups }, { deviceUnitGroups: links }] = await Promise.all([
    SceneService.getSceneList(), GroupService.getGroupList({ homeUid }), DeviceUnitService.getDeviceUnitGroupList({ homeUid }),
  ]);
  if (!scenes || !groups || !links) return undefined;
  const byGroup = grouped(links, ({ groupId }) => Number(groupId));
  const membersOf = (groupId: number) => (byGroup.get(groupId) ?? []).map(({ bdAddr }) => bdAddr);
  return {
    membersOf,
    of({ sceneId, groupId }) {
      if (groupId !== undefined) return groups.some(group => Number(group.groupId) === groupId) ? membersOf(groupId) : undefined;
      const scene = scenes.find(one => Number(one.sceneId) === sceneId);
      return scene && devicesIn(scene.items ?? [], membersOf);
    },
  };
}

/** Sends all due deletions. Resolves with the names of those that are settled; undefined if the present members can't be loaded. */
export async function sendDeletions(home: string, due: readonly PendingDeletion[]): Promise<ReadonlySet<string> | undefined> {
  const isSameMesh = sameMeshCheck();
  const numbers = [...grouped(due.filter(one => !isKey(one)), one => idKey(one))].map(([name, concerned]) => {
    const [number] = concerned;
    const isFree = unusedIdCheck(number);
    return { name, number, concerned, isFree: () => isSameMesh() && isFree() };
  });
  const isNew = changedKeyCheck(home, due.filter(isKey));
  const [presentMembers, records] = await Promise.all([readPresentMembers(), due.some(isKey) ? readKeys() : undefined]);
  if (!presentMembers || !isSameMesh()) return undefined;
  const settled = new Set<string>();
  const settle = (done: readonly PendingDeletion[]) => {
    for (const one of done) settled.add(nameOf(one));
    pendingDeletions.settle(home, ...done);
  };
  const keys = records ? due.filter(isKey) : [];
  if (!records) postpone(home, due.filter(isKey), EMPTY_MS);
  // Keys that someone has changed since are settled, as are the members of the new scene or group.
  settle(keys.filter(key => isNew(key, records!, !!presentMembers.of(key))));
  await Promise.all([
    // One id after the other, as a mesh only carries a few messages a second.
    inTurn(numbers, async ({ name, number, concerned, isFree }) => {
      // In another mesh of the home, no device would receive it.
      if (!isSameMesh()) return;
      const membersNow = presentMembers.of(number);
      const members = new Set(membersNow);
      // Devices that are away again are told another time.
      const listed = listedDevices();
      const present = concerned.filter(({ bdAddr }) => listed.has(bdAddr));
      const knowing = whoMayKnow(number, present);
      const isOpen = ({ bdAddr }: PendingDeletion) => knowing.has(bdAddr) && !members.has(bdAddr);
      const open = present.filter(isOpen);
      settle(present.filter(part => !isOpen(part)));
      if (!open.length || isStillMade(name, membersNow)) return postpone(home, open, EMPTY_MS);
      const failed = await tellParts(number, open, isFree, { members, membersOf: presentMembers.membersOf });
      settle(open.filter(({ bdAddr }) => !failed.has(bdAddr)));
      postpone(home, open.filter(({ bdAddr }) => failed.has(bdAddr)), isFree() ? SILENT_MS : EMPTY_MS);
    }),
    inTurn(keys.filter(key => !settled.has(nameOf(key))), async key => {
      if (!isSameMesh()) return;
      if (await tellKey(key, records!)) settle([key]);
      else postpone(home, [key], SILENT_MS);
    }),
  ]);
  return settled;
}

/** True while the new scene or group has no members, but may be about to get some. */
function isStillMade(name: string, members: readonly string[] | undefined): boolean {
  if (members?.length !== 0) {
    emptySince.delete(name);
    return false;
  }
  const since = emptySince.get(name) ?? Date.now();
  emptySince.set(name, since);
  return Date.now() - since < MADE_MS;
}
