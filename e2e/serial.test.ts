import { models } from '../sim/data/models';
import { hearLine } from '../sim/mesh/kinds/serialModule';
import { waitForValue, comeHome, until, type Person } from './app';

async function openModules(person: Person): Promise<void> {
  await person.tap('Mine', 'tab');
  await person.tap('Connect to third-party platforms');
  await person.tap('485');
}

test('a module on a wired line is added and set up, and learns what it hears there', async () => {
  const person = await comeHome();
  const { page, running: { world, cloud } } = person;
  const home = cloud.home('lakeside')!;
  const module = [...world.nearby.values()].find(({ state }) => state.pid === models.serialModule.pid)!;
  const isOwn = ({ bdAddr }: { bdAddr: string }) => bdAddr === module.btAddr;

  await openModules(person);
  await person.tap('Add module');
  await person.find(new RegExp(module.btAddr), 'radio').waitFor();
  await waitForValue(() => page.getByRole('radio').count(), 1);
  await person.tap(new RegExp(module.btAddr), 'radio');
  await person.tap('Confirm');
  const name = person.find('Name', 'textbox');
  await name.waitFor();
  await page.keyboard.press('Escape');
  await name.fill('Pump');
  await person.tap('Confirm');
  await person.tap('Pump');
  expect([home.devices, home.units, home.buttons].map(list => list.filter(isOwn).length)).toEqual([1, 1, models.serialModule.buttons]);
  expect(module.state.name).toBe('Pump');

  await person.tap('Parameter configuration');
  await person.find('Data bits, 8').waitFor();
  await person.tap('Baud rate, 9600');
  await person.tap('19200', 'radio');
  await person.tap('Done');
  await person.tap('Checksum, None');
  await person.tap('Even', 'radio');
  await person.tap('Done');
  await person.tap('Save');
  await person.sees('Successful operation');
  await person.tap('Parameter configuration');
  for (const row of ['Baud rate, 19200', 'Checksum, Even', 'Stop bits, 1']) await person.find(row).waitFor();
  await page.keyboard.press('Escape');

  await person.tap('Event configuration');
  await person.tap('Add trigger action');
  await until(() => module.state.settings.isLearning === true, 'it learns');
  await page.keyboard.press('Escape');
  await until(() => module.state.settings.isLearning === false, 'the back key ends that');
  await person.tap('Add trigger action');
  await until(() => module.state.settings.isLearning === true, 'it learns again');
  for (const heard of [[1, 3, 170], [1, 6, 0, 1]]) hearLine(module, heard);
  await person.tap('01 03 aa', 'radio');
  await person.tap('Confirm');
  await until(() => String(module.state.settings.events) !== '', 'it knows the event');
  expect([module.state.settings.events, module.state.settings.isLearning]).toEqual([[{ button: 0, heard: [1, 3, 170] }], false]);

  await person.reload();
  await openModules(person);
  await person.tap('Pump');
  await person.tap('Event configuration');
  await person.find('Serial number1, Sequence events-1').waitFor();
});
