import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ButtonDeviceTarget } from '../../../core/types/vendor';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { profileVersion, ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import { lightModeIds } from '../../../mesh/frames/lightModes';
import { keyOf, type Target } from '../../choice/targets';
import { mayLoop, NO_LOOP, type ButtonJob } from './button';

/** Colours that lamps run through once a button has switched them on. */

interface Loop {
  key: number;
  name: string;
}

/** Older lamps have them built in, newer ones as light modes. */
const white = { name: 'CCT', builtIn: 0, mode: lightModeIds.LIGHT_MODE_ID4 };
const colour = { name: 'RGB', builtIn: 1, mode: lightModeIds.LIGHT_MODE_ID7 };
const both = { name: 'RGBCW', builtIn: 2, mode: lightModeIds.LIGHT_MODE_ID8 };

const { isHslCtl, isRGB, isCTL } = DeviceFunctionByPidCidUtil;
const able = [
  { isAble: isHslCtl, loops: [white, colour, both] },
  { isAble: isRGB, loops: [colour] },
  { isAble: isCTL, loops: [white] },
];

/** The loops to choose from. None unless all lamps, including those in groups, are of one kind. */
export function loopsOf({ func, targets }: Pick<ButtonJob, 'func' | 'targets'>, home: ReadonlyMap<string, Target> | undefined): Loop[] {
  if (!home || !mayLoop(func)) return [];
  const devices = targets.filter((target): target is ButtonDeviceTarget => 'controlId' in target);
  const units = devices.flatMap(target => (target.isGroup
    ? [...home.values()].filter(({ isGroup, group }) => !isGroup && group.includes(Number(target.controlId)))
    : home.get(keyOf(target)) ?? []));
  const kind = units.length ? able.find(({ isAble }) => units.every(({ pid, cid }) => isAble(pid, cid))) : undefined;
  if (!kind) return [];
  const isNew = Math.max(...devices.map(profileVersion)) > ProfileVerUtil.THEME_MODE_PROFILE_VERSION;
  return [...kind.loops.map(({ name, builtIn, mode }) => ({ name, key: isNew ? mode : builtIn })), { key: NO_LOOP, name: MessageCatalog.t('nothing') }];
}
