import { coloursOf } from '../../../mesh/devices/colourOf';
import { unitsNow } from '../../../mesh/devices/units';
import { combinedState, unitNow, type OnOffLevel } from '../../../mesh/devices/unitStates';
import type { LightTile, UnitTile, WholeRoom } from './types';
import { isLast } from './units';

const off: OnOffLevel = { onOff: false, level: 0 };

const unitsOf = (tile: LightTile): readonly UnitTile[] => (tile.isGroup ? tile.members : (tile.members ?? [tile]));

/** The on/off state and level of a tile; a group combines those of its members. */
export const tileState = (tile: LightTile): OnOffLevel => combinedState(unitsOf(tile).map(unit => (unit.isLine ? unitNow(unit) : off)));

/** Like `tileState`, with the colours of the lamps that are on; if none is, with those that they will have. */
export function lightOf(tile: LightTile) {
  const state = tileState(tile);
  return { ...state, colours: coloursOf(unitsOf(tile).filter(unit => unit.isLine && unitNow(unit).onOff === state.onOff)) };
}

/** The tile for a page that it opens, with its present state and the colour or slat angle that the mesh reports. */
export function shownTile(tile: LightTile) {
  const unit = tile.isGroup ? undefined : unitsNow().unit(tile.controlId, (tile.members?.at(-1) ?? tile).index);
  const { temperature = 0, hue = 0, saturation = 0, deltaUv, angle } = unit ?? {};
  return { ...tile, ...tileState(tile), temperature, hue, saturation, deltaUv, angle };
}

/** The lights or curtains of a room as one; panels, sensors and what is offline don't count. */
export function wholeRoom(units: readonly UnitTile[]): WholeRoom {
  const lamps = units.filter(({ apperanceType, isLine }) => isLine && !isLast(apperanceType));
  const states = lamps.map(unitNow);
  const { onOff, level } = combinedState(states);
  return {
    allOnOff: onOff,
    allValue: level,
    colours: coloursOf(lamps.filter((_, index) => states[index].onOff === onOff)),
    allHsl: lamps.some(({ isHsl }) => isHsl),
    allCtl: lamps.some(({ isCtl }) => isCtl),
    allLevel: lamps.some(({ isLevel }) => isLevel),
  };
}
