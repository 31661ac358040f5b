import { AppGlobals } from '../../core/AppGlobals';
import type { PendingDeletion } from '../../core/types/home';
import { pendingList } from '../data/pendingList';
import { missedGroups } from './missed';

export const nameOf = ({ bdAddr, sceneId, groupId, button }: PendingDeletion): string => [bdAddr, sceneId, groupId, button].join();

export const pendingDeletions = pendingList('forgettings', nameOf);

/** Delay before a device that didn't answer is told again. */
export const SILENT_MS = 600_000;
/** Delay before a new scene or group without members is checked again. */
export const EMPTY_MS = 30_000;

export const keyOf = (home: string, one: PendingDeletion): string => `${home} ${nameOf(one)}`;
/** The time from which a failed deletion may be sent again. */
export const later = new Map<string, number>();

export function postpone(home: string, parts: readonly PendingDeletion[], ms: number): void {
  for (const part of parts) later.set(keyOf(home, part), Date.now() + ms);
}

/** Returns a check for groups that a device still reports although they were deleted. It doesn't belong to them any more. */
export function leftGroups(): (bdAddr: string, groupId: number) => boolean {
  const left = new Set(pendingDeletions.read(AppGlobals.UUID).filter(({ groupId, button }) => groupId !== undefined && button === undefined).map(({ bdAddr, groupId }) => `${bdAddr} ${groupId}`));
  const hasMissed = missedGroups(AppGlobals.UUID);
  return (bdAddr, groupId) => left.has(`${bdAddr} ${groupId}`) || hasMissed(bdAddr, groupId);
}
