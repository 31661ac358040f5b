import { comeHome, until } from './app';

test('an Orvane gateway is added with a panel that drives two air units, and a renamed panel keeps its room', async () => {
  const person = await comeHome();
  const { lan, cloud } = person.running;
  const { airSystems } = lan.gateways.get('lakeside')!.services;
  const home = cloud.home('lakeside')!;
  const fill = (name: string, text: string) => person.page.getByLabel(name, { exact: true }).fill(text);
  const others = [{ type: 'ovd8', index: 1, iraccIndex: [1] }, { type: 'tcMesh', index: 0, mac: 'c82b03e90011', iraccIndex: [2] }];
  airSystems.bind = others;
  const [panel1] = airSystems.ovd8Devices;

  await person.tap('Mine', 'tab');
  await person.tap('Connect to third-party platforms');
  await person.tap('Air Conditioning System');
  await person.tap('Orvane Panel');
  await person.tap('Add gateways');
  await fill('Gateway name', 'Panels');
  await person.tap('Gateway settings');
  await fill('IP address', '10.0.0.4');
  await fill('Port', '8080');
  await person.tap('Done');
  await until(() => airSystems.addresses.ovd8.ip === '10.0.0.4', 'the home gateway knows the address');

  await person.tap('Add panel');
  await fill('Name', 'Attic');
  await fill('Device ID', '7');
  await person.tap('Add trigger action');
  await person.tap('Living room', 'checkbox');
  await person.tap('Bedroom', 'checkbox');
  await person.tap('Done');
  await person.tap('Done');
  await person.tap('Attic');
  await person.sees('Living room');
  await person.tap('Back');
  await person.tap('Done');
  await until(() => airSystems.ovd8Devices.length === 2, 'the home gateway lists the panel');
  expect(airSystems.bind).toEqual([...others, { type: 'ovd8', index: 7, iraccIndex: [1, 2] }]);

  // The room comes from the list of air units.
  airSystems.ovd8Devices = [panel1, { id: 7, name: 'Attic', roomId: 2 }];
  await person.tap('Panels');
  await person.tap(/^Gateway settings/);
  await person.sees('Online');
  await person.tap('Back');
  await person.tap('Attic');
  await person.sees('Bedroom');
  await fill('Name', 'Loft');
  await person.tap('Done');
  await person.tap('Loft');
  await person.tap('Back');
  await person.tap('Done');
  await until(() => airSystems.ovd8Devices[1].name === 'Loft', 'the home gateway knows the new name');
  expect(airSystems.ovd8Devices).toEqual([panel1, { id: 7, name: 'Loft', roomId: 2 }]);
  expect(home.airSystems.filter(({ systemType }) => systemType === 'orvane')).toMatchObject([
    { index: 7, name: 'Loft', groupId: 2 }, { index: -1, name: 'Panels', gatewayIp: '10.0.0.4' },
  ]);

  await person.tap('Panels');
  await person.tap('Delete');
  await person.tap('Confirm');
  await until(() => airSystems.addresses.ovd8.ip === '', 'the home gateway forgets the address');
  expect([airSystems.ovd8Devices, airSystems.bind]).toEqual([[], [others[1]]]);
});
