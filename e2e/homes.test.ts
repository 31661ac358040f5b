import { waitForValue, comeHome, newPerson, until, type Person } from './app';

const provider = { account: 'service@lumeno.example', password: 'demo1234' };

async function logInAsProvider(person: Person): Promise<void> {
  await person.open();
  await person.tap('Agree and use');
  await person.tap('Log in');
  await person.logIn(provider);
  await person.tap('Connect existing systems');
}

/** A Mac has only one loopback address, which the first home's gateway gets. */
const testOfSeveral = process.platform === 'darwin' ? test.skip : test;

testOfSeveral('a service provider works in the home that is nearby, hands it over and goes to another', async () => {
  const person = await newPerson();
  const { cloud, lan } = person.running;
  const lakeside = cloud.home('lakeside')!;
  lakeside.members = lakeside.members.filter(({ authorities }) => authorities.includes('server'));
  // The address of the other home's gateway is unknown.
  const gateway = lan.gateways.get('hillcrest')!;
  gateway.isAnnounced = false;
  for (const { bdAddr } of cloud.home('hillcrest')!.gateways) cloud.updateGateway(bdAddr, { ip: '', online: false });
  await logInAsProvider(person);
  await person.tap('Lakeside');
  await person.tap('Next Step');
  await person.page.getByRole('textbox', { name: 'User name' }).fill('Kim');
  await person.page.getByRole('textbox', { name: 'Account' }).fill('nobody@lumeno.example');
  await person.tap('Confirm');
  await person.sees('The user does not exist, please register first!');

  const openDetails = async () => {
    await person.find('Lakeside').click();
    await person.tap('Family management');
  };
  await openDetails();
  await person.tap('Transfer of family ownership');
  await person.page.getByRole('textbox', { name: 'User name' }).fill('Kim');
  await person.page.getByRole('textbox', { name: 'Account' }).fill('member@lumeno.example');
  await person.tap('Confirm');
  await person.seesNoMore('Transfer of family ownership');
  expect(lakeside.members.find(({ userName }) => userName === 'member@lumeno.example')?.authorities).toContain('owner');

  await person.openRoute('HomeManagement', { tag: 'Page1' });
  await person.tap('Hillcrest');
  await person.sees('System not found');
  await waitForValue(() => person.frontRoute(), 'HomeManagement');
  await person.tap('Retry');
  await person.find('Troubleshooting').click({ timeout: 15_000 });
  const address = person.page.getByRole('textbox', { name: 'Please enter IP address' });
  await address.fill('127.0.0.');
  await person.tap('Confirm');
  await address.fill(gateway.host);
  person.running.installation.log.length = 0;
  await person.tap('Confirm');
  await person.sees('Connection succeeded');
  await person.find('Hillcrest').waitFor();
  await person.seesAllDevices();
  await person.find('Lounge lamp', 'switch').click();
  await until(() => [...person.running.world.meshes.get('1002')!.devices.values()].some(({ state, units }) => state.name === 'Lounge lamp' && units[0].isOn), 'the lamp hears the gateway');
});

test('an owner renames the home, shares it and leaves it', async () => {
  const person = await comeHome();
  const openDetails = async (name: string) => {
    await person.page.getByRole('tab', { name: 'Mine' }).click();
    await person.tap('Family management');
    await person.tap(name);
  };
  await openDetails('Lakeside');
  const name = person.page.getByRole('textbox', { name: 'Home Name' });
  await name.fill('Boathouse');
  await name.press('Enter');
  await person.sees('Successful modified');
  await person.tap('Share family');
  await person.find('Share family', 'img').waitFor();
  await person.tap('Cancel');

  await person.tap('Leave family');
  const typed = person.page.getByRole('textbox', { name: 'Please enter the family name' });
  await person.tap('Confirm');
  await person.sees('Please enter the same family name');
  await typed.fill('Boathouse');
  await person.tap('Confirm');
  await person.seesNoMore('Boathouse');
  await person.find('Hillcrest').waitFor();
  expect(person.running.cloud.home('lakeside')!.members.some(({ userName }) => userName === 'demo@lumeno.example')).toBe(false);
  await person.page.keyboard.press('Escape');
  await person.page.getByRole('tab', { name: 'Home' }).click();
  await person.sees('No network');
});
