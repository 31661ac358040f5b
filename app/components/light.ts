import { AMBER } from '../images/lamps';

export interface Light {
  isLit: boolean;
  /** In percent; 100 for lights without a level. */
  level?: number;
  /** "#rrggbb", several from left to right; amber if unknown. */
  colours?: readonly string[];
}

/** The lowest luminance on which dark text is readable (AA). */
const DARKEST = 0.25;

const partsOf = (colour: string) => [1, 3, 5].map(at => parseInt(colour.slice(at, at + 2), 16));
const paler = (parts: number[], share: number) => parts.map(part => part + share * (255 - part));
const rgb = (parts: number[]) => `rgb(${parts.map(Math.round).join(', ')})`;

/** A light source looks whiter than the light that it gives. */
export const shine = (colour: string): string => rgb(paler(partsOf(colour), 0.35));

/** `strength`: 1 is full. Weak light has a deeper colour, strong light a paler one. Text is readable on both. */
function shade(colour: string, strength: number): string {
  let parts = paler(partsOf(colour), 0.1 + 0.2 * strength).map(part => part * (0.84 + 0.16 * strength));
  const luminance = () => parts.reduce((sum, part, i) => sum + [0.2126, 0.7152, 0.0722][i] * (part / 255) ** 2.2, 0);
  while (luminance() < DARKEST) parts = paler(parts, 0.05);
  return rgb(parts);
}

/** Background colours of a tile: at its lamp, then from left to right, and last its border. */
export function shades({ isLit, level, colours = [] }: Light): string[] {
  if (!isLit) return [];
  // As the eye perceives it: the difference between 1 and 20 % is larger than between 80 and 100.
  const strength = Math.sqrt((level || 100) / 100);
  const [first = AMBER, ...others] = colours;
  const grounds = others.length ? [first, ...others].map(colour => shade(colour, strength)) : [shade(first, strength), shade(first, strength - 0.4)];
  return [shade(first, strength), ...grounds, first + '80'];
}
