/** Converts between HSL and RGB. */

interface Rgb {
  r: number;
  g: number;
  b: number;
}

const FULL = 65535;

function channel(p: number, q: number, turn: number): number {
  const t = turn < 0 ? turn + 1 : turn > 1 ? turn - 1 : turn;
  if (t < 1 / 6) return p + (q - p) * 6 * t;
  if (t < 1 / 2) return q;
  if (t < 2 / 3) return p + (q - p) * (2 / 3 - t) * 6;
  return p;
}

/** Takes fractions from 0 to 1. */
export function hslToRgb2(h: number, s: number, l: number): Rgb {
  const q = s === 0 ? l : l < 0.5 ? l * (1 + s) : l + s - l * s;
  const p = 2 * l - q;
  const value = (turn: number) => Math.round(255 * channel(p, q, turn));
  return { r: value(h + 1 / 3), g: value(h), b: value(h - 1 / 3) };
}

/** Takes mesh values from 0 to 65535. */
export function hslToRgbValue(h: number, s: number, l: number): Rgb {
  return hslToRgb2(h / FULL, s / FULL, l / FULL);
}

/**
 * "#RRGGBB" of a mesh hue, for colour dots. The hue is rotated by 180°, which a saturation of -1
 * (the complementary colour) reverses.
 */
export function hslToRgb(hue: number, s: number, l: number): string {
  const { r, g, b } = hslToRgb2((hue > 32768 ? hue - 32768 : hue + 32768) / FULL, s, l);
  return `#${[r, g, b].map(value => value.toString(16).padStart(2, '0').toUpperCase()).join('')}`;
}

/** The hue only, in whole degrees; 0 for grey. */
export function rgbToHsl(r: number, g: number, b: number): number {
  const largest = Math.max(r, g, b);
  const range = largest - Math.min(r, g, b);
  if (!range) return 0;
  const sixths = largest === r ? (g - b) / range + (g < b ? 6 : 0) : largest === g ? (b - r) / range + 2 : (r - g) / range + 4;
  return Math.trunc(60 * sixths);
}
