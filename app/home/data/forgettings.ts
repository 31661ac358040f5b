import { AppGlobals } from '../../core/AppGlobals';
import type { Forgetting } from '../../core/types/home';
import { missedGroups } from './missedNumbers';
import { openWork } from './openWork';

export const nameOf = ({ bdAddr, sceneId, groupId, button }: Forgetting): string => [bdAddr, sceneId, groupId, button].join();

export const forgettings = openWork('forgettings', nameOf);

/** The groups that a device names although they are gone: it belongs to none of them any more. */
export function leftGroups(): (bdAddr: string, groupId: number) => boolean {
  const left = new Set(forgettings.read(AppGlobals.UUID).filter(({ groupId }) => groupId !== undefined).map(({ bdAddr, groupId }) => `${bdAddr} ${groupId}`));
  const hasMissed = missedGroups(AppGlobals.UUID);
  return (bdAddr, groupId) => left.has(`${bdAddr} ${groupId}`) || hasMissed(bdAddr, groupId);
}

/** Who has joined which group by a person's will, while the server may not know it yet. */
const joined = new Set<string>();
const joiningName = (home: string, bdAddr: string, groupId: number): string => [home, bdAddr, groupId].join();

export function noteJoining(home: string, bdAddr: string, groupId: number): void {
  joined.add(joiningName(home, bdAddr, groupId));
  forgettings.settle(home, { bdAddr, groupId });
}

export const hasJoined = (home: string, bdAddr: string, groupId: number): boolean => joined.has(joiningName(home, bdAddr, groupId));

/** The group is gone. */
export function endJoining(home: string, groupId: number): void {
  for (const name of joined) if (name.startsWith(`${home},`) && name.endsWith(`,${groupId}`)) joined.delete(name);
}
