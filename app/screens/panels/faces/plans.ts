import type { PanelPart } from '../../../components/PanelFace';

/** A key by its number, an empty place, the half of a rocker that does nothing, or a slanted line between two keys. */
type Place = number | '' | '-' | '/';

/** Where a panel's keys lie: rows from top to bottom, each from left to right. An inner list is a column, an empty row a line. */
export type Plan = readonly (readonly (Place | readonly Place[])[])[];

/** By the number of keys, followed by the layout if that arranges them differently. */
export type Plans = Readonly<Record<string, Plan>>;

/** The plans that both faces use. */
export const plans: Plans = {
  1: [[1]],
  2: [[1, 2]],
  3: [[1, 2, 3]],
  4: [[1, 3], [2, 4]],
  5: [['', '', [1, 2]], [3, 4, 5]],
  '5 left3right2': [[[1, 2, 3], [4, 5]]],
  '5 left2right3': [[[1, 2], [3, 4, 5]]],
  6: [[1, 3, 5], [2, 4, 6]],
  '6 left3right3': [[1, 4], [2, 5], [3, 6]],
  8: [[1, 5], [2, 6], [], [3, 7], [4, 8]],
  10: [[1, 6], [2, 7], [], [3, 8], [4, 9], [5, 10]],
  16: [[1, 2], [3, 4], [], [5, 6], [7, 8], [], [9, 10], [11, 12], [], [13, 14], [15, 16]],
};

/** Undefined if no plan has this number of keys. For an unknown layout, only the number counts. */
export function find<Found>(among: Readonly<Record<string, Found>>, keyCount: number, layout: string): Found | undefined {
  return among[`${keyCount} ${layout}`] ?? among[keyCount];
}

export function draw(plan: Plan, key: (index: number) => { button: number; name?: string }): PanelPart[][] {
  const one = (place: Place) => {
    if (place === '/') return { isSlant: true };
    return typeof place === 'number' ? key(place) : { name: place };
  };
  return plan.map(row => row.map(part => (typeof part === 'object' ? part.map(one) : one(part))));
}
