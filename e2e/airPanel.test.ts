import { comeHome, until } from './app';
import { thermostat } from './pages';

test('an air panel gets another name, room and air types, and drives nothing more once it is deleted', async () => {
  const person = await comeHome();
  const { running: { cloud, world, lan } } = person;
  const item = thermostat(person);
  const home = cloud.home('lakeside')!;
  const { airSystems } = lan.gateways.get('lakeside')!.services;
  const mac = item.id.replaceAll(':', '');
  const others = { type: 'tcMesh', index: 0, mac: 'c82b03e900ff', iraccIndex: [2] };
  airSystems.bind = [{ type: 'tcMesh', index: 0, mac: mac.toLowerCase(), iraccIndex: [1] }, others];
  airSystems.bind2 = [{ type: 'tcMesh', mac, iraccs: [{ name: 'Hall', id: [1] }] }] as never;

  await person.openRoute('AirMoreSetting', { item });
  await person.tap('Mode settings');
  await person.tap('Floor heating mode', 'checkbox');
  await person.tap('Done');
  await person.find('Child lock', 'switch').click();
  await person.page.getByLabel('Name', { exact: true }).fill('Bedroom air');
  await person.tap('Room, Bedroom');
  await person.tap('Study', 'radio');
  await person.tap('Done');
  await person.tap('Confirm');
  await until(() => home.units.filter(({ bdAddr, visible }) => bdAddr === item.id && visible).map(({ unit }) => unit).join() === '0,2', 'floor heating is hidden');
  await until(() => home.unitGroups.some(({ bdAddr, groupId }) => bdAddr === item.id && groupId === 4), 'it stands in the study');
  expect(home.units.find(({ bdAddr }) => bdAddr === item.id)!.name).toBe('Bedroom air');
  const { climate } = world.device(item.id).state.settings as { climate: Record<number, number> };
  expect([climate[0], climate[21]]).toEqual([0x0500, 1]);

  await person.openRoute('AirMoreSetting', { item });
  await person.tap('Delete');
  await person.page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click();
  await until(() => !home.devices.some(({ bdAddr }) => bdAddr === item.id), 'it has left the home');
  await until(() => airSystems.bind.length === 1 && !airSystems.bind2.length, 'its bindings are gone');
  expect(airSystems.bind).toEqual([others]);
});
