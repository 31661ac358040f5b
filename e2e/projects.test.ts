import { readFileSync } from 'node:fs';
import { strFromU8, unzipSync } from 'fflate';
import { newPerson, until } from './app';

test('a service provider exports the key names of a project, and manages it remotely with the owner\'s code', async () => {
  const person = await newPerson();
  const { cloud, world } = person.running;
  await person.open();
  await person.tap('Agree and use');
  await person.tap('Log in');
  await person.logIn({ account: 'service@lumeno.example', password: 'demo1234' });
  await person.tap('Project Management');
  await person.tap('Harbour View');
  await person.tap('Remote management');
  await person.sees('The current household is not bound to a user');
  await person.tap('Back');
  await person.find('Please enter a name', 'textbox').fill('Lake');
  await person.tap('Search');
  await person.find('Harbour View').waitFor({ state: 'hidden' });
  await person.tap('Lakeside');

  const downloading = person.page.waitForEvent('download');
  await person.tap('Export Key Names');
  const download = await downloading;
  await person.sees('Successful operation');
  const documents = unzipSync(readFileSync(await download.path()));
  expect([download.suggestedFilename(), strFromU8(documents['xl/worksheets/sheet3.xml'])]).toEqual(['Lakeside.xls', expect.stringContaining('Door panel')]);

  const enter = async (code: string) => {
    await person.tap('Remote management');
    await person.find('Captcha', 'textbox').fill(code);
    await person.tap('Confirm');
  };
  await person.tap('Remote management');
  await person.tap('Send the verification code');
  await person.sees(/sent to.*demo@lumeno.example/);
  await person.page.keyboard.press('Escape');
  await enter('000000');
  await person.sees('captcha not found');
  // The customer's home is out of Bluetooth range.
  world.phones.forEach(phone => phone.setBluetooth(false));
  await enter(cloud.data.codes['demo@lumeno.example']);
  await person.sees('The remote connection is successful');
  await person.find('Lakeside').waitFor();
  await person.tap('Ceiling lamp', 'switch');
  const lamp = [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Ceiling lamp')!.units[0];
  await until(() => lamp.isOn, 'the lamp hears the provider');
});
