import { showroom } from '../sim/data/homes';
import { waitForValue, boxOf, newPerson, until, type Person } from './app';

const device = ({ running }: Person, name: string) => running.world.device(showroom.meshes[0].devices.find(known => known.name === name)!.btAddr);

async function comeToShowroom(): Promise<Person> {
  const person = await newPerson({ homes: [showroom] });
  await person.comeHome();
  await person.tap('Light', 'tab');
  return person;
}

const colourOf = (name: string) => new RegExp(`^${name}, `);

test('a lamp is brought to 4000 K, and has it when its page is opened again', async () => {
  const person = await comeToShowroom();
  const lamp = device(person, 'Kelvin');
  const field = person.page.getByRole('textbox', { name: 'Color temp adjustment' });
  person.running.installation.log.splice(0);
  await person.tap(colourOf('Kelvin'));
  await field.fill('4000');
  await field.press('Enter');
  await until(() => Math.abs(lamp.state.units[0].temperature - 22419) < 2, 'the lamp is at 4000 K');
  expect(person.loggedRequests('bridge', 'ctlSet')).toHaveLength(1);
  await person.tap('Back');
  await person.tap(colourOf('Kelvin'));
  await waitForValue(() => field.inputValue(), '4000');
});

test('a lamp that was off follows the finger over the wheel, and keeps the colour on which it lifted', async () => {
  const person = await comeToShowroom();
  const lamp = device(person, 'Wide colour');
  await person.tap(colourOf('Wide colour'));
  const box = await boxOf(person.find('Color adjustment', 'slider'));
  const { mouse } = person.page;
  const at = (x: number, y: number) => [box.x + x * box.width, box.y + y * box.height] as const;
  await mouse.move(...at(0.5, 0.5));
  await mouse.down();
  for (let step = 1; step <= 12; step++) {
    await mouse.move(...at(0.5 - 0.03 * step, 0.5));
    await person.page.waitForTimeout(40);
  }
  await until(() => lamp.state.units[0].hue > 0 && lamp.state.units[0].level > 0, 'the lamp follows');
  await mouse.move(...at(0.5, 0.1));
  await mouse.up();
  // Straight up is a quarter of the circle.
  await until(() => Math.abs(lamp.state.units[0].hue - 65535 / 4) < 300, 'the lamp has the last colour');
  await person.reload();
  await person.tap('Light', 'tab');
  await person.tap(colourOf('Wide colour'));
  await until(() => person.loggedRequests('bridge', 'lightModeStatusGet').length > 0, 'the page is open');
  await waitForValue(() => person.page.getByRole('textbox', { name: 'RGB' }).inputValue(), String(Math.trunc((lamp.state.units[0].hue / 65535) * 360)));
});

test('a lamp gets the mode that was chosen, but not one that was left with the back button', async () => {
  const person = await comeToShowroom();
  await person.tap(colourOf('Day and night'));
  await person.tap('Mode, Auto mode');
  await person.tap('Night mode', 'radio');
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.tap('Mode, Night mode');
  await person.tap('Day mode', 'radio');
  await person.tap('Back');
  await person.seesNoMore('Day mode');
  await person.find('Mode, Night mode').waitFor();
  expect(device(person, 'Day and night').state.units[0].settings.tesmireMode).toEqual({ mode: 2 });
});
