import { AppGlobals } from '../../core/AppGlobals';
import { fromStored, homeKey } from '../../core/ConfigStore';
import { readHome } from '../../core/homeDocuments';
import type { SceneItem } from '../../core/types/cloud';
import type { SceneOrGroupId } from '../../core/types/home';

/** Tracks which scene or group has an id now. */

/** How often this phone has assigned each id. */
const uses = new Map<string, number>();
export const idKey = ({ sceneId, groupId }: SceneOrGroupId, home = AppGlobals.UUID): string => [home, sceneId, groupId].join();

const scenesNow = fromStored(() => new Map(readHome('homeScene')?.scenes.map(({ sceneId, items }) => [Number(sceneId), JSON.stringify(items ?? [])])));
const groupsNow = fromStored(() => new Map(readHome('homeGroup')?.groups.map(({ groupId }) => [Number(groupId), ''])));

export const membersOf = (groupId: number): string[] =>
  (readHome('homeDeviceUnitGroups')?.deviceUnits ?? []).filter(({ group }) => group?.some(id => Number(id) === groupId)).map(({ bdAddr }) => bdAddr);

export const devicesIn = (items: readonly SceneItem[], members: (groupId: number) => string[]): string[] =>
  [...new Set(items.flatMap(({ destType, groupId, bdAddr }) => (destType === 'group' ? members(Number(groupId)) : bdAddr || [])))];

/** Call this when the id is assigned again. */
export const countUse = (number: SceneOrGroupId): void => void uses.set(idKey(number), (uses.get(idKey(number)) ?? 0) + 1);

/**
 * Returns a check that is true until a new scene or group gets this id, on any phone, or a device is added to the one that has
 * it now. From then on, the old one must not be deleted from devices any more.
 */
export function unusedIdCheck(number: SceneOrGroupId): () => boolean {
  const name = idKey(number);
  const home = AppGlobals.UUID;
  const { sceneId, groupId } = number;
  const owner = () => (groupId === undefined ? scenesNow(homeKey(home, 'homeScene')).get(sceneId!) : groupsNow(homeKey(home, 'homeGroup')).get(groupId));
  const count = uses.get(name);
  const before = owner();
  const members = () => (groupId === undefined ? [] : membersOf(groupId));
  const known = new Set(members());
  return () => AppGlobals.UUID === home && uses.get(name) === count && [before, undefined].includes(owner()) && members().every(one => known.has(one));
}

/** Devices that a user has added to a group or scene, while the server may not know it yet. */
const joined = new Map<string, Set<string>>();

export function noteJoining(home: string, bdAddr: string, number: SceneOrGroupId): void {
  const place = idKey(number, home);
  joined.set(place, (joined.get(place) ?? new Set()).add(bdAddr));
}

export const hasJoined = (home: string, bdAddr: string, number: SceneOrGroupId): boolean => !!joined.get(idKey(number, home))?.has(bdAddr);

/** Call this when the scene or group was deleted. */
export const endJoining = (home: string, number: SceneOrGroupId): void => void joined.delete(idKey(number, home));
