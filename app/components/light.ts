import { AMBER } from '../images/lamps';

export interface Light {
  isLit: boolean;
  /** Percent; full for what has none. */
  level?: number;
  /** "#rrggbb", several from left to right; amber where nobody knows. */
  colours?: readonly string[];
}

/** The most that white letters can be read on (AA). */
const BRIGHTEST = 0.165;
/** Where the lamp itself stands and no letter. */
const AT_LAMP = 0.24;
/** Colours that are dark by themselves stay deeper than what shines on them. */
const DEEPEST = 0.72;

const partsOf = (colour: string) => [1, 3, 5].map(at => parseInt(colour.slice(at, at + 2), 16));

/** What shines itself is whiter than the light that it sheds. */
export const shine = (colour: string): string => `rgb(${partsOf(colour).map(part => Math.round(part + 0.35 * (255 - part))).join(', ')})`;

function shade(colour: string, share: number, most = BRIGHTEST): string {
  const parts = partsOf(colour);
  const [red, green, blue] = parts.map(part => (part / 255) ** 2.2);
  const dimmed = Math.min(DEEPEST, (most / (0.2126 * red + 0.7152 * green + 0.0722 * blue)) ** (1 / 2.2));
  return `rgba(${parts.map(part => Math.round(part * dimmed)).join(', ')}, ${share.toFixed(2)})`;
}

/** The grounds of a tile, at its lamp and then from left to right, and last its edge: the more of the light, the stronger the lamp shines. */
export function shades({ isLit, level, colours = [] }: Light): string[] {
  if (!isLit) return [];
  const strength = 0.2 + 0.75 * ((level || 100) / 100) ** 0.8;
  const [first = AMBER, ...others] = colours;
  const grounds = others.length ? [first, ...others].map(colour => shade(colour, strength)) : [shade(first, strength), shade(first, strength / 2)];
  return [shade(first, strength, AT_LAMP), ...grounds, first + Math.round(90 + 130 * strength).toString(16)];
}
