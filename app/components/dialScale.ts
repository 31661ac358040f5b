import type { Point } from './TouchArea';

export interface DialScale {
  min: number;
  max: number;
  step?: number;
  /** Degrees at the bottom of the circle without a value. */
  gap?: number;
}

/** Degrees clockwise from the bottom of the circle. */
export function angleOf({ min, max, gap = 0 }: DialScale, value: number): number {
  const share = max === min ? 0 : (Math.min(Math.max(value, min), max) - min) / (max - min);
  return gap / 2 + share * (360 - gap);
}

/** From the centre of the circle: x to the right and y down, in units of its radius. */
export function pointOn(angle: number): Point {
  const turn = (angle * Math.PI) / 180;
  return { x: -Math.sin(turn), y: Math.cos(turn) };
}

/** The value at a position; in the gap, the nearer end. */
export function valueAt({ min, max, step = 1, gap = 0 }: DialScale, { x, y }: Point): number {
  const turn = (Math.atan2(-x, y) * 180) / Math.PI;
  const angle = turn < 0 ? turn + 360 : turn;
  const share = Math.min(Math.max((angle - gap / 2) / (360 - gap), 0), 1);
  const value = min + Math.round((share * (max - min)) / step) * step;
  return Math.min(Math.max(value, min), max);
}

/** The value when a finger moves on from `before`: it can't jump over the gap from one end to the other. */
export function valueAfter(scale: DialScale, before: number, point: Point): number {
  const value = valueAt(scale, point);
  const isOverGap = !!scale.gap && Math.abs(angleOf(scale, value) - angleOf(scale, before)) > 180;
  return isOverGap ? (value > before ? scale.min : scale.max) : value;
}
