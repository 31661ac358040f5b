import type { LightTile } from './types';

/** The name that a tile shows, followed by the unit's user group if the group has no tile for it. */
export const tileName = (tile: LightTile): string => (!tile.isGroup && tile.groupName ? `${tile.name}(${tile.groupName})` : tile.name);

/** Light, curtain, switch or sensor; a group is what its members are. */
export const tileKind = (tile: LightTile): string => (tile.isGroup ? tile.members[0]?.apperanceType ?? '' : tile.apperanceType);
