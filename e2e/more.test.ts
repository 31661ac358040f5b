import { comeHome, until, type Person } from './app';

const deviceOf = ({ running }: Person, name: string) => [...running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;

async function openMore(person: Person, name: string): Promise<void> {
  await person.tap('Sensor', 'tab');
  await person.tap('All devices', 'tab');
  await person.tap(new RegExp(`^${name}`));
  await person.tap(/^More/);
  await person.sees('Firmware information:');
}

async function remove(person: Person): Promise<void> {
  await person.tap('Delete');
  await person.tap('Confirm');
}

test('a sensor that is deleted is gone from its tab, the cloud and the scenes, also after a reload', async () => {
  const person = await comeHome();
  const { page, running } = person;
  const sensor = deviceOf(person, 'Kitchen sensor');
  const home = running.cloud.home('lakeside')!;
  const evening = home.scenes.find(({ name }) => name === 'Evening')!;
  evening.items.push({ ...evening.items[0], bdAddr: sensor.btAddr, name: 'Kitchen sensor' });
  await openMore(person, 'Kitchen sensor');

  sensor.refusesDeletion = true;
  await remove(person);
  await person.sees('Delete failed, please try again');
  expect(home.devices.some(({ bdAddr }) => bdAddr === sensor.btAddr)).toBe(true);

  sensor.refusesDeletion = false;
  await remove(person);
  await person.sees('Successful deleted');
  await page.getByText('Firmware information:').waitFor({ state: 'hidden' });
  await until(() => ![...home.devices, ...home.units, ...home.scenes.flatMap(({ items }) => items)].some(({ bdAddr }) => bdAddr === sensor.btAddr), 'the cloud has forgotten it');
  await person.find(/^Hallway sensor/).waitFor();
  expect(await person.find(/^Kitchen sensor/).count()).toBe(0);
  await person.reload();
  await person.tap('Sensor', 'tab');
  await person.tap('All devices', 'tab');
  await person.find(/^Hallway sensor/).waitFor();
  expect(await person.find(/^Kitchen sensor/).count()).toBe(0);
});
