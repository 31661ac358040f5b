/** Lists are often made anew with the same in them. Whoever gets the objects of before has nothing to draw. */

/** The object of before when the new one holds the same. */
export const keepSame = <Value extends object>(before: Value | undefined, after: Value): Value => (before && isSame(before, after) ? before : after);

/** Each item of before that is still the same, and the whole list when all are. */
export function keepUnchanged<Item extends object>(before: readonly Item[], after: Item[], key: (item: Item) => unknown): Item[] {
  const old = new Map(before.map(item => [key(item), item]));
  const kept = after.map(item => keepSame(old.get(key(item)), item));
  return kept.length === before.length && kept.every((item, i) => item === before[i]) ? (before as Item[]) : kept;
}

function isSame(a: object, b: object): boolean {
  const [left, right] = [a as Record<string, unknown>, b as Record<string, unknown>];
  const keys = Object.keys(left);
  return keys.length === Object.keys(right).length && keys.every(key => {
    const [x, y] = [left[key], right[key]];
    return x === y || (Array.isArray(x) && Array.isArray(y) && x.length === y.length && x.every((value, i) => value === y[i]));
  });
}
