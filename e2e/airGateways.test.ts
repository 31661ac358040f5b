import { lakeside } from '../sim/data/homes';
import { comeHome, until } from './app';

test('an air gateway is added despite a failure of the home gateway, gets another address and is deleted', async () => {
  const person = await comeHome();
  const { installation, lan, cloud } = person.running;
  const { airSystems } = lan.gateways.get('lakeside')!.services;
  const home = cloud.home('lakeside')!;
  const fill = (name: string, text: string) => person.page.getByLabel(name, { exact: true }).fill(text);
  const hall = { name: 'Hall', ip: '192.168.1.31', port: '502' };

  await person.tap('Mine', 'tab');
  await person.tap('Connect to third-party platforms');
  await person.tap('Air Conditioning System');
  await person.tap('IRACC');
  await person.tap('Add gateways');
  await fill('Gateway name', 'Floor 2');
  await fill('IP address', '10.0.0.2');
  await fill('Port', '502');
  installation.faults.push({ route: 'POST /lan/lakeside/9090/3rd/airCondition/IraccsIP', kind: 'status', value: 500, times: 1 });
  await person.tap('Done');
  await person.sees('Operation failed');
  expect([home.airSystem2s.length, airSystems.gateways2]).toEqual([1, [hall]]);
  await person.tap('Done');
  await person.sees('Successful operation');
  expect([home.airSystem2s.length, airSystems.gateways2]).toEqual([1, [hall, { name: 'Floor 2', ip: '10.0.0.2', port: '502' }]]);

  await person.find(/^2\(Floor 2\),/).waitFor();
  await until(() => home.airSystem2Devices.length === 4, 'the cloud has its units');
  await person.tap('Back');
  await person.tap('Floor 2');
  await person.sees('Online');
  await fill('IP address', '10.0.0.3');
  await person.tap('Done');
  await until(() => airSystems.gateways2[1].ip === '10.0.0.3' && home.airSystem2s[0].ip === '10.0.0.3', 'both know the new address');
  await person.tap('Floor 2');
  await person.tap('Delete');
  await person.tap('Confirm');
  await until(() => airSystems.gateways2.length === 1, 'the home gateway forgets it');
  expect([home.airSystem2s, airSystems.gateways2]).toEqual([[], [hall]]);
  await person.find('Floor 2').waitFor({ state: 'hidden' });
});

test('the first panel for the climate is added on the lights tab, and stands among the air units', async () => {
  const meshes = lakeside.meshes.map(mesh => ({ ...mesh, devices: mesh.devices.filter(({ model }) => model !== 'airPanel') }));
  const person = await comeHome({ homes: [{ ...lakeside, meshes }] });
  person.running.world.unpack({ btAddr: 'C8:2B:00:00:00:95', name: '', model: 'airPanel', room: 0, groups: [] });
  await person.tap('Environmental system');
  await person.find('Underfloor heating').waitFor();
  await person.tap('Add device');
  await person.tap(/^C8:2B:00:00:00:95/, 'radio');
  await person.tap('Confirm');
  await person.page.getByRole('textbox', { name: 'Name', exact: true }).fill('Den');
  await person.tap('Study', 'radio');
  await person.tap('Confirm');
  await until(() => person.running.cloud.home('lakeside')!.units.filter(({ name }) => name === 'Den').length === 3, 'the cloud has its units');
  await person.tap('Home', 'tab');
  await person.tap('Environmental system');
  await person.tap('Air');
  await person.find('Den, Study, Off').waitFor();
});
