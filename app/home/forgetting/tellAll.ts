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

/** While a new scene or group has no members for this long, nobody is about to join it. */
const MADE_MS = 600_000;
/** Since when each new scene or group is known to have no members. */
const emptySince = new Map<string, number>();

interface Heirs {
  /** Who belongs to what has the number now; undefined while nothing has it. */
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

/** Answers who needs no telling any more; undefined when nobody can tell who belongs where. */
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
  // By a person's own will, as are those who belong to the new one.
  settle(keys.filter(key => isNew(key, records!, !!heirs.of(key))));
  await Promise.all([
    // One number after the other: a mesh carries a few words a second.
    inTurn(numbers, async ({ name, number, concerned, isFree }) => {
      // In another mesh of the home nobody hears it.
      if (!isHere()) return;
      const heirsNow = heirs.of(number);
      const members = new Set(heirsNow);
      // Who is gone again since hears it another time.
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

/** While nobody belongs to the new one it may be about to get members. */
function isStillMade(name: string, members: readonly string[] | undefined): boolean {
  if (members?.length !== 0) {
    emptySince.delete(name);
    return false;
  }
  const since = emptySince.get(name) ?? Date.now();
  emptySince.set(name, since);
  return Date.now() - since < MADE_MS;
}
