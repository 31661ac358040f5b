import { airItemTypes } from '../app/mesh/frames/airPanels';
import { showroom } from '../sim/data/homes';
import { changeClimate } from '../sim/mesh/kinds/airPanel';
import { comeHome, until } from './app';

test('air units of all kinds are in one list, follow changes, and leave it when a wall panel drives them', async () => {
  const person = await comeHome({ homes: [{ ...showroom, uid: 'lakeside' }] });
  const { world, lan } = person.running;
  const device = (name: string) => world.device(showroom.meshes[0].devices.find(known => known.name === name)!.btAddr);
  await person.tap('Environmental system');
  await person.tap('Air');
  await person.find('3(Air conditioning), Showroom, Off').waitFor();
  await person.find('Hall, Showroom, Off').waitFor();

  changeClimate(device('Wall thermostat'), { type: airItemTypes.TYPE_AC_ONOFF, value: 1 });
  await person.find('Wall thermostat, Showroom, Cooling').waitFor();
  changeClimate(device('Air conditioning'), { airIndex: 2, type: airItemTypes.TYPE_AC_ONOFF, value: 1 });
  await person.find('2(Air conditioning), Showroom, Cooling').waitFor();
  await person.find('Air conditioning(Full control), Showroom, Cooling').waitFor();

  await person.tap(/^Wall thermostat,/);
  await person.tap('Heating', 'radio');
  await person.sees('Successful operation');
  changeClimate(device('Wall thermostat'), { type: airItemTypes.TYPE_AC_TEMPERATURE, value: 205 });
  await person.find('Temp 20.5℃').waitFor();
  await person.find('Temp', 'slider').press('ArrowUp');
  await person.find('Temp 21.0℃').waitFor();
  await person.tap('Back');
  await person.find('Wall thermostat, Showroom, Heating').waitFor();
  await person.tap(/^Hall,/);
  await person.tap('Cooling', 'radio');
  await person.sees('Successful operation');
  await person.tap('Back');
  await person.find('Hall, Showroom, Cooling').waitFor();

  lan.gateways.get('lakeside')!.services.airSystems.bind2 = [{ mac: '', iraccs: [{ name: 'Hall', id: [1] }] }];
  await person.find(/^Hall,/).waitFor({ state: 'hidden' });
  await person.find(/^Study,/).waitFor();

  // From now on, the panel only controls fresh air.
  changeClimate(device('Wall thermostat'), { type: airItemTypes.TYPE_WORK_MODE, value: 0x0400 });
  await person.find(/^Wall thermostat,/).waitFor({ state: 'hidden' });
  await person.tap('Back');
  await person.tap('Fresh air');
  await person.find(/^Wall thermostat,/).waitFor();
});

test('a unit that the home gateway did not list for a while keeps its name and room', async () => {
  const person = await comeHome();
  const { cloud, lan, installation } = person.running;
  const home = cloud.home('lakeside')!;
  const { units } = lan.gateways.get('lakeside')!.services.airSystems;
  const openAir = () => person.tap('Air');
  await person.tap('Environmental system');
  await openAir();
  await until(() => home.airSystems.length === 3, 'the server has the units');
  await person.tap(/^Bedroom,/);
  await person.tap('More');
  await person.tap(/^Room, /);
  await person.tap('Study', 'radio');
  await person.tap('Done');
  await person.page.getByLabel('Name', { exact: true }).fill('Guest room');
  await person.tap('Confirm');
  await person.sees('Successful operation');
  await person.tap('Back');
  await person.find(/^Guest room, Study/).waitFor();
  await person.tap('Back');
  await person.find('Underfloor heating').waitFor();

  units.splice(units.findIndex(({ name }) => name === 'Bedroom'), 1);
  installation.log.length = 0;
  await openAir();
  await until(() => installation.log.some(({ what }) => what.includes('/3rd/airCondition/ovd8Devices')), 'the gateway is asked whom else it knows');
  await person.page.waitForTimeout(500);
  expect(home.airSystems.map(({ name }) => name)).toContain('Guest room');
});

test('a unit that was taken out for good can be deleted, and the others cannot', async () => {
  const person = await comeHome();
  const { cloud, lan } = person.running;
  const units = () => cloud.home('lakeside')!.airSystem2Devices.length;
  await person.tap('Environmental system');
  await person.tap('Air');
  await until(() => units() === 2, 'the server has the units');
  lan.gateways.get('lakeside')!.services.airSystems.units2.Hall!.pop();
  await person.tap(/^Study,/);
  await person.tap('More');
  await person.tap('Delete');
  await person.tap('Confirm');
  await person.sees('Successful deleted');
  expect(units()).toBe(1);
  await person.find(/^Study,/).waitFor({ state: 'hidden' });
  await person.tap(/^Hall,/);
  await person.tap('More');
  await person.page.waitForTimeout(500);
  expect(await person.find('Delete').count()).toBe(0);
});
