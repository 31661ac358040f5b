/** Lists are often rebuilt with the same content. If they keep the old objects, nothing needs to be rendered. */

/** Returns the old object if the new one has the same content. */
export const keepSame = <Value extends object>(before: Value | undefined, after: Value): Value => (before && isSame(before, after) ? before : after);

/** Keeps the old object of each unchanged item, and the old list if all items are unchanged. */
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
