import { deviceIcon } from '../../components/deviceIcons';
import type { IconName } from '../../components/Icon';
import { AppGlobals } from '../../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { LightTile } from '../lights/tiles/types';

interface Product {
  pid: number;
  cid: number;
}

/** The product that a tile shows. In a group, curtains with slats come before those that open sideways, and these before blinds. */
export function curtainProduct(tile: LightTile): Product {
  const { isDreamCurtain, isCurtain1 } = DeviceFunctionByPidCidUtil;
  const members: readonly Product[] = tile.isGroup ? tile.members : [tile];
  const { pid, cid } = members.find(one => isDreamCurtain(one.pid, one.cid)) ?? members.find(one => isCurtain1(one.pid, one.cid)) ?? members[0] ?? tile;
  return { pid, cid };
}

export const curtainIcon = (tile: LightTile, isOpen: boolean): IconName =>
  deviceIcon({ ...curtainProduct(tile), apperanceType: AppGlobals.CURTAIN_TYPE, onOff: isOpen })!;

/** Whether the curtain has a page to turn its slats. */
export const hasAngle = ({ isGroup, pid, cid }: LightTile): boolean =>
  !isGroup && (DeviceFunctionByPidCidUtil.isDreamCurtain(pid, cid) || DeviceFunctionByPidCidUtil.isRollerShutterWithAngleCurtain(pid, cid));

/** How many degrees its slats turn. */
export const slatRange = ({ pid, cid }: Product): number => (DeviceFunctionByPidCidUtil.isRollerShutterWithAngleCurtain(pid, cid) ? 90 : 180);

/** A whole number of degrees from what a user typed; undefined for anything else. */
export const typedDegrees = (text: string): number | undefined => (/^\d+(\.\d*)?$/.test(text.trim()) ? parseInt(text, 10) : undefined);
