import { AppGlobals } from '../../core/AppGlobals';
import type { Forgetting, NumberOfHome } from '../../core/types/home';
import { missedGroups } from './missedNumbers';
import { openWork } from './openWork';

export const nameOf = ({ bdAddr, sceneId, groupId, button }: Forgetting): string => [bdAddr, sceneId, groupId, button].join();

export const forgettings = openWork('forgettings', nameOf);

/** The groups that a device names although they are gone: it belongs to none of them any more. */
export function leftGroups(): (bdAddr: string, groupId: number) => boolean {
  const left = new Set(forgettings.read(AppGlobals.UUID).filter(({ groupId, button }) => groupId !== undefined && button === undefined).map(({ bdAddr, groupId }) => `${bdAddr} ${groupId}`));
  const hasMissed = missedGroups(AppGlobals.UUID);
  return (bdAddr, groupId) => left.has(`${bdAddr} ${groupId}`) || hasMissed(bdAddr, groupId);
}

/** Who has joined which group, or was given a part in which scene, by a person's will, while the server may not know it yet. */
const joined = new Map<string, Set<string>>();
const placeOf = (home: string, { sceneId, groupId }: NumberOfHome): string => [home, sceneId, groupId].join();

export function noteJoining(home: string, bdAddr: string, number: NumberOfHome): void {
  const place = placeOf(home, number);
  joined.set(place, (joined.get(place) ?? new Set()).add(bdAddr));
}

export const hasJoined = (home: string, bdAddr: string, number: NumberOfHome): boolean => !!joined.get(placeOf(home, number))?.has(bdAddr);

/** The scene or the group is gone. */
export const endJoining = (home: string, number: NumberOfHome): void => void joined.delete(placeOf(home, number));
