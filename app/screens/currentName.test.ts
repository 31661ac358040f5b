import { renamed } from './currentName';

test.each([
  ['as it is called', 'Lamp', 'Lamp', 'Lantern', 'Lantern'],
  ['with its group', 'Lamp(Corner)', 'Lamp', 'Lantern', 'Lantern(Corner)'],
  ['a desk lamp as a whole', 'Desk', 'Desk(Up)', 'Office(Up)', 'Office'],
  ['by a name of the page\'s own', 'Full control', 'Kitchen', 'Galley', 'Full control'],
  ['while its record cannot be read', 'Lamp', 'Lamp', undefined, 'Lamp'],
])('a page that was opened %s', (_, given, before, now, shown) => {
  expect(renamed(given, before, now)).toBe(shown);
});
