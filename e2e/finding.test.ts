import { newPerson } from './app';

const near = ['Bookcase', 'Desk lamp', 'Hallway lamp', 'Bed light', 'Reading lamp left', 'Reading lamp right', 'Floor lamp', 'Light strip'];

test('an installer finds the lamps nearby and moves two to another room; one that fails is named', async () => {
  const person = await newPerson();
  const lampNamed = (name: string) => [...person.running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
  near.forEach((name, place) => (lampNamed(name).distanceM = (place + 1) / 4));
  lampNamed('Light strip').deafTo = ['setGroups'];
  await person.open();
  await person.tap('Agree and use');
  await person.tap('Log in');
  await person.logIn({ account: 'service@lumeno.example', password: 'demo1234' });
  await person.tap('Connect existing systems');
  await person.tap('Lakeside');
  await person.tap('Light', 'tab');
  await person.find('Floor lamp', 'switch').waitFor();

  await person.tap('Find Light');
  await person.tap('Next Step');
  await person.sees('Searching,Pls wait');
  await person.find('Next Step').waitFor();
  const shown = () => person.page.getByRole('switch').filter({ visible: true }).allInnerTexts();
  expect((await shown()).map(name => name.split('(')[0])).toEqual(near);
  expect(near.map(name => lampNamed(name).units[0].state.level)).toEqual(near.map(() => 65535));

  await person.tap('Next Step');
  await person.tap('Batch Edit');
  await person.tap('Floor lamp(Living room)', 'checkbox');
  await person.tap('Light strip(Living room)', 'checkbox');
  await person.tap('Next Step');
  await person.tap('Kitchen', 'radio');
  await person.tap('Done');
  await person.sees('Config failed', 15_000);
  const dialog = person.page.getByRole('dialog');
  expect([await dialog.getByText('Light strip').count(), await dialog.getByText('Floor lamp').count()]).toEqual([1, 0]);
  await person.tap('Cancel');
  await person.tap('Back');

  // A lamp leaves the list once its settings have been opened.
  await person.find('Bookcase(Study)', 'switch').click({ delay: 700 });
  await person.tap('Not updated yet');
  await person.tap('Back');
  await person.find('Bookcase(Study)', 'switch').waitFor({ state: 'hidden' });
  expect((await shown()).length).toBe(5);
  await person.tap('Back');
  await person.tap('Confirm');
  await person.tap('Living room');
  await person.tap('Kitchen', 'radio');
  await person.find('Floor lamp', 'switch').waitFor();
  expect(await person.find('Light strip', 'switch').count()).toBe(0);
});
