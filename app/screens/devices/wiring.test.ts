import { rewired, type Wire, wiringChoice } from './wiring';

const factory = [1, 2, 3, 4, 5];

test.each<[string, number[], Wire, number, number[]]>([
  ['the cool white on R', factory, 'cool', 2, [3, 2, 1, 4, 5]],
  ['the cool white where the warm one is', [3, 1, 2, 4, 5], 'cool', 0, [1, 3, 2, 4, 5]],
  ['the warm white where the cool one is', factory, 'warm', 0, [2, 1, 3, 4, 5]],
  ['the only light on G', factory, 'only', 3, [4, 2, 3, 1, 5]],
  ['the only light again on G', [4, 2, 3, 1, 5], 'only', 3, [4, 2, 3, 1, 5]],
  ['the only light back on its own output', [4, 2, 3, 1, 5], 'only', 0, factory],
])('rewiring puts %s', (_what, present, wire, choice, codes) => {
  expect(rewired({ factory, present }, wire, choice)).toEqual(codes);
  expect(wiringChoice({ factory, present: codes }, wire)).toBe(choice);
});

test('a driver with two outputs has them in factory order or swapped', () => {
  const wiring = { factory: [7, 8], present: [8, 7] };
  expect([wiringChoice(wiring, 'cool'), rewired(wiring, 'cool', 0), rewired(wiring, 'only', 1)]).toEqual([1, [7, 8], [8, 7]]);
});
