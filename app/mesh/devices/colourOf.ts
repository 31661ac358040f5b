import { AppGlobals } from '../../core/AppGlobals';
import type { UnitState } from '../../core/types/mesh';
import { BleUtil } from '../BleUtil';
import { unitsNow } from './units';
import { whiteOf } from './whites';

const FULL = 65535;
const SKY = 9000;
/** Pure colours look harsher on a screen than on a wall. */
const SOFT = 0.75;

/** RGB by kelvin, from candlelight to blue sky. */
const whites = [[1000, 255, 122, 30], [1900, 255, 152, 62], [2700, 255, 183, 105], [4000, 255, 210, 145], [5600, 226, 236, 255], [10000, 160, 200, 255]] as const;

type Coloured = Pick<UnitState, 'apperanceType' | 'isHsl' | 'isCtl' | 'hue' | 'saturation' | 'temperature' | 'pid' | 'cid'> & {
  /** The function that the unit ran last. */
  functionId?: number;
};

/** Whether a lamp with both colour and white light shows colour. If `functionId` doesn't tell, the values do: -1 marks the unused one. */
export function showsColour({ isHsl, isCtl, hue, temperature, functionId }: Pick<Coloured, 'isHsl' | 'isCtl' | 'hue' | 'temperature' | 'functionId'>): boolean {
  if (!isHsl || !isCtl) return isHsl;
  const { QX_PROFILE_FUNCTION_ID_CTL: white, QX_PROFILE_FUNCTION_ID_HSL: colour } = AppGlobals;
  return functionId === colour || (functionId !== white && (hue > 0 || (hue === 0 && temperature <= 0)));
}

const hex = (parts: readonly number[]): string => `#${parts.map(part => Math.round(part).toString(16).padStart(2, '0')).join('')}`;

/** Rounded to 250 K, as smaller differences are not visible. */
function whiteLight(exact: number): string {
  const kelvin = Math.min(Math.round(exact / 250) * 250, 10_000);
  const above = Math.max(1, whites.findIndex(([at]) => at >= kelvin));
  const [[low, ...warm], [high, ...cool]] = [whites[above - 1], whites[above]];
  const share = Math.min(Math.max((kelvin - low) / (high - low), 0), 1);
  return hex(warm.map((part, i) => part + share * (cool[i] - part)));
}

/** Colour of a unit's light as "#rrggbb"; undefined if unknown. A curtain has the colour of daylight. */
export function colourOf(unit: Coloured): string | undefined {
  if (unit.apperanceType === AppGlobals.CURTAIN_TYPE) return whiteLight(SKY);
  if (showsColour(unit)) {
    const { r, g, b } = BleUtil.hslToRgb2(unit.hue / FULL, 1, 1 - (SOFT * unit.saturation) / FULL / 2);
    return hex([r, g, b]);
  }
  if (!unit.isCtl) return undefined;
  const { unit: scale, min, max, shown } = whiteOf(unit.pid, unit.cid);
  const value = shown(Math.max(unit.temperature, 0));
  return whiteLight(scale === 'K' ? value : 2700 + (3800 * (value - min)) / (max - min));
}

/** Cached per record, as records are never modified. */
const known = new WeakMap<UnitState, string | undefined>();

/** Colours of the lit units. Of more than three, only the warmest, a middle one and the coolest. */
export function coloursOf(lit: readonly Pick<UnitState, 'controlId' | 'index'>[]): string[] {
  const units = unitsNow();
  const colours = new Set<string>();
  for (const { controlId, index } of lit) {
    const unit = units.unit(controlId, index);
    if (!unit) continue;
    if (!known.has(unit)) known.set(unit, colourOf(unit));
    const colour = known.get(unit);
    if (colour) colours.add(colour);
  }
  const byBlue = [...colours].sort((one, other) => parseInt(one.slice(5), 16) - parseInt(other.slice(5), 16));
  return byBlue.length > 3 ? [byBlue[0], byBlue[byBlue.length >> 1], byBlue[byBlue.length - 1]] : byBlue;
}
