import type { Shape } from './shape';

/** Random numbers for tests, the same in every run. */
export class Chance {
  constructor(private state = 1) {}

  below(limit: number): number {
    this.state = (Math.imul(this.state, 1664525) + 1013904223) >>> 0;
    return Math.floor((this.state / 2 ** 32) * limit);
  }

  of<Value>(values: readonly Value[]): Value {
    return values[this.below(values.length)];
  }
}

const wrong = [undefined, null, true, -1, 70_000, 1.5, '', 'text', '7', [], [null], [1, 'x'], [[]], [{}], {}, { length: 2 }];
const texts = ['AA:BB:CC:DD:EE:FF', 'home', '1001', '', 'null', '{}', '[null]', '{"groupList":[null,{"groupId":"x"},7]}'];

/** A random value of the shape, in which about one part in `rarity` has a wrong type. */
export function broken(shape: Shape<unknown>, chance: Chance, rarity = 12): unknown {
  if (!chance.below(rarity)) return chance.of(wrong);
  const { parts } = shape;
  const part = (of: Shape<unknown>) => broken(of, chance, rarity);
  if (!parts) return shape.read('x') === 'x' ? chance.of(texts) : chance.below(3) ? chance.below(8) : chance.below(65_536);
  if (typeof parts.read !== 'function') return Object.fromEntries(Object.entries(parts as Record<string, Shape<unknown>>).map(([name, of]) => [name, part(of)]));
  const entries = Array.from({ length: chance.below(7) }, () => part(parts as Shape<unknown>));
  return shape.read([]) ? entries : Object.fromEntries(entries.map(entry => [chance.of(texts), entry]));
}
