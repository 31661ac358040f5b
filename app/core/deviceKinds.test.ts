import { hasTile, traitsOf } from './deviceKinds';

test('a kind that only a newer app knows has no traits, whatever it is called', () => {
  for (const kind of ['', 'radar', 'constructor']) expect([traitsOf(kind), hasTile(kind)]).toEqual([{}, false]);
});
