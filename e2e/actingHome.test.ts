import { comeHome } from './app';

test('a pressed key switches its lamp, a sensor lights its room for a while, and the tiles follow', async () => {
  const person = await comeHome({ secondMs: 50 });
  const { page, context, running } = person;
  const shows = (name: string, level: number) =>
    page.getByRole('slider', { name, exact: true }).and(page.locator(`[aria-valuenow="${level}"]`)).waitFor();
  await person.tap('Light', 'tab');
  await shows('Floor lamp', 0);

  const rooms = await context.newPage();
  await rooms.goto(`${running.installation.url}/sim/rooms`);
  const key = rooms.getByRole('article', { name: 'Door panel' }).getByRole('button', { name: 'Key 5' });
  await key.click();
  await shows('Floor lamp', 100);
  await key.click();
  await shows('Floor lamp', 0);

  await person.tap('Living room');
  await person.tap('Hallway', 'radio');
  await shows('Hallway lamp', 0);
  await rooms.getByRole('article', { name: 'Hallway sensor' }).getByRole('button', { name: 'Walk past' }).click();
  await shows('Hallway lamp', 100);
  await shows('Hallway lamp', 0);
});
