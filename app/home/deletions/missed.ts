import { homeKey, readJson, writeJson } from '../../core/ConfigStore';
import type { MissedNumbers, PendingDeletion, SceneOrGroupId } from '../../core/types/home';

/**
 * Ids of scenes and groups that were assigned while a device was away, which may still store the previous ones. One mark for
 * each device is enough, as it has missed all that came after it.
 */

const read = (home: string): MissedNumbers => ({ numbers: [], since: {}, ...readJson(homeKey(home, 'missedNumbers')) });

const isSame = (one: SceneOrGroupId, other: SceneOrGroupId): boolean => one.sceneId === other.sceneId && one.groupId === other.groupId;

/** `absent`: all devices that aren't told about this id. `isListed`: devices that are back, but may have missed earlier ids. */
export function noteMissed(home: string, number: SceneOrGroupId, absent: readonly string[], isListed: (bdAddr: string) => boolean): void {
  const { numbers, since } = read(home);
  const index = (numbers.at(-1)?.place ?? 0) + 1;
  const known = Object.entries(since).filter(([bdAddr]) => isListed(bdAddr));
  const all = Object.fromEntries([...known, ...absent.map(bdAddr => [bdAddr, since[bdAddr] ?? index] as const)]);
  const first = Math.min(...Object.values(all));
  const missed = [...numbers.filter(one => !isSame(one, number)), { ...number, place: index }].filter(one => one.place >= first);
  writeJson(homeKey(home, 'missedNumbers'), { numbers: missed, since: all });
}

export function missedBy(home: string, isListed: (bdAddr: string) => boolean): PendingDeletion[] {
  const { numbers, since } = read(home);
  return Object.entries(since).filter(([bdAddr]) => isListed(bdAddr))
    .flatMap(([bdAddr, first]) => numbers.filter(({ place }) => place >= first).map(({ place: _, ...number }) => ({ bdAddr, ...number })));
}

export function missedGroups(home: string): (bdAddr: string, groupId: number) => boolean {
  const { numbers, since } = read(home);
  const places = new Map(numbers.map(({ groupId, place }) => [groupId, place]));
  return (bdAddr, groupId) => (places.get(groupId) ?? -1) >= (since[bdAddr] ?? Infinity);
}

/** Call this when these devices have been told everything that they had missed. */
export function settleMissed(home: string, devices: ReadonlySet<string>): void {
  const { numbers, since } = read(home);
  const left = Object.entries(since).filter(([bdAddr]) => !devices.has(bdAddr));
  if (left.length < Object.keys(since).length) writeJson(homeKey(home, 'missedNumbers'), { numbers: left.length ? numbers : [], since: Object.fromEntries(left) });
}
