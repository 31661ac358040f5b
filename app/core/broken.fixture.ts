import type { Shape } from './shape';

/** Random numbers for tests, the same in every run. */
export class SeededRandom {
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
export function malformed(shape: Shape<unknown>, random: SeededRandom, rarity = 12): unknown {
  if (!random.below(rarity)) return random.of(wrong);
  const { parts } = shape;
  const part = (of: Shape<unknown>) => malformed(of, random, rarity);
  if (!parts) return shape.read('x') === 'x' ? random.of(texts) : random.below(3) ? random.below(8) : random.below(65_536);
  if (typeof parts.read !== 'function') return Object.fromEntries(Object.entries(parts as Record<string, Shape<unknown>>).map(([name, of]) => [name, part(of)]));
  const entries = Array.from({ length: random.below(7) }, () => part(parts as Shape<unknown>));
  return shape.read([]) ? entries : Object.fromEntries(entries.map(entry => [random.of(texts), entry]));
}
