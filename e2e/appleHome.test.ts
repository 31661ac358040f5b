import { boxOf, newPerson, until, type Person } from './app';

/** The mesh of Apple Home, which belongs to no account. */
const meshOf = ({ running }: Person) => running.world.meshes.get('18101')!;
const names = (person: Person) => [...meshOf(person).devices.values()].map(({ state }) => state.name);

async function openAppleHome(): Promise<Person> {
  const person = await newPerson();
  await person.open('?platform=ios&homekit');
  await person.tap('Homekit');
  await person.tap('Continue');
  await person.sees('Joined successful');
  return person;
}

test('through Apple Home somebody without an account switches, dims and deletes a lamp', async () => {
  const person = await openAppleHome();
  const { page } = person;
  const lamp = [...meshOf(person).devices.values()].find(({ state }) => state.name === 'Floor lamp')!;
  await person.tap('Floor lamp', 'switch');
  await until(() => lamp.units[0].isOn, 'the lamp is lit');
  const { x, y, width, height } = await boxOf(person.find('Floor lamp', 'slider'));
  await page.mouse.move(x + width - 10, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 10 });
  await page.mouse.up();
  await until(() => lamp.units[0].state.level === 50 * 655, 'the lamp is dimmed');

  await person.find(/^Floor lamp,/).click({ delay: 900 });
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  await person.seesNoMore('Floor lamp');
  expect(names(person)).toEqual(['Gateway', 'Ceiling lamp', 'Bed light']);
  expect(person.loggedRequests('cloud')).toEqual([]);
});

test('a new lamp gets its name in Apple Home, and a new gateway brings a mesh with it', async () => {
  const person = await openAppleHome();
  await person.tap('Add device');
  await person.tap('Add single device', 'menuitem');
  await person.tap(/^C8.*:01$/, 'radio');
  await person.tap('Confirm');
  await person.page.getByLabel('Name', { exact: true }).fill('Reading lamp');
  await person.tap('Confirm');
  await person.find('Reading lamp', 'switch').waitFor();

  // Without a gateway of its own a home has neither lamps nor a mesh.
  person.running.world.unpack({ btAddr: 'C8:2B:00:01:02:03', name: '', model: 'gateway', room: 0, groups: [] });
  await person.tap('My home');
  await person.tap('Summer house', 'radio');
  await person.sees('No data');
  await person.tap('Add device');
  await person.tap('Add Homekit Gateway', 'menuitem');
  await person.tap('Next Step');
  await person.find('Gateway').waitFor();
  await until(() => person.running.world.meshes.get('123')?.devices.size === 1, 'it has a mesh of its own');
});
