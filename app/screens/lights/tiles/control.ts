import { MusicControlerUtil } from '../../../commands/MusicControlerUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { refuse, requireMesh } from '../../../core/guards';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { wholeUnit } from '../../../mesh/devices/wholeUnit';
import { tileState } from './tileState';
import type { LightTile } from './types';

/** A tile, or whatever else stands for a unit, a group or a room. */
type Controlled = ({ isGroup: false; controlId: string } | { isGroup: true; controlId: number }) & {
  index: number;
  pid: number;
  cid: number;
  isHsl: boolean;
  isCtl: boolean;
  /** 0 offline. */
  isLine?: number;
  isHard?: boolean;
};

/** Shows a toast if the unit is offline. Groups always pass, as other members may be online. */
export const requireOnline = (tile: Pick<Controlled, 'isGroup' | 'isLine'>): boolean => tile.isGroup || tile.isLine !== 0 || refuse('toast21');

const isWelmora = (tile: Controlled) => DeviceFunctionByPidCidUtil.isWelmora(tile.pid, tile.cid);

/**
 * Toggles a tile by its icon or name, or by the free strip under them. Returns the new state, or
 * undefined if a check failed.
 */
export function toggleTile(tile: Controlled & { onOff: boolean }, from: 'icon' | 'strip'): boolean | undefined {
  if (!requireMesh() || !requireOnline(tile)) return undefined;
  const onOff = !tile.onOff;
  if (tile.isGroup) MeshUtil.onOffGroup(tile.controlId, onOff);
  else if (from === 'icon' && DeviceFunctionByPidCidUtil.isLumenoMusicControler(tile.pid, tile.cid)) MusicControlerUtil.setMusicPlayStatus(tile.controlId, onOff);
  else MeshUtil.onOff(tile.controlId, isWelmora(tile) && (from === 'icon' || tile.isHard) ? AppGlobals.UNIT_MASK_ALL : tile.index, onOff);
  return onOff;
}

/** Like `toggleTile`, for a tile of a list: reads its present state first. */
export const toggleShown = (tile: LightTile, from: 'icon' | 'strip'): boolean | undefined => toggleTile({ ...tile, ...tileState(tile) }, from);

/** While the finger moves (0), a command goes out at most every 200 ms; the value on which it lets go (1) always. */
export function levelTile(tile: Controlled, level: number, type: Gesture): void {
  if (!BleUtil.isSend(type)) return;
  if (tile.isGroup) MeshUtil.levelGroup(tile.controlId, level, type);
  else MeshUtil.level(tile.controlId, wholeUnit(tile), level, type);
}

/** The screen that controls the tile's colour, or undefined when it has none to control. */
export function colourRoute(tile: Controlled): 'MusicaLightControl' | 'RuverizColorControl' | 'MusicControllerSetting' | 'ColorControl' | undefined {
  const isMusicController = DeviceFunctionByPidCidUtil.isLumenoMusicControler(tile.pid, tile.cid);
  if (!tile.isHsl && !tile.isCtl && !isMusicController) return undefined;
  if (isWelmora(tile)) return 'MusicaLightControl';
  if (DeviceFunctionByPidCidUtil.isLumenoRuveriz159(tile.pid, tile.cid)) return 'RuverizColorControl';
  return isMusicController ? 'MusicControllerSetting' : 'ColorControl';
}
