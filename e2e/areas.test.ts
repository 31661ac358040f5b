import { hillcrest } from '../sim/data/homes';
import { waitForValue, comeHome, until, type Person } from './app';

const HOLD_MS = 900;
const BRIDGE = 125;

async function openAreas(person: Person, home: string): Promise<void> {
  await person.tap('Mine', 'tab');
  await person.tap('Family management');
  await person.tap(home);
  await person.tap('Bluetooth network area management');
}

const hold = (person: Person, name: string) => person.find(name).click({ delay: HOLD_MS });

test('areas stay in their new order, and only an empty one goes, after two questions with time to think', async () => {
  const person = await comeHome({ homes: [{ ...hillcrest, meshes: [...hillcrest.meshes, { uid: 'garden', meshId: '1005', password: '9753', name: 'Garden', devices: [] }] }] });
  const { meshes } = person.running.cloud.home('hillcrest')!;
  const order = () => [...meshes].sort((one, other) => one.sort! - other.sort!).map(({ name }) => name).join();
  await openAreas(person, 'Hillcrest');
  await person.tap('Sort');
  await person.moveRow('Upper floor', -1.5);
  await person.tap('Done');
  await person.sees('Successful operation');
  expect(order()).toBe('Upper floor,Ground floor,Garden');

  await hold(person, 'Ground floor');
  await hold(person, 'Garden');
  for (const question of [/re distributed/, 'Please confirm again whether to remove the area']) {
    await person.sees(question);
    await waitForValue(() => person.find(/^Confirm\(\d+\)s$/).isDisabled(), true);
    await person.find('Confirm').click({ timeout: 15_000 });
  }
  await until(() => order() === 'Upper floor,Ground floor', 'the area is gone');
  await person.find('Garden').waitFor({ state: 'hidden' });
});

const garden = { uid: 'garden', homeUid: 'lakeside', meshId: '1005', pwd: '9753', name: 'Garden', sort: 2 };

/** Opens a home to which another user has just added an area. The phone is connected to the other area. */
async function comeBesideGarden(): Promise<Person> {
  const person = await comeHome();
  person.running.cloud.home('lakeside')!.meshes.push({ ...garden });
  return person;
}

test('an area gets its bridge, and the phone returns to its own area after a search', async () => {
  const person = await comeBesideGarden();
  const { world, cloud } = person.running;
  const { devices, units } = cloud.home('lakeside')!;
  const bridge = [...world.nearby.values()].find(({ state }) => state.pid === BRIDGE)!;
  const joined = () => [...world.phones].map(({ mesh }) => mesh?.meshId).join();
  expect(joined()).toBe('1001');
  await openAreas(person, 'Lakeside');
  await person.tap('Garden');
  await person.tap(/^Gateway\/Bridge/);
  await person.find(new RegExp(bridge.btAddr), 'radio').waitFor();
  expect(joined()).toBe('');
  await person.tap('Cancel');
  await until(() => joined() === '1001', 'the phone is back');
  await person.tap(/^Gateway\/Bridge/);
  await person.tap(new RegExp(bridge.btAddr), 'radio');
  await person.tap('Confirm');
  await until(() => units.some(({ bdAddr }) => bdAddr === bridge.btAddr), 'the cloud has it');
  const record = devices.find(({ bdAddr }) => bdAddr === bridge.btAddr);
  expect([bridge.mesh?.meshId, bridge.state.settings.home, record?.homeMeshUid]).toEqual([garden.meshId, { homeUid: 'lakeside' }, garden.uid]);
  await person.page.getByLabel('Wi-Fi password', { exact: true }).fill('a secret');
  await person.tap('Done');
  await person.sees('Successful operation');
  await person.find(/^Gateway\/Bridge.*Online/).waitFor();
  expect(bridge.state.settings).toMatchObject({ home: { homeUid: 'lakeside' }, wifi: { password: 'a secret' } });
  await person.tap('Back');
  await until(() => joined() === '1001', 'the phone is back');
});

test('in a home reached over the LAN, the phone itself joins the area of a new bridge while its page is open', async () => {
  const person = await comeHome({ homes: [hillcrest] });
  const { world, cloud } = person.running;
  cloud.home('hillcrest')!.meshes.push({ ...garden, homeUid: 'hillcrest', sort: 3 });
  const bridge = [...world.nearby.values()].find(({ state }) => state.pid === BRIDGE)!;
  const joined = () => [...world.phones].map(({ mesh }) => mesh?.meshId).join();
  await openAreas(person, 'Hillcrest');
  await person.tap('Garden');
  await person.tap(/^Gateway\/Bridge/);
  await person.tap(new RegExp(bridge.btAddr), 'radio');
  await person.tap('Confirm');
  await person.page.getByLabel('Wi-Fi password', { exact: true }).fill('a secret', { timeout: 30_000 });
  await until(() => joined() === garden.meshId, 'the phone is there');
  // Meanwhile the phone finds the gateways again, but they don't lead to this area.
  await person.page.waitForTimeout(3000);
  await person.tap('Done');
  await person.sees('Successful operation');
  expect([joined(), bridge.state.settings.wifi]).toEqual([garden.meshId, { ssid: 'Lakeside', password: 'a secret' }]);

  while ((await person.frontRoute()) !== 'Main') {
    await person.page.keyboard.press('Escape');
    await person.page.waitForTimeout(600);
  }
  await until(() => joined() === '', 'the gateways lead to the home');
  const lamp = [...world.meshes.get('1002')!.devices.values()].find(({ state }) => state.name === 'Lounge lamp')!;
  const wasOn = lamp.units[0].isOn;
  await person.tap('Light', 'tab');
  await person.tap('Lounge lamp', 'switch');
  await until(() => lamp.units[0].isOn !== wasOn, 'a lamp at home hears the phone');
});

test('a lamp goes to another area, and one that refuses stays where it is', async () => {
  const person = await comeBesideGarden();
  const { world, cloud } = person.running;
  const lamp = [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Floor lamp')!;
  const record = () => cloud.home('lakeside')!.devices.find(({ bdAddr }) => bdAddr === lamp.btAddr)!.homeMeshUid;
  await person.tap('Light', 'tab');
  await person.find('Floor lamp', 'switch').click({ delay: HOLD_MS });
  await person.tap('Edit', 'menuitem');
  await person.tap(/^More/);
  await person.tap(/^Current Area/);

  const move = async () => {
    await person.tap('Garden', 'radio');
    await person.tap('Done');
  };
  // The lamp can't join the mesh, as the password is wrong.
  const mesh = world.mesh({ meshId: garden.meshId, password: 'another', name: '' })!;
  await move();
  await person.sees('Operation failed');
  expect([await person.find('Default region', 'radio').isChecked(), record()]).toEqual([true, 'lakeside-1']);

  mesh.state.password = garden.pwd;
  await move();
  await person.sees('Successful operation');
  await person.tap('No');
  await person.find(/^Current Area.*Garden/).waitFor();
  expect(lamp.mesh).toBe(mesh);
  await until(() => record() === garden.uid, 'the server knows where it is');
  // The phone is in the other area and no longer reaches the lamp.
  for (let page = 0; page < 2; page++) await person.page.keyboard.press('Escape');
  await person.tap('Floor lamp', 'switch');
  await person.sees('Device is offline');
});
