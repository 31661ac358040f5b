import { hillcrest } from '../sim/data/homes';
import { newPerson, until, type Person } from './app';
import { keep } from './store';

const lampOf = ({ running }: Person, meshId: string, name: string) =>
  [...running.world.meshes.get(meshId)!.devices.values()].find(({ state }) => state.name === name)!.units[0];

const shows = (person: Person, lamp: string, isOn: boolean) =>
  person.page.locator(`[role=switch][aria-label="${lamp}"][aria-checked=${isOn}]`).first().waitFor();

test('with Bluetooth off, lamps are controlled through the cloud, and directly again once it is on', async () => {
  const person = await newPerson();
  await person.comeHome();
  const lamp = lampOf(person, '1001', 'Ceiling lamp');
  await person.find('Ceiling lamp', 'switch').waitFor();

  const [phone] = person.running.world.phones;
  phone.setBluetooth(false);
  await person.sees('The remote connection is successful');
  const sent = person.loggedRequests('mqtt', 'app2server/cmd').length;
  await person.tap('Ceiling lamp', 'switch');
  await until(() => lamp.isOn, 'the lamp hears the cloud');
  expect(person.loggedRequests('mqtt', 'app2server/cmd').length).toBeGreaterThan(sent);
  lamp.changeByHand({ level: 0 });
  await shows(person, 'Ceiling lamp', false);

  const { door } = person.running.broker;
  door.shut();
  lamp.changeByHand({ level: 100 });
  door.open();
  await shows(person, 'Ceiling lamp', true);
  lamp.changeByHand({ level: 0 });
  await shows(person, 'Ceiling lamp', false);

  // If the user comes home while this page is open, the button for adding a device appears.
  await person.tap('Light', 'tab');
  await person.find('Ceiling', 'switch').waitFor();
  expect(await person.find('Add device').count()).toBe(0);
  phone.setBluetooth(true);
  await person.sees('Joined successful');
  await person.find('Add device').waitFor();
  await person.tap('Home', 'tab');
  const relayed = person.loggedRequests('mqtt', 'app2server/cmd').length;
  await person.tap('Ceiling lamp', 'switch');
  await until(() => lamp.isOn, 'the lamp hears the phone');
  expect(person.loggedRequests('mqtt', 'app2server/cmd').length).toBe(relayed);
});

test('a home with several meshes is reached through its gateway, in the mesh that was used last', async () => {
  const person = await newPerson({ homes: [hillcrest] });
  await person.comeHome();
  await person.find('Lounge lamp', 'switch').waitFor();
  await keep(person.page, { key: 'using', value: '1003' });
  person.running.installation.log.length = 0;
  await person.page.reload();
  await person.sees('Connection succeeded');
  await person.seesAllDevices();
  await person.find('Lounge lamp', 'switch').click();
  await until(() => lampOf(person, '1002', 'Lounge lamp').isOn, 'the lamp hears the gateway');
  const { log } = person.running.installation;
  expect(log.find(({ what }) => what === 'API_set_mesh_info')?.details).toEqual(['1003', '1357', 'Upper floor', true]);
  expect(person.loggedRequests('bridge', 'switchNet')).toEqual([]);
});
