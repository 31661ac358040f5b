import { setIcons } from './icons.generated';
import { pictures } from './pictures';
import { placed } from './placed';

test.each([
  ['a path is scaled', 'M2 3l1-.5H9v-4z', 2, 0, 0, 'M4 6 l2 -1 H18 v-8 z'],
  ['only absolute coordinates are moved, and always the first ones', 'm2 3 1 1L5 6C1 2 3 4 5 6c1 2 3 4 5 6', 1, 10, 20, 'm12 23 1 1 L15 26 C11 22 13 24 15 26 c1 2 3 4 5 6 '],
  ['an arc keeps its angle and flags, even if written without spaces', 'M0 0a2.5 2.5 30 1 0 5 0A1 1 0 013-4', 2, 1, 1, 'M1 1 a5 5 30 1 0 10 0 A2 2 0 0 1 7 -7 '],
])('%s', (_what, path, scale, right, down, expected) => {
  expect(placed(path, scale, right, down)).toBe(expected);
});

test('scaling keeps all path commands of every picture', () => {
  const commands = (path: string) => path.replace(/[^a-z]/gi, '');
  const paths = Object.values(pictures).flatMap(({ layers }) => layers.map(({ icon, path = '' }) => (icon ? setIcons[icon] : path)));
  for (const path of paths) expect([path, commands(placed(path, 2))]).toEqual([path, commands(path)]);
});
