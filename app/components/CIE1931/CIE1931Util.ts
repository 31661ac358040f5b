import { log } from '../../core/log';
import { blackBodyRow, CCT_XY_TABLE } from './blackBody';
import { CIE1931_BOUNDS, K_MAX_X, K_MAX_Y, K_MIN_X, K_MIN_Y } from './bounds';

export { CCT_XY_TABLE } from './blackBody';
export * from './bounds';

/**
 * Colour mathematics of the colour-control screens. RGB is linear, on wide-gamut primaries with the
 * D50 white point; no transfer curve is applied in either direction.
 */

interface Rgb {
  r: number;
  g: number;
  b: number;
}

interface Chromaticity {
  x: number;
  y: number;
  Y: 1;
}

/** Mesh values, each 0 to 65535. */
interface Hsl {
  h: number;
  s: number;
  l: number;
}

export const BLACK_BODY_SCALE_X = 2.4;
export const BLACK_BODY_SCALE_Y = 2.4;
export const BLACK_BODY_ADJUST_X = 0.25;
export const BLACK_BODY_ADJUST_Y = 0.12;
export const BLACK_BODY_STEP = 50;
export const BLACK_BODY_WHITE = 1;
export const BLACK_BODY_BLACK = 2;
export const CIE1931_DEFAULT_CCT = 6500;

export const CIE1931_R: Chromaticity = { x: 0.7349999794722731, y: 0.2650000205277268, Y: 1 };
export const CIE1931_G: Chromaticity = { x: 0.11499999943029597, y: 0.8259999701475088, Y: 1 };
export const CIE1931_B: Chromaticity = { x: 0.1569999785597553, y: 0.017999992106576573, Y: 1 };

/** The part of the black-body locus that the chart offers; the chart narrows it to the product's range. */
export const BlackBodyRange = {
  BLACK_BODY_MIN_X: 0.280632719756407,
  BLACK_BODY_MIN_Y: 0.288286029784579,
  BLACK_BODY_MAX_X: 0.652750055750174,
  BLACK_BODY_RIGHT_Y: 0.34446222719737,
  BLACK_BODY_CCT_MIN: 1000,
  BLACK_BODY_CCT_MAX: 10000,
};

const roundHalfUp = (value: number) => Math.floor(value + 0.5);

export function xyz2Rgb(x: number, y: number): Rgb {
  const [X, Y, Z] = y < 0.000001 ? [1, 1, 1] : [x / y, 1, (1 - x - y) / y];
  const channels = [
    1.4628067 * X - 0.1840623 * Y - 0.2743606 * Z,
    -0.5217933 * X + 1.4472381 * Y + 0.0677227 * Z,
    0.0349342 * X - 0.096893 * Y + 1.2884099 * Z,
  ];
  const brightest = Math.max(...channels);
  const [r, g, b] = channels.map(channel => roundHalfUp(Math.min(Math.max((channel * 255) / brightest, 0), 255)));
  return { r, g, b };
}

export const xyz2RgbHex = (x: number, y: number): string => rgb2Hex(xyz2Rgb(x, y));

export function rgb2xyz(r: number, g: number, b: number): Chromaticity {
  const [red, green, blue] = [r / 255, g / 255, b / 255];
  let X = 0.7161046 * red + 0.1009296 * green + 0.1471858 * blue;
  let Y = 0.2581874 * red + 0.7249378 * green + 0.0168748 * blue;
  let Z = 0.0517813 * green + 0.7734287 * blue;
  if (X === 0 && Y === 0 && Z === 0) X = Y = Z = 1;
  X /= Y;
  Z /= Y;
  return { x: X / (X + 1 + Z), y: 1 / (X + 1 + Z), Y: 1 };
}

export const rgb2Hex = ({ r, g, b }: Rgb): string => `#${(16777216 + r * 65536 + g * 256 + b).toString(16).slice(-6)}`;

export function hex2Rgb(hex: string): Rgb {
  const [r, g, b] = [1, 3, 5].map(at => parseInt(hex.slice(at, at + 2), 16));
  return { r, g, b };
}

export function rgb2hsl(hex: string): Hsl {
  const { r, g, b } = hex2Rgb(hex);
  const [red, green, blue] = [r / 255, g / 255, b / 255];
  const max = Math.max(red, green, blue);
  const min = Math.min(red, green, blue);
  const spread = max - min;
  const lightness = (max + min) / 2;
  let sector = 0;
  let saturation = 0;
  if (spread > 0) {
    saturation = lightness < 0.5 ? spread / (max + min) : spread / (2 - max - min);
    if (red === max) sector = (green - blue) / spread;
    else if (green === max) sector = 2 + (blue - red) / spread;
    else sector = 4 + (red - green) / spread;
  }
  const hue = (sector * 60 + 360) % 360;
  return { h: Math.floor((hue / 360) * 65535), s: Math.floor(saturation * 65535), l: Math.floor(lightness * 65535) };
}

export function hsl2rgb({ h, s, l }: Hsl): Rgb {
  const hue = (h / 65535) * 360;
  const saturation = s / 65535;
  const lightness = l / 65535;
  const q = lightness <= 0.5 ? lightness * (1 + saturation) : lightness + saturation - lightness * saturation;
  const p = 2 * lightness - q;
  const channel = (angle: number): number => {
    if (s === 0) return roundHalfUp(lightness * 255);
    const at = angle > 360 ? angle - 360 : angle < 0 ? angle + 360 : angle;
    if (at < 60) return roundHalfUp((p + ((q - p) * at) / 60) * 255);
    if (at < 180) return roundHalfUp(q * 255);
    if (at < 240) return roundHalfUp((p + ((q - p) * (240 - at)) / 60) * 255);
    return roundHalfUp(p * 255);
  };
  return { r: channel(hue + 120), g: channel(hue), b: channel(hue - 120) };
}

/** Whether the chromaticity lies inside the diagram. `i` and `j` are only logged. */
export function isAtCIE1931(i: number, j: number, x: number, y: number): boolean {
  if (x > K_MAX_X || x < K_MIN_X || y > K_MAX_Y || y < K_MIN_Y) return false;
  const entry = CIE1931_BOUNDS(x.toFixed(4));
  if (!entry) {
    log('isAtCIE1931 abnormal i, j, x, y', i, j, x, y);
    return false;
  }
  const [largest, smallest] = entry;
  return smallest <= y && y <= largest;
}

/** Rounds to the nearest multiple of 50 K, ties down, and clamps to the bounds. */
export function CCT_Match_Step(cct: number | undefined, lower?: number, upper?: number): number {
  if (typeof cct !== 'number' || Number.isNaN(cct)) return CIE1931_DEFAULT_CCT;
  const rest = cct % 100;
  const base = Math.floor(cct / 100) * 100;
  const snapped = rest > 75 ? base + 100 : rest > 25 ? base + 50 : base;
  if (lower !== undefined && snapped < lower) return lower;
  if (upper !== undefined && snapped > upper) return upper;
  return snapped;
}

export function cct2color(cct: number): string {
  const kelvin = CCT_Match_Step(cct);
  const { posX, posY } = blackBodyRow(kelvin) ?? CCT_XY_TABLE[kelvin < CCT_XY_TABLE[0].cct ? 0 : CCT_XY_TABLE.length - 1];
  return xyz2RgbHex(posX, posY);
}

/** The point of the locus at x, clamped to the range that the chart offers. */
export function BlackBody_XY_Line(x: number): { x: number; y: number; cct: number } {
  const range = BlackBodyRange;
  if (x < range.BLACK_BODY_MIN_X) return { x: range.BLACK_BODY_MIN_X, y: range.BLACK_BODY_MIN_Y, cct: range.BLACK_BODY_CCT_MAX };
  if (x > range.BLACK_BODY_MAX_X) return { x: range.BLACK_BODY_MAX_X, y: range.BLACK_BODY_RIGHT_Y, cct: range.BLACK_BODY_CCT_MIN };
  let low = 0;
  let high = CCT_XY_TABLE.length - 1;
  while (low < high) {
    const middle = Math.floor((low + high + 1) / 2);
    if (CCT_XY_TABLE[middle].posX < x) high = middle - 1;
    else low = middle;
  }
  const { posX, posY, cct } = CCT_XY_TABLE[low];
  return { x: posX, y: posY, cct };
}

const fourDecimals = (value: number) => roundHalfUp(value * 10000) / 10000;

/** Converts between a chart's layout units and chromaticity. */
export const CIE1931_GET_X = (offset: number, width: number) => fourDecimals((offset / width) * 0.8);
export const CIE1931_GET_Y = (offset: number, height: number) => fourDecimals((offset / height) * 0.9);
export const CIE1931_GET_SCREEN_X = (x: number, width: number) => Math.floor((x * width) / 0.8);
export const CIE1931_GET_SCREEN_Y = (y: number, height: number) => Math.floor((y * height) / 0.9);
export const BLACK_BODY_GET_X = (offset: number, width: number) => offset / (BLACK_BODY_SCALE_X * width) + BLACK_BODY_ADJUST_X;
export const BLACK_BODY_SCREEN_X = (difference: number, width: number) => difference * width * BLACK_BODY_SCALE_X;
export const BLACK_BODY_SCREEN_Y = (difference: number, height: number) => difference * height * BLACK_BODY_SCALE_Y;
