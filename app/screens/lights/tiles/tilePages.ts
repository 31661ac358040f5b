import { refuse } from '../../../core/guards';
import type { RouteName } from '../../../core/routes';
import { colourRoute } from './control';
import { tileKind, tileName } from './names';
import { shownTile } from './tileState';
import type { LightTile } from './types';

/** Pages that a tile opens, with what they are given. `opener` is the page of the tile. */

/** Undefined when there is no colour to set. */
export function colourPage(tile: LightTile, opener: RouteName) {
  const route = colourRoute(tile);
  if (!route || (route === 'MusicControllerSetting' && !tile.isLine && !refuse('toast21'))) return undefined;
  const { controlId, isGroup, isHsl, isCtl } = tile;
  return { route, params: { controlId, isGroup, name: tileName(tile), router: opener, isHsl, isCtl, item: shownTile(tile) } };
}

/** What `DeviceSetting` is given. */
export const settingOf = (tile: LightTile, opener: RouteName) => ({
  updateControlId: tile.controlId, updateIndex: tile.index, updateName: tile.name, isUpdateGroup: tile.isGroup, tag: opener,
  updateMemberCount: tile.isGroup ? tile.memberCount : 0, version: tile.version, updateApperanceType: tileKind(tile), pid: tile.pid, cid: tile.cid,
});
