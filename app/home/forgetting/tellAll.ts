import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { grouped } from '../../core/grouped';
import type { Forgetting, NumberOfHome } from '../../core/types/home';
import { listedDevices } from '../../mesh/devices/lookups';
import { inTurn } from '../data/inTurn';
import { devicesIn, nameOfNumber, stillFree } from './numbers';
import { tellParts, whoMayKnow } from './tellDevices';
import { isKey, newWork, readKeys, tellKey } from './tellKeys';
import { EMPTY_MS, nameOf, postpone, SILENT_MS, toForget } from './toForget';

/** A new scene or group without members for this long is not expected to get any. */
const MADE_MS = 600_000;
/** Since when each new scene or group is known to have no members. */
const emptySince = new Map<string, number>();

interface Heirs {
  /** The devices in the scene or group that has this id now; undefined if there is none. */
  of(number: NumberOfHome): readonly string[] | undefined;
  membersOf(groupId: number): readonly string[];
}

async function readHeirs(): Promise<Heirs | undefined> {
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
export async function tellAll(home: string, due: readonly Forgetting[]): Promise<ReadonlySet<string> | undefined> {
  const isHere = stillHere();
  const numbers = [...grouped(due.filter(one => !isKey(one)), one => nameOfNumber(one))].map(([name, concerned]) => {
    const [number] = concerned;
    const isFree = stillFree(number);
    return { name, number, concerned, isFree: () => isHere() && isFree() };
  });
  const isNew = newWork(home, due.filter(isKey));
  const [heirs, records] = await Promise.all([readHeirs(), due.some(isKey) ? readKeys() : undefined]);
  if (!heirs || !isHere()) return undefined;
  const told = new Set<string>();
  const settle = (done: readonly Forgetting[]) => {
    for (const one of done) told.add(nameOf(one));
    toForget.settle(home, ...done);
  };
  const keys = records ? due.filter(isKey) : [];
  if (!records) postpone(home, due.filter(isKey), EMPTY_MS);
  // Keys that someone has changed since are settled, as are the members of the new scene or group.
  settle(keys.filter(key => isNew(key, records!, !!heirs.of(key))));
  await Promise.all([
    // One id after the other, as a mesh only carries a few messages a second.
    inTurn(numbers, async ({ name, number, concerned, isFree }) => {
      // In another mesh of the home, no device would receive it.
      if (!isHere()) return;
      const heirsNow = heirs.of(number);
      const members = new Set(heirsNow);
      // Devices that are away again are told another time.
      const listed = listedDevices();
      const present = concerned.filter(({ bdAddr }) => listed.has(bdAddr));
      const knowing = whoMayKnow(number, present);
      const isOpen = ({ bdAddr }: Forgetting) => knowing.has(bdAddr) && !members.has(bdAddr);
      const open = present.filter(isOpen);
      settle(present.filter(part => !isOpen(part)));
      if (!open.length || isStillMade(name, heirsNow)) return postpone(home, open, EMPTY_MS);
      const failed = await tellParts(number, open, isFree, { members, membersOf: heirs.membersOf });
      settle(open.filter(({ bdAddr }) => !failed.has(bdAddr)));
      postpone(home, open.filter(({ bdAddr }) => failed.has(bdAddr)), isFree() ? SILENT_MS : EMPTY_MS);
    }),
    inTurn(keys.filter(key => !told.has(nameOf(key))), async key => {
      if (!isHere()) return;
      if (await tellKey(key, records!)) settle([key]);
      else postpone(home, [key], SILENT_MS);
    }),
  ]);
  return told;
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
