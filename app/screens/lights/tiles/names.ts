import type { LightTile } from './types';

/** The name that a tile shows: with its user group, where the group does not stand for it. */
export const tileName = (tile: LightTile): string => (!tile.isGroup && tile.groupName ? `${tile.name}(${tile.groupName})` : tile.name);

/** Light, curtain, switch or sensor; a group is what its members are. */
export const tileKind = (tile: LightTile): string => (tile.isGroup ? tile.members[0]?.apperanceType ?? '' : tile.apperanceType);
