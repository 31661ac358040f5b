import { AMBER } from '../images/lamps';

export interface Light {
  isLit: boolean;
  /** Percent; full for what has none. */
  level?: number;
  /** "#rrggbb", several from left to right; amber where nobody knows. */
  colours?: readonly string[];
}

/** The least that dark letters can be read on (AA). */
const DARKEST = 0.25;

const partsOf = (colour: string) => [1, 3, 5].map(at => parseInt(colour.slice(at, at + 2), 16));
const paler = (parts: number[], share: number) => parts.map(part => part + share * (255 - part));
const rgb = (parts: number[]) => `rgb(${parts.map(Math.round).join(', ')})`;

/** What shines itself is whiter than the light that it sheds. */
export const shine = (colour: string): string => rgb(paler(partsOf(colour), 0.35));

/** `strength`: 1 is full. A weak light is deeper in colour, a strong one paler. Letters can be read on each. */
function shade(colour: string, strength: number): string {
  let parts = paler(partsOf(colour), 0.1 + 0.2 * strength).map(part => part * (0.84 + 0.16 * strength));
  const luminance = () => parts.reduce((sum, part, i) => sum + [0.2126, 0.7152, 0.0722][i] * (part / 255) ** 2.2, 0);
  while (luminance() < DARKEST) parts = paler(parts, 0.05);
  return rgb(parts);
}

/** The grounds of a tile, at its lamp and then from left to right, and last its edge. */
export function shades({ isLit, level, colours = [] }: Light): string[] {
  if (!isLit) return [];
  // As the eye sees it: between 1 and 20 % lies more than between 80 and 100.
  const strength = Math.sqrt((level || 100) / 100);
  const [first = AMBER, ...others] = colours;
  const grounds = others.length ? [first, ...others].map(colour => shade(colour, strength)) : [shade(first, strength), shade(first, strength - 0.4)];
  return [shade(first, strength), ...grounds, first + '80'];
}
