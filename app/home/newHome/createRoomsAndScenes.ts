import { groupTypeOf } from '../../cloud/HttpUtil/home';
import { GroupService } from '../../cloud/services/GroupService';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { LocalMesh, LocalRoom } from '../../core/types/localHome';

/** A network as the phone's own document of homes has it. */
export const localMesh = ({ meshId, name, pwd }: Pick<HomeMesh, 'meshId' | 'name' | 'pwd'>, rooms: LocalRoom[]): LocalMesh => ({
  netId: meshId, name, password: pwd, rooms, groups: [], scene: AppGlobals.SAVE_SCENE, quick: [], devices: [],
});

/** Error message for a request that has failed or returned too little. */
export const refusalOf = (error: string | null | undefined): string => error || MessageCatalog.t('toast29');

/**
 * Creates a home's rooms on the server, and the scenes that every home has. Existing ones stay as they are, so this can be
 * repeated. Stops at the first error and resolves with its message.
 */
export async function createRoomsAndScenes(homeUid: string, rooms: readonly LocalRoom[]): Promise<string | undefined> {
  const [{ error: unread, groups }, { error, scenes }] = await Promise.all([GroupService.getGroupList({ homeUid }), HomeApiV5Table.sceneList({ homeUid })]);
  if (!groups || !scenes) return refusalOf(unread || error);
  const { SAVE_TRANSITION_TIME: transitionTime, SAVE_SCENE } = AppGlobals;
  const settings: Promise<unknown>[] = [];
  for (const { roomId: groupId, name, sort } of rooms) {
    if (groups.some(known => known.groupId === groupId)) continue;
    const created = await HomeApiV5Table.groupCreate({ homeUid }, { groupId, name, sort, groupType: groupTypeOf(groupId) });
    if (created.error) return created.error;
    settings.push(HomeApiV5Table.groupUpdate({ homeUid, groupId }, { name, sort, transitionTime, rhythmEffective: false, quick: false }));
  }
  for (const { sceneId, ...changes } of SAVE_SCENE) {
    const known = scenes.find(scene => scene.sceneId === sceneId);
    // A scene without a name was created, but its settings didn't arrive.
    if (known?.name) continue;
    const created = known ?? await HomeApiV5Table.sceneCreate({ homeUid }, { sceneId });
    if ('error' in created && created.error) return created.error;
    const changed = await HomeApiV5Table.sceneUpdate({ homeUid, sceneId }, changes);
    if (changed.error) return changed.error;
  }
  await Promise.all(settings);
  return undefined;
}
