import { comeHome, until } from './app';
import { thermostat } from './pages';

test('an air panel is bound to units behind the home gateway, and other panels keep their bindings', async () => {
  const person = await comeHome();
  const { cloud, lan } = person.running;
  const { airSystems } = lan.gateways.get('lakeside')!.services;
  const btAddr = thermostat(person).id;
  const mac = btAddr.replaceAll(':', '').toLowerCase();
  const orvane = { type: 'ovd8', index: 1, iraccIndex: [1, 2] };
  const other = { type: 'tcMesh', mac: 'c82b03e900ff', iraccs: [{ name: 'Hall', id: [3] }] };
  // The gateway doesn't list unit 9 at the moment.
  airSystems.bind = [{ type: 'tcMesh', index: 0, mac: btAddr, iraccIndex: [1, 9] }, orvane];
  airSystems.bind2 = [other];

  await person.tap('Environmental system');
  await person.tap('Air');
  await person.tap(/^Thermostat,/);
  await person.tap('More');
  await person.tap('Associate a third-party air conditioner');
  await person.sees('9');
  await person.tap('Add an air conditioner in-house unit');
  await person.tap('Living room', 'checkbox');
  await person.tap('Hall', 'checkbox');
  await person.tap('Study', 'checkbox');
  await person.tap('Done');
  await person.tap('Done');
  await person.sees('Successful operation');
  expect(airSystems.bind).toEqual([orvane, { type: 'tcMesh', index: 0, mac, iraccIndex: [9] }]);
  expect(airSystems.bind2).toEqual([other, { type: 'tcMesh', mac, iraccs: [{ name: 'Hall', id: [1, 2] }] }]);
  await until(() => cloud.home('lakeside')!.airSystem2Panels.filter(({ bda }) => bda === mac).length === 2, 'the cloud knows it');

  await person.tap('Back');
  await person.tap('Back');
  for (const name of [/^Hall,/, /^Study,/]) await person.find(name).waitFor({ state: 'hidden' });
  await person.find(/^Living room,/).waitFor();
});
