import { comeHome } from './app';

test('a room of a project is copied: its scene appears here, and the panel and the sensor that were chosen recall it', async () => {
  const person = await comeHome({ secondMs: 50 });
  const { page, context, running } = person;
  await person.tap('Mine', 'tab');
  await person.tap('Project cloning');
  await person.tap('Hillcrest');
  await person.tap('Lounge');
  for (const [source, target] of [['Fireplace light', 'Bed light'], ['Side lamp', 'Reading lamp left'], ['Lounge panel', 'Door panel'], ['Lounge sensor', 'Hallway sensor']]) {
    await person.tap(source);
    await person.tap(target, 'radio');
    await page.getByRole('button', { name: 'Confirm' }).last().click();
    await person.find(`${source}, ${target}`).waitFor();
  }
  await person.tap('Confirm');
  // The project's other rooms can be chosen again.
  await person.find('Dining room').waitFor();

  await page.keyboard.press('Escape');
  await person.find('Search').waitFor();
  await page.keyboard.press('Escape');
  await person.tap('Home', 'tab');
  await person.find('Welcome').waitFor();
  await person.tap('Light', 'tab');
  await person.tap('Living room');
  await person.tap('Bedroom', 'radio');
  // The reading lamp is shown as its group.
  const shows = async (bed: number, reading: number) => {
    for (const [name, level] of [['Bed light', bed], ['Reading lamps', reading]] as const) {
      await page.getByRole('slider', { name, exact: true }).and(page.locator(`[aria-valuenow="${level}"]`)).waitFor();
    }
  };
  await shows(0, 0);
  const rooms = await context.newPage();
  await rooms.goto(`${running.installation.url}/sim/rooms`);
  const walkPast = () => rooms.getByRole('article', { name: 'Hallway sensor' }).getByRole('button', { name: 'Walk past' }).click();
  await rooms.getByRole('article', { name: 'Door panel' }).getByRole('button', { name: 'Key 8' }).click();
  await shows(40, 70);
  await walkPast();
  // Nobody is there any more.
  await shows(0, 0);
  await walkPast();
  await shows(40, 70);
});
