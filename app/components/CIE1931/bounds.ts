import { SPECTRAL_LOCUS } from './observer';

export const K_MIN_X = 0.0036;
export const K_MAX_X = 0.7347;
export const K_MIN_Y = 0.0048;
export const K_MAX_Y = 0.8341;
export const BOUND_LEFT_X = 0.1734;
export const BOUND_LEFT_Y = 0.0048;
export const BOUND_RIGHT_X = 0.7347;
export const BOUND_RIGHT_Y = 0.2653;

type Point = readonly [number, number];

const STEPS_BETWEEN = 20;

/** The locus as a smooth curve through its points. */
function smoothLocus(): Point[] {
  const at = (i: number) => SPECTRAL_LOCUS[Math.min(Math.max(i, 0), SPECTRAL_LOCUS.length - 1)];
  const between = (a: number, b: number, c: number, d: number, t: number) =>
    b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
  const curve: Point[] = [];
  for (let i = 0; i < SPECTRAL_LOCUS.length - 1; i++) {
    for (let step = 0; step < STEPS_BETWEEN; step++) {
      const t = step / STEPS_BETWEEN;
      curve.push([0, 1].map(axis => between(at(i - 1)[axis], at(i)[axis], at(i + 1)[axis], at(i + 2)[axis], t)) as unknown as Point);
    }
  }
  return [...curve, at(SPECTRAL_LOCUS.length - 1)];
}

/** Interpolates y at x. Both the curve's x and the x of successive calls must increase. */
function heights(curve: Point[]): (x: number) => number {
  let i = 0;
  return x => {
    while (i < curve.length - 2 && curve[i + 1][0] < x) i++;
    const [[x0, y0], [x1, y1]] = [curve[i], curve[i + 1]];
    const share = x1 === x0 ? 0 : Math.min(Math.max((x - x0) / (x1 - x0), 0), 1);
    return y0 + share * (y1 - y0);
  };
}

const clampY = (y: number) => Math.min(Math.max(y, K_MIN_Y), K_MAX_Y);

function build(): Record<string, [number, number]> {
  const locus = smoothLocus();
  const leftmost = locus.reduce((best, [x], i) => (x < locus[best][0] ? i : best), 0);
  const upper = heights(locus.slice(leftmost));
  const lower = heights(locus.slice(0, leftmost + 1).reverse());
  const bounds: Record<string, [number, number]> = {};
  for (let i = Math.round(K_MIN_X * 10000); i <= Math.round(K_MAX_X * 10000); i++) {
    const x = i / 10000;
    const purple = BOUND_LEFT_Y + ((x - BOUND_LEFT_X) / (BOUND_RIGHT_X - BOUND_LEFT_X)) * (BOUND_RIGHT_Y - BOUND_LEFT_Y);
    const smallest = clampY(x >= BOUND_LEFT_X ? purple : lower(x));
    bounds[x.toFixed(4)] = [Math.max(clampY(upper(x)), smallest), smallest];
  }
  return bounds;
}

let bounds: Record<string, [number, number]> | undefined;

/** Largest and smallest y inside the diagram at an x, which is given as a string with four decimals. */
export const CIE1931_BOUNDS = (xKey: string): [number, number] | undefined => (bounds ??= build())[xKey];
