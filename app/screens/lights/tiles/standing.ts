import { AppGlobals } from '../../../core/AppGlobals';
import { unitsNow } from '../../../mesh/devices/units';
import { together, unitNow, type Standing } from '../../../mesh/devices/unitStates';
import type { LightTile, UnitTile, WholeRoom } from './types';

const off: Standing = { onOff: false, level: 0 };

/** A group stands as its members do. */
export const standingOf = (tile: LightTile): Standing =>
  together((tile.isGroup ? tile.members : (tile.members ?? [tile])).map(unit => (unit.isLine ? unitNow(unit) : off)));

/** For a screen that the tile opens: as it stands, in the colour that the mesh reports. */
export function shownTile(tile: LightTile) {
  const unit = tile.isGroup ? undefined : unitsNow().unit(tile.controlId, (tile.members?.at(-1) ?? tile).index);
  const { temperature = 0, hue = 0, saturation = 0, deltaUv } = unit ?? {};
  return { ...tile, ...standingOf(tile), temperature, hue, saturation, deltaUv };
}

/** The lights of a room as one; panels and offline lamps don't count. */
export function wholeRoom(units: readonly UnitTile[]): WholeRoom {
  const lamps = units.filter(({ apperanceType, isLine }) => isLine && apperanceType !== AppGlobals.SWITCH_TYPE);
  const { onOff, level } = together(lamps.map(unitNow));
  return {
    allOnOff: onOff,
    allValue: level,
    allHsl: lamps.some(({ isHsl }) => isHsl),
    allCtl: lamps.some(({ isCtl }) => isCtl),
    allLevel: lamps.some(({ isLevel }) => isLevel),
  };
}
