import { ScreenRoomFrame } from '../app/mesh/frames/screenRoom';
import { offeredList } from '../sim/mesh/abilities/panelScreen';
import { waitForValue, comeHome, until, type Person } from './app';

const screenOf = ({ running }: Person) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === 'Hallway screen')!;

const offered = (person: Person) => ScreenRoomFrame.read(offeredList(screenOf(person))).entries.map(({ name }) => name);

test('a touch panel offers what was chosen for it, and its page shows that again', async () => {
  const person = await comeHome();
  const { btAddr } = screenOf(person);
  const open = () => person.openRoute('QVRScreenSync', { btAddr, roomId: 5 });
  await open();
  await person.tap('Study', 'checkbox');
  await person.tap('Reading lamps', 'checkbox');
  await person.tap('Air', 'tab');
  await person.tap(/^Thermostat/, 'checkbox');
  await person.tap('Scene', 'tab');
  await person.tap('Evening', 'checkbox');
  await person.tap('Confirm');
  await person.sees('Successful operation');
  expect(offered(person)).toEqual(['Evening', 'Reading lamps', 'Thermostat', 'Desk lamp', 'Bookcase', 'Study switch 1', 'Study switch 2', 'Study switch 3', 'Hallway', 'Hallway']);

  await open();
  for (const name of ['Desk lamp', 'Bookcase', 'Reading lamps']) await waitForValue(() => person.find(name, 'checkbox').isChecked(), true);
  await person.tap('Bookcase', 'checkbox');
  await person.tap('Air', 'tab');
  await waitForValue(() => person.find(/^Thermostat/, 'checkbox').isChecked(), true);
  await person.tap('Confirm');
  await until(() => offered(person).length === 9 && !offered(person).includes('Bookcase'), 'the panel has the new list');
});

test('a touch panel gets its home page', async () => {
  const person = await comeHome();
  const screen = screenOf(person);
  await person.openRoute('QVRHomePageSettings', { btAddr: screen.btAddr });
  await person.tap(/^Styling/);
  await person.tap('Theme 3', 'radio');
  await person.tap('Confirm');
  await person.tap(/^Home scene/);
  await person.tap('Reading', 'checkbox');
  await person.tap('Confirm');
  await person.sees('1Scenes');
  await person.tap('Confirm');
  await person.sees('Successful operation');
  expect(screen.state.settings.homeTheme).toEqual({ theme: 2, scenes: [{ sceneId: 2, icon: 2 }] });
});
