import { AppGlobals } from '../../core/AppGlobals';
import type { Forgetting } from '../../core/types/home';
import { openWork } from './openWork';

export const nameOf = ({ bdAddr, sceneId, groupId, button }: Forgetting): string => [bdAddr, sceneId, groupId, button].join();

export const forgettings = openWork('forgettings', nameOf);

/** The groups that a device names although they are gone: it belongs to none of them any more. */
export function leftGroups(): (bdAddr: string, groupId: number) => boolean {
  const left = new Set(forgettings.read(AppGlobals.UUID).filter(({ groupId }) => groupId !== undefined).map(({ bdAddr, groupId }) => `${bdAddr} ${groupId}`));
  return (bdAddr, groupId) => left.has(`${bdAddr} ${groupId}`);
}
