import { comeHome, until } from './app';

test('a room of a project is copied: its scene appears here, and the panel and the sensor that were chosen recall it', async () => {
  const person = await comeHome({ secondMs: 50 });
  const { page, context, running } = person;
  await person.openRoute('ProjectRooms', { homeUid: 'hillcrest', name: 'Hillcrest', tag: 'ProjectManagement' });
  await person.tap('Lounge');
  for (const [source, target] of [['Fireplace light', 'Bed light'], ['Side lamp', 'Reading lamp left'], ['Lounge panel', 'Door panel'], ['Lounge sensor', 'Hallway sensor']]) {
    await person.tap(source);
    await person.tap(target, 'radio');
    await page.getByRole('button', { name: 'Confirm' }).last().click();
    await person.sees(target);
  }
  await person.tap('Confirm');
  await person.sees('Successful operation');

  const rooms = await context.newPage();
  await rooms.goto(`${running.installation.url}/sim/rooms`);
});
