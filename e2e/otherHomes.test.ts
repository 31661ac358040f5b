import { comeHome, newPerson, newPersonBeside } from './app';

test('a service provider creates a home, visits a network nearby and comes back, despite rejected attempts', async () => {
  const person = await newPerson();
  const { installation, cloud, world } = person.running;
  const nextDoor = world.mesh({ meshId: '3001', password: '2468', name: 'Next door' })!;
  const [lamp, own] = world.nearby.values();
  for (const { btAddr } of [lamp, own]) world.nearby.delete(btAddr);
  nextDoor.admit(lamp);
  lamp.units[0].state.groups = [0, 1];
  Object.assign(nextDoor.state.groupNames, { 0: '', 1: 'Workshop' });

  await person.open();
  await person.tap('Agree and use');
  await person.tap('Log in');
  await person.logIn({ account: 'service@lumeno.example', password: 'demo1234' });
  await person.tap('Create a family');
  await person.find('Home Name', 'textbox').fill('Seaside');
  installation.faults.push({ route: 'POST /home-api/v1/meshId', kind: 'error', value: 'no more ids', times: 1 });
  await person.tap('Create a family');
  await person.sees('no more ids');
  await person.tap('Create a family');
  await person.sees('Creating');
  await person.sees('Seaside');
  await person.tap('Light', 'tab');
  await person.sees('Living room');
  expect(cloud.data.homes.filter(({ name }) => name === 'Seaside').map(({ meshes }) => meshes.map(({ meshId }) => meshId))).toEqual([['2001']]);
  world.meshes.get('2001')!.admit(own);

  await person.tap('Mine', 'tab');
  await person.tap('Local login');
  await person.tap('Log in locally', 'menuitem');
  const enter = async (password: string) => {
    await person.tap('Next door');
    await person.find('Password', 'textbox').fill(password);
    await person.tap('Confirm');
  };
  await enter('1111');
  await person.sees('Wrong password');
  await person.sees('Connected');
  await person.find(/Seaside/).waitFor();
  await enter('2468');
  await person.find('Next door', 'heading').waitFor();
  await person.tap('Light', 'tab');
  await person.sees('Workshop');

  await person.tap('Home', 'tab');
  await person.tap('Next door');
  await person.tap('Seaside', 'radio');
  await person.find('Seaside', 'heading').waitFor();
  await person.tap('Light', 'tab');
  await person.tap('Add device');
  await person.find('Batch add devices', 'menuitem').waitFor();
});

test('a guest without an account enters a home with a picture of the code that its owner shows', async () => {
  const owner = await comeHome();
  await owner.tap('Mine', 'tab');
  await owner.tap('Family management');
  await owner.tap('Lakeside');
  await owner.tap('Share family');
  const shown = await owner.find('Share family', 'img').screenshot();

  const guest = await newPersonBeside(owner);
  await guest.open();
  await guest.tap('Agree and use');
  await guest.tap('Local login');
  await guest.tap('Scan');
  const pick = async (buffer: Buffer) => {
    const chooser = guest.page.waitForEvent('filechooser');
    await guest.tap('Album');
    await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer });
  };
  await pick(await guest.page.screenshot());
  await guest.sees('The QR code is incorrect');
  await pick(shown);
  await guest.closePersonalVersion();
  await guest.find('Lakeside').waitFor();
  await guest.find('Evening').waitFor();
  await guest.find('Ceiling lamp', 'switch').waitFor();
});
