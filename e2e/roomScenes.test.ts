import { comeHome, until } from './app';

test('a room gets ready-made scenes and one of another room, and its lamps follow them', async () => {
  const person = await comeHome();
  const { cloud, world } = person.running;
  const inRoom = () => cloud.home('lakeside')!.scenes.filter(({ groupId }) => groupId === 1).map(({ name }) => name);
  const lamps = () => ['C8:2B:03:E9:00:02', 'C8:2B:03:E9:00:06'].map(address => world.device(address).units[0].info().onoff);
  const showsLamps = (onOff: number) => until(() => lamps().every(shown => shown === onOff), `all lamps are at ${onOff}`);
  await person.tap('Light', 'tab');
  await person.tap('Scene', 'tab');
  await person.tap('Add a scene');
  await person.tap('Select preset scene', 'menuitem');
  for (const name of ['Close all', 'Bright']) await person.tap(name, 'checkbox');
  await person.tap('Done');
  await person.tap('Bright');
  await showsLamps(1);
  await person.tap('Close all');
  await showsLamps(0);

  await person.tap('Add a scene');
  await person.tap('Choose an existing scene', 'menuitem');
  await person.tap('Evening', 'checkbox');
  await person.tap('Done');
  await person.find('Evening').waitFor();
  expect(inRoom()).toEqual(['Evening', 'Bright', 'Close all']);

  await person.tap('Living room');
  await person.tap('All devices', 'radio');
  await person.find('Reading').waitFor();
  expect(await Promise.all(['Evening', 'Bright'].map(name => person.page.getByRole('button', { name, exact: true }).count()))).toEqual([0, 0]);
});
