import { AppGlobals } from '../../core/AppGlobals';
import { events, type RoomRef } from '../../core/events';
import { unitKey } from '../../core/homeDocuments';
import type { QuickOperationItem, SceneTile } from '../../core/types/home';
import type { UnitView } from '../../core/types/mesh';
import { plainGroupTile, plainUnitTile } from './DemoDataUtil';
import { addSceneTile } from './QuickSceneUtil/sceneTiles';
import { addTile, airTile, airTiles, membersByGroup } from './QuickSceneUtil/tiles';

/** Without shared scenes there are still all on and all off. */
function sceneTiles(): SceneTile[] {
  const { VISITER_SCENES, SAVE_SCENE } = AppGlobals;
  return [...(VISITER_SCENES.length ? VISITER_SCENES : SAVE_SCENE), addSceneTile];
}

/** The home tab's tiles for a visitor, from the lists that the share code carried. */
export const VisiterDataUtil = {
  initQuickVisiter(units: UnitView[]): void {
    const { VISITER_QUICK, VISITER_AIR_SYSTEM, SYSTEM_AIR, SYSTEM_ORVANE } = AppGlobals;
    const live = new Map(units.map(view => [unitKey({ bdAddr: view.controlId, unit: view.index }), view]));
    const members = membersByGroup(VISITER_QUICK.map(({ groupId }) => Number(groupId)), units);
    const tiles = VISITER_QUICK.flatMap(({ destType, groupId, bdAddr = '', unit = 0, name }): QuickOperationItem[] => {
      if (destType === 'group') return [{ ...plainGroupTile(Number(groupId), name, members.get(Number(groupId)) ?? []), sort: 1 }];
      const view = live.get(unitKey({ bdAddr, unit }));
      return view ? [{ ...plainUnitTile(view, name), sort: 1 }] : [];
    });
    const air = airTiles(VISITER_AIR_SYSTEM, [SYSTEM_AIR, SYSTEM_ORVANE]).map(system => ({ ...airTile(system), sort: 0 }));
    events.emit('quick_data', [...air, ...tiles, addTile]);
  },

  initPage1SceneVisiter(): void {
    events.emit('scene_data', sceneTiles());
  },

  initSceneVisiter(): void {
    events.emit('scene_data_room', sceneTiles());
  },

  /** The light rooms. */
  initRoom(): RoomRef[] {
    return AppGlobals.VISITER_ROOMS
      .map(({ roomId, name }) => ({ groupId: Number(roomId), name }))
      .filter(({ groupId }) => groupId >= 1 && groupId < AppGlobals.LIGHT_GROUP_NUM);
  },
};
