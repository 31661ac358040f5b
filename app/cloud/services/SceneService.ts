import { AppGlobals } from '../../core/AppGlobals';
import type { SceneCreateReqImpl, SceneItemUpdateReqImpl, SceneListReqParamsImpl, SceneUpdateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

export const SceneService = {
  /** Without `sceneId` the server gives the new scene its id. */
  createScene(scene: SceneCreateReqImpl) {
    return HomeApiV5Table.sceneCreate({ homeUid: AppGlobals.UUID }, scene);
  },

  updateScene(sceneId: number, changes: SceneUpdateReqImpl) {
    return HomeApiV5Table.sceneUpdate({ homeUid: AppGlobals.UUID, sceneId }, changes);
  },

  /** The scene has these items and no others from now on. */
  updateSceneItem(sceneId: number, items: SceneItemUpdateReqImpl) {
    return HomeApiV5Table.sceneItemUpdate({ homeUid: AppGlobals.UUID, sceneId }, items);
  },

  getScene(sceneId: number) {
    const homeUid = AppGlobals.UUID;
    return HomeApiV5Table.sceneGetByParam({ homeUid, sceneId }, { homeUid, sceneId });
  },

  getSceneList() {
    const homeUid = AppGlobals.UUID;
    return HomeApiV5Table.sceneList({ homeUid }, { homeUid });
  },

  /** The scenes of any home, for instance those of one room. */
  getSceneListByParams(query: SceneListReqParamsImpl, homeUid: string) {
    return HomeApiV5Table.sceneList({ homeUid }, query);
  },

  deleteScene(sceneId: number, homeUid = AppGlobals.UUID) {
    return HomeApiV5Table.sceneDeleteByParam({ homeUid, sceneId }, { homeUid, sceneId });
  },
};
