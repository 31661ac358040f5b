import { waitForValue, comeHome, until, type Person } from './app';

const levelOf = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!.state.units[0].level;

test('lamps are chosen for a sensor, and each one is set to the light that it will show', async () => {
  const person = await comeHome();
  await person.openRoute('SensorChangeDevice', { chooseData: [], mode: 1, isNew: true, roomId: 68, tag: 'EditSensorExist' });
  await person.tap('Study', 'checkbox');
  await person.tap('Bookcase', 'checkbox');
  await person.tap('Next Step');
  await person.tap('Desk lamp', 'switch');
  await until(() => levelOf(person, 'Desk lamp') > 0, 'the lamp follows');
  await person.tap('Study switch 1, Delete');
  await person.tap('Confirm');
  await person.find('Study switch 1', 'switch').waitFor({ state: 'detached' });

  await person.tap('Add / Delete');
  await person.tap('Reading lamps', 'checkbox');
  await person.tap('Next Step');
  await person.find('Reading lamps', 'switch').waitFor();
  await waitForValue(() => person.find('Desk lamp', 'switch').getAttribute('aria-checked'), 'true');
  await person.tap('Done');
  await person.find('Light', 'tab').waitFor();
  await person.seesNoMore('Add device');
});

test('a timer sets a room and a curtain', async () => {
  const person = await comeHome();
  await person.openRoute('TimerChangeDevice', { data: [], tag: 'EditTimer' });
  await person.tap('Kitchen', 'checkbox');
  await person.tap('Curtain', 'tab');
  await person.tap('Roller blind', 'checkbox');
  await person.tap('Confirm');
  await person.tap('Kitchen', 'switch');
  await person.tap('Roller blind, 100%');
  await until(() => levelOf(person, 'Extractor light') > 0 && levelOf(person, 'Roller blind') > 60_000, 'both follow');
  await person.tap('Done');
  await person.seesNoMore('Add device');
});
