import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonTargetItem } from '../../core/types/vendor';
import { indexUnits, type UnitIndex } from './unitIndex';

const OLDEST = 0;
/** Higher than any real version, so that a group without units rules nothing out. */
const NEWEST = 500;

const membersOf = (groupId: number | string) => AppGlobals.ALL_DEVICES_UNITS.filter(({ group }) => group.includes(Number(groupId)));

const lowest = (units: readonly { profileVer: number }[]): number => Math.min(NEWEST, ...units.map(({ profileVer }) => profileVer));

function versionOf(target: ButtonTargetItem, units: UnitIndex): number {
  // A scene has no profile version.
  if (!('controlId' in target)) return OLDEST;
  const { isGroup, controlId } = target;
  return isGroup ? lowest(units.group(Number(controlId))) : units.device(String(controlId))?.profileVer ?? OLDEST;
}

/** Versions of the mesh profile that the units' firmware implements, and the first version that supports each feature. */
export const ProfileVerUtil = {
  REPLACE_PROFILE_VERSION: 3,
  THEME_MODE_PROFILE_VERSION: 5,
  CHANGE_HISTORY_PROFILE_VERSION: 26,
  SET_SCENE_RHYTHM_VERSION: 27,

  /** 0 for a device that is not in the current mesh. */
  getProfileVer(btAddr: string): number {
    return AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr)?.profileVer ?? OLDEST;
  },

  /** Highest version among the group's units. */
  getGroupProfileVer(groupId: number | string): number {
    return Math.max(OLDEST, ...membersOf(groupId).map(({ profileVer }) => profileVer));
  },

  /** Lowest version among the group's units; 500 without any. */
  getGroupMinProfileVer(groupId: number | string): number {
    return lowest(membersOf(groupId));
  },

  /** Whether every target supports the newer opcodes for changing a level in steps. */
  isSwitchBtnLevelNew(targets: readonly ButtonTargetItem[]): boolean {
    const units = indexUnits(AppGlobals.ALL_DEVICES_UNITS);
    return targets.every(target => versionOf(target, units) >= ProfileVerUtil.CHANGE_HISTORY_PROFILE_VERSION);
  },
} as const;

/** For a group, the highest version among its units. */
export const profileVersion = ({ isGroup, controlId }: { isGroup: boolean; controlId: string | number }): number =>
  (isGroup ? ProfileVerUtil.getGroupProfileVer(controlId) : ProfileVerUtil.getProfileVer(String(controlId)));
