import { renamed } from './currentName';

test.each([
  ['the new name', 'Lamp', 'Lamp', 'Lantern', 'Lantern'],
  ['the new name with its group', 'Lamp(Corner)', 'Lamp', 'Lantern', 'Lantern(Corner)'],
  ['the new name of a whole desk lamp', 'Desk', 'Desk(Up)', 'Office(Up)', 'Office'],
  ['its own title', 'Full control', 'Kitchen', 'Galley', 'Full control'],
  ['the old name while there is no record', 'Lamp', 'Lamp', undefined, 'Lamp'],
])('after a device is renamed, its page shows %s', (_, given, before, now, shown) => {
  expect(renamed(given, before, now)).toBe(shown);
});
