import type { SetIcon } from './icons.generated';

/**
 * A colour out of the theme, or a fixed one:
 * `line` for ordinary pictures, `quiet` for what is off or not chosen, `accent` for what is chosen, `warn` for harm, `light` for what a lamp sheds, `lamp` for the lamp around it.
 */
export type Paint = 'line' | 'quiet' | 'accent' | 'warn' | 'ground' | 'light' | 'lamp' | `#${string}`;

/** One shape of a picture: an icon of the set by its name, or a path of our own. */
export interface Layer {
  icon?: SetIcon;
  path?: string;
  stroke?: Paint;
  fill?: Paint;
  /** Thickness against an ordinary line. */
  weight?: number;
  opacity?: number;
  /** Moves and shrinks the shape. */
  at?: { x: number; y: number; scale: number };
}

export interface Picture {
  layers: readonly Layer[];
  /** Width and height of the grid that the paths are drawn on; 24 by 24 unless said otherwise. */
  grid?: readonly [width: number, height: number];
  /** Colours that run into one another behind the layers, from left to right or down. Without layers it fills any room. */
  surface?: { colours: readonly string[]; corner?: number | 'round'; isDown?: boolean };
}

export const picture = (...layers: Layer[]): Picture => ({ layers });

export const icon = (name: SetIcon, stroke: Paint = 'line'): Picture => picture({ icon: name, stroke });
export const quiet = (name: SetIcon) => icon(name, 'quiet');
export const accent = (name: SetIcon) => icon(name, 'accent');
/** Icons made of dots, which stay full at every size. */
export const dots = (name: SetIcon, paint: Paint = 'line') => picture({ icon: name, stroke: paint, fill: paint });
