import { comeHome, until, type Person } from './app';

const deviceOf = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;

async function open(person: Person, period: string): Promise<void> {
  await person.tap('Study sensor');
  await person.find(`Effective period, ${period}`).waitFor();
}

async function save(person: Person): Promise<void> {
  await person.tap('Save');
  await person.find('Save').waitFor({ state: 'detached' });
}

const NOON = 12;
const DARK = 23;

test('an older sensor lights a lamp in its hours, whatever other sensors report meanwhile', async () => {
  const person = await comeHome();
  await person.context.grantPermissions(['geolocation']);
  await person.context.setGeolocation({ latitude: 50, longitude: 8 });
  const turn = (wheel: string, to: string) => person.find(wheel, 'radiogroup').getByRole('radio', { name: to }).click();
  await person.tap('Sensor', 'tab');
  await person.tap('All devices', 'tab');

  await open(person, 'All day');
  await person.tap('Add trigger action');
  await person.tap('Desk lamp', 'checkbox');
  await person.tap('Confirm');
  await person.find('Desk lamp').waitFor();
  await person.tap('Effective period, All day');
  await person.tap('Customize', 'radio');
  await turn('Starting time, Hour', '07');
  await turn('Starting time, Min', '05');
  await turn('End Time, Hour', '22');
  await turn('End Time, Min', '30');
  await person.tap('Confirm');
  await save(person);

  await open(person, '07:05--22:30');
  await person.find('Desk lamp').waitFor();
  await person.tap('Effective period, 07:05--22:30');
  await person.tap('Night', 'radio');
  await save(person);

  await open(person, 'Night');
  deviceOf(person, 'Kitchen sensor').answer('onClientControlTargetStatus', { status: 254, controlType: 2, controlTarget: [1, 2, 0, 0, 0, 0, 0] });
  deviceOf(person, 'Kitchen sensor').answer('onSensorDataReceived', { sensorProperty: 2, data: [7, 0] });
  await person.page.waitForTimeout(500);
  expect(await person.find('Kitchen').count()).toBe(0);
  await person.find('Desk lamp').waitFor();
  await save(person);

  const { clock } = person.running.world;
  const lamp = deviceOf(person, 'Desk lamp').units[0];
  clock.turnTo(NOON);
  deviceOf(person, 'Study sensor').walkPast();
  expect(lamp.isOn).toBe(false);
  clock.turnTo(DARK);
  deviceOf(person, 'Study sensor').walkPast();
  await until(() => lamp.isOn, 'the lamp lights');
});
