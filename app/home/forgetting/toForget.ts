import { AppGlobals } from '../../core/AppGlobals';
import type { Forgetting } from '../../core/types/home';
import { openWork } from '../data/openWork';
import { missedGroups } from './missed';

export const nameOf = ({ bdAddr, sceneId, groupId, button }: Forgetting): string => [bdAddr, sceneId, groupId, button].join();

export const toForget = openWork('forgettings', nameOf);

/** The groups that a device names although they are gone: it belongs to none of them any more. */
export function leftGroups(): (bdAddr: string, groupId: number) => boolean {
  const left = new Set(toForget.read(AppGlobals.UUID).filter(({ groupId, button }) => groupId !== undefined && button === undefined).map(({ bdAddr, groupId }) => `${bdAddr} ${groupId}`));
  const hasMissed = missedGroups(AppGlobals.UUID);
  return (bdAddr, groupId) => left.has(`${bdAddr} ${groupId}`) || hasMissed(bdAddr, groupId);
}
