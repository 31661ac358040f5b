import { hasTile, traitsOf } from './deviceKinds';

test('an unknown device kind has no traits, even if it is named like a built-in property', () => {
  for (const kind of ['', 'radar', 'constructor']) expect([traitsOf(kind), hasTile(kind)]).toEqual([{}, false]);
});
