/** Value range of a slider. `min` may be larger than `max`. If mirrored, `max` is at the left end. */
export interface Scale {
  min: number;
  max: number;
  step: number;
  needMirrorMode?: boolean;
}

export const clampFraction = (fraction: number): number => Math.min(Math.max(fraction, 0), 1);

/** Position of a value on the track: 0 at the left end, 1 at the right. */
export function valueToFraction({ min, max, needMirrorMode }: Scale, value: number): number {
  const fraction = (value - min) / (max - min);
  return needMirrorMode ? 1 - fraction : fraction;
}

/** The value at a position, in whole steps from `min`. */
export function fractionToValue({ min, max, step, needMirrorMode }: Scale, fraction: number): number {
  const value = Math.round((fraction * (max - min)) / step) * step + min;
  return needMirrorMode ? max - value + min : value;
}

/** Snaps the thumb to multiples of `step`, counted from 0. */
export function snapFraction({ min, max, step }: Scale, fraction: number): number {
  const value = fraction * (max - min) + min;
  return (Math.round(value / step) * step - min) / (max - min);
}

/** The value reported on release. The ends of the track give exactly the ends of the range. */
export function releaseValue(scale: Scale, fraction: number): number {
  const { min, max, needMirrorMode } = scale;
  if (fraction >= 1) return needMirrorMode ? min : max;
  if (fraction <= 0) return needMirrorMode ? max : min;
  return fractionToValue(scale, fraction);
}

/** Kelvin for positions 1 to 61 of a partner lamp's colour temperature. */
export const KORRANT_CCT_TABLE: Readonly<Record<number, number>> = Object.fromEntries(
  Array.from({ length: 61 }, (_, i) => [i + 1, i < 50 ? 1600 + 100 * i : 7000 + 500 * (i - 50)]),
);
