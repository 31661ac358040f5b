import { showroom } from '../sim/data/homes';
import { comeHome, newPerson, until, waitForValue } from './app';

test('a sensor shows what it does and sees, and takes another name and room', async () => {
  const person = await comeHome();
  const { page, running } = person;
  const { world, cloud } = running;
  const sensor = [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Kitchen sensor')!;
  await person.tap('Sensor', 'tab');
  await person.tap('All devices', 'tab');
  await person.tap(/^Kitchen sensor/);
  await person.find('Mode of existence').getByText('Kitchen').waitFor();
  await person.sees('320Lux');
  await person.find('Sensitivity, Medium').waitFor();
  world.clock.lux = 700;
  await person.sees('700Lux');

  await page.getByRole('textbox', { name: 'Name' }).fill('Larder sensor');
  await person.tap('Room, Kitchen');
  await person.tap('Study', 'radio');
  await person.tap('Done');
  await person.tap('Save');
  await until(() => sensor.state.name === 'Larder sensor' && sensor.units[0].state.groups.includes(68), 'the sensor has its name and room');
  const home = cloud.home('lakeside')!;
  const groups = () => home.unitGroups.filter(({ bdAddr }) => bdAddr === sensor.btAddr).map(({ groupId }) => groupId).sort((a, b) => a - b);
  await until(() => String(groups()) === '64,68' && home.units.some(({ name }) => name === 'Larder sensor'), 'the cloud has them too');
  await person.find(/^Larder sensor/).waitFor();
});

test('a battery sensor shows what it does once somebody has walked past, and sleeps again afterwards', async () => {
  const person = await comeHome();
  const sensor = [...person.running.world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === 'Door sensor')!;
  await person.tap('Sensor', 'tab');
  await person.tap('All devices', 'tab');
  await person.tap(/^Door sensor/);
  await person.sees('Please trigger the sensor');
  sensor.walkPast();
  await person.seesNoMore('Please trigger the sensor');
  await person.find('Mode of existence').getByText('Hallway').waitFor();
  await person.page.keyboard.press('Escape');
  await until(() => sensor.isAsleep, 'it sleeps');
});

test('a presence sensor takes another range, and keeps it', async () => {
  const person = await newPerson({ homes: [showroom] });
  await person.comeHome();
  await person.tap('Sensor', 'tab');
  await person.tap(/^Presence/);
  const openParameters = () => person.tap('Sensing parameter configuration');
  await openParameters();
  await person.tap('Detection range, 6.0m');
  await person.tap('5.7m', 'radio');
  await person.page.getByRole('button', { name: 'Done' }).last().click();
  await person.find('Detection range, 5.7m').waitFor();
  await person.page.getByRole('button', { name: 'Done' }).last().click();
  await person.sees('Successful operation');
  await openParameters();
  await person.find('Detection range, 5.7m').waitFor();
});

test('a dead sensor is replaced by another one, which lights the same lamps; a failed attempt changes nothing', async () => {
  const person = await newPerson();
  const { world } = person.running;
  const deviceOf = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
  const sensor = deviceOf('Kitchen sensor');
  sensor.isOffline = true;
  const found = [...world.nearby.values()].find(({ state }) => state.pid === sensor.state.pid)!;
  // Taps again until the page opens: while the phone pings all devices after its return, the app only asks the user to try again later.
  const openSensor = () => waitForValue(async () => {
    await person.tap(/^Kitchen sensor/);
    await person.page.waitForTimeout(300);
    return person.frontRoute();
  }, 'EditSensorNew', 20_000);
  const replace = async () => {
    await person.tap('Sensor', 'tab');
    await openSensor();
    await person.tap('Configuration migration');
    await person.tap('Confirm');
    await person.tap(found.btAddr, 'radio');
    await person.tap('Confirm');
  };
  await person.comeHome();
  await person.tap('Sensor', 'tab');
  await person.tap('All devices', 'tab');

  await openSensor();
  await person.tap(/^More/);
  await person.tap(/^Indicator/);
  await person.sees('Device is offline');
  await person.tap('Back');
  await person.tap('Back');

  found.refusesAddress = true;
  await replace();
  await person.sees('Operation failed', 20_000);
  await person.sees('Joined successful');
  await person.tap('Back');
  await person.tap('Light', 'tab');
  await person.tap('Light strip', 'switch');
  await until(() => deviceOf('Light strip').units[0].isOn, 'a lamp of the home hears the phone');

  found.refusesAddress = false;
  await replace();
  await person.sees('Successful operation', 20_000);
  await person.seesNoMore('Configuration migration');
  await waitForValue(() => person.frontRoute(), 'Main');
  await openSensor();
  await person.find('Mode of existence').getByText('Kitchen').waitFor();
  found.walkPast();
  await until(() => deviceOf('Kitchen ceiling').units[0].isOn, 'it lights the kitchen');
  expect([found.btAddr, found.state.name]).toEqual([sensor.btAddr, 'Kitchen sensor']);
});
