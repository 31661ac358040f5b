import { readFileSync } from 'node:fs';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';
import { newPerson } from './app';

test('a service provider creates a home, and visits the network next door; what is refused changes nothing', async () => {
  const person = await newPerson();
  const { installation, cloud, world } = person.running;
  const nextDoor = world.mesh({ meshId: '3001', password: '2468', name: 'Next door' })!;
  const [lamp] = world.nearby.values();
  world.nearby.delete(lamp.btAddr);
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
});

/** The code that an owner shows, as a picture. */
async function pictureOf(code: string) {
  const program = readFileSync(require.resolve('zxing-wasm/writer/zxing_writer.wasm'));
  prepareZXingModule({ overrides: { wasmBinary: program.buffer as ArrayBuffer } });
  const { image } = await writeBarcode(code, { format: 'QRCode', scale: 8 });
  return { name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(await image!.arrayBuffer()) };
}

test('whoever has a picture of a shared code comes into that home without an account', async () => {
  const person = await newPerson();
  person.running.cloud.data.shares.code = 'lakeside';
  await person.open();
  await person.tap('Agree and use');
  await person.tap('Local login');
  await person.tap('Scan');
  const pick = async (code: string) => {
    const chooser = person.page.waitForEvent('filechooser');
    await person.tap('Album');
    await (await chooser).setFiles(await pictureOf(code));
  };
  await pick('unknown');
  await person.sees('share not found');
  await pick('code');
  await person.closePersonalVersion();
  await person.find('Lakeside').waitFor();
  await person.find('Evening').waitFor();
  await person.find('Ceiling lamp', 'switch').waitFor();
});
