import { newSensor } from '../sim/cloud/rest/devices';
import { waitForValue, comeHome, until, type Person } from './app';

const deviceNamed = ({ running }: Person, name: string) =>
  [...running.world.meshes.values()].flatMap(({ devices }) => [...devices.values()]).find(({ state }) => state.name === name)!;

test('the scenes, keys and sensors that refer to a lamp open in their editors', async () => {
  const person = await comeHome();
  const [lamp, sensor] = ['Ceiling lamp', 'Kitchen sensor'].map(name => deviceNamed(person, name));
  person.running.cloud.home('lakeside')!.sensors.push({ ...newSensor, uid: 's', bdAddr: sensor.btAddr, unit: 0, destType: 'group', destGroup: 1 });
  await person.openRoute('DeviceConfigure', { isGroup: false, controlId: lamp.btAddr, unitIndex: 0 });
  await person.tap('Scene');
  await person.tap('Evening');
  await person.tap('Done');
  await person.tap('Panel');
  await person.tap('Living room -- Door panel -- 1(Switch)');
  await person.find('Light, Ceiling lamp').waitFor();
  await person.tap('Cancel');
  await person.sees('Living room -- Door panel -- 1(Switch)');
  await person.page.goBack();
  await person.tap('Sensor');
  await person.tap('Kitchen -- Kitchen sensor');
  await until(() => person.loggedRequests('bridge', 'vendorSend').length > 0, 'the sensor is asked');
  await waitForValue(() => person.frontRoute(), 'EditSensorNew');
});

test('an output of a driver that nothing hangs on is hidden, and belongs to no room any more', async () => {
  const person = await comeHome();
  const driver = deviceNamed(person, 'Worktop');
  await person.openRoute('LightLoadSetting', { btAddr: driver.btAddr, pid: 62, cid: 32771, appId: 61901, roomId: 2, tag: 'DeviceSetting' });
  await person.tap('Worktop 3', 'switch');
  await person.tap('Save');
  await person.sees('Successful operation');
  const { units } = person.running.cloud.home('lakeside')!;
  expect([driver.units.map(({ state }) => state.groups.length > 0), units.filter(({ bdAddr }) => bdAddr === driver.btAddr).map(({ visible }) => visible)])
    .toEqual([[true, true, false, true], [true, true, false, true]]);
});

test('a device is reset by its address, and then the phone is in its mesh again', async () => {
  const person = await comeHome();
  const strip = deviceNamed(person, 'Light strip');
  await person.openRoute('ResetDevice', {});
  await person.page.getByRole('textbox').fill(strip.btAddr.replaceAll(':', '').toLowerCase());
  await person.tap('Reset');
  await person.tap('Confirm');
  await until(() => !strip.mesh, 'the lamp is in no mesh');
  await person.page.goBack();
  await person.tap('Light', 'tab');
  await person.tap('Floor lamp', 'switch');
  await until(() => deviceNamed(person, 'Floor lamp').units[0].isOn, 'other lamps hear the phone');
});
